/*
 * Answers whether macOS lets the app control other apps and capture the screen. Other systems pass
 * both permission checks outright, while the probe takes a real capture on any system.
 */
import { desktop } from '@platform/desktop';

const probeSize = { width: 320, height: 240 };

export function hasAccessibilityPermission(): boolean {
  const { os, permissions } = desktop();
  return os !== 'darwin' || permissions.isAccessibilityTrusted(false);
}

export function hasScreenRecordingPermission(): boolean {
  const { os, permissions } = desktop();
  return os !== 'darwin' || permissions.mediaAccessStatus('screen') === 'granted';
}

/** Tells a grant under which pixels arrive from one that macOS has not applied yet. */
export async function performScreenContentProbeCapture(): Promise<boolean> {
  const [picture] = await desktop().displays.capture(probeSize);
  if (!picture?.image) return false;
  const { width, height } = picture.image;
  console.log(`🔑 Screen content capture result — width: ${width}, height: ${height}`);
  // An image object alone proves nothing: a width or height of 0 fails too.
  return width > 0 && height > 0;
}
