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
  return width > 0 && height > 0;
}

/** macOS lists an app under Accessibility once it has asked. */
export function registerForAccessibility(): void {
  const { os, permissions } = desktop();
  if (os === 'darwin') permissions.isAccessibilityTrusted(true);
}

/** macOS lists an app under Screen Recording once it has tried to capture, so a refusal is the expected outcome. */
export async function registerForScreenRecording(): Promise<void> {
  const { os, displays } = desktop();
  if (os === 'darwin') await displays.capture({ width: 1, height: 1 }).catch(() => {});
}
