/*
 * Builds the addresses of macOS privacy panes and opens three of them; the microphone's is only
 * built here, for its caller to open.
 */
import { desktop } from '@platform/desktop';

/**
 * These names go into the address unchanged, so they must keep the spelling that macOS uses.
 */
type PrivacyPane = 'Privacy_Microphone' | 'Privacy_Accessibility' | 'Privacy_ScreenCapture' | 'Privacy_Automation';

/** The address of a pane of Privacy & Security in the System Settings of macOS. */
export function privacyPaneURL(pane: PrivacyPane): string {
  return `x-apple.systempreferences:com.apple.preference.security?${pane}`;
}

function openPrivacyPane(pane: PrivacyPane): void {
  const { os, links } = desktop();
  // The address scheme belongs to macOS, so elsewhere the call does nothing.
  if (os !== 'darwin') return;
  links.openExternal(privacyPaneURL(pane)).catch((error) => console.warn(`⚠️ Could not open ${pane}: ${error}`));
}

export const openAccessibilitySettings = () => openPrivacyPane('Privacy_Accessibility');
export const openScreenRecordingSettings = () => openPrivacyPane('Privacy_ScreenCapture');
export const openAutomationSettings = () => openPrivacyPane('Privacy_Automation');
