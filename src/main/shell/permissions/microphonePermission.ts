/*
 * Tells whether the microphone may be used and, if not, asks through the system's prompt or opens
 * the matching settings page.
 */
import { desktop } from '@platform/desktop';
import { privacyPaneURL } from './privacyPane';

export function hasMicrophonePermission(): boolean {
  const { os, permissions } = desktop();
  // Linux counts as granted without a look at the status.
  return os === 'linux' || permissions.mediaAccessStatus('microphone') === 'granted';
}

/** macOS prompts only once, and Windows never: otherwise the user is taken to the setting. */
export async function requestMicrophonePermission(): Promise<boolean> {
  if (hasMicrophonePermission()) return true;
  const { os, permissions, links } = desktop();
  if (os === 'darwin' && permissions.mediaAccessStatus('microphone') === 'not-determined') {
    return permissions.askForMicrophone();
  }
  await links
    .openExternal(os === 'darwin' ? privacyPaneURL('Privacy_Microphone') : 'ms-settings:privacy-microphone')
    .catch((error) => console.warn(`⚠️ Could not open the microphone settings: ${error}`));
  // Opening the settings does not wait for the user's choice: a grant made there shows only in a
  // later `hasMicrophonePermission`.
  return false;
}
