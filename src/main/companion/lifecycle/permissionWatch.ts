/*
 * Keeps the permission flags in the store in step with the system, by polling and after a
 * microphone request. Both ways go through readPermissions, which also starts or stops the key
 * hook, and then the orb may be shown. Screen content takes another path: a probe capture that
 * succeeds counts as the grant, and is remembered in the settings.
 */
import { analytics } from '@main/shell/analytics/analytics';
import { hasMicrophonePermission, requestMicrophonePermission } from '@main/shell/permissions/microphonePermission';
import {
  hasAccessibilityPermission,
  hasScreenRecordingPermission,
  performScreenContentProbeCapture,
} from '@main/shell/permissions/screenPermissions';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { Timer } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

const pollingIntervalMs = 1500;
const permissionFlags = [
  'hasAccessibilityPermission',
  'hasScreenRecordingPermission',
  'hasMicrophonePermission',
  'hasScreenContentPermission',
] as const;

/** The system does not say when a permission comes or goes, so they are polled. The key hook follows accessibility. */
export class PermissionWatch {
  private readonly permissionPollingTimer = new Timer();

  constructor(private readonly parts: CompanionParts<'store' | 'globalPushToTalkShortcutMonitor' | 'overlay'>) {}

  start(): void {
    // Read at once, so that the flags do not wait 1500 ms for the first poll.
    this.readPermissions();
    this.permissionPollingTimer.repeat(pollingIntervalMs, () => this.refreshAllPermissions());
  }

  stop(): void {
    this.permissionPollingTimer.stop();
  }

  /** The orb stays away while a permission is missing, and on a Mac nothing else leads back to Pavu. */
  refreshAllPermissions(): void {
    const { store, overlay } = this.parts;
    // Taken before the read, so the poll that finds the last missing permission still asks the
    // overlay to show the orb. Afterwards the polls leave the overlay alone.
    const wereAllGranted = store.getState().allPermissionsGranted;
    this.readPermissions();
    if (!wereAllGranted) overlay.showRestingOrbIfReady();
  }

  async requestMicrophonePermission(): Promise<boolean> {
    const isGranted = await requestMicrophonePermission();
    this.refreshAllPermissions();
    return isGranted;
  }

  async requestScreenContentPermission(): Promise<void> {
    const { store, overlay } = this.parts;
    // A second request during a running probe does nothing.
    if (store.getState().isRequestingScreenContent) return;
    store.updateState({ isRequestingScreenContent: true });
    // A failure becomes false instead of leaving the method, or isRequestingScreenContent would
    // stay true and block later requests.
    const canCapture = await performScreenContentProbeCapture().catch((error) => {
      console.warn('⚠️ Screen content permission request failed:', error);
      return false;
    });
    store.updateState({ isRequestingScreenContent: false });
    if (!canCapture) return;

    setSetting('hasScreenContentPermission', true);
    store.updateState({ hasScreenContentPermission: true });
    overlay.showRestingOrbIfReady();
  }

  private readPermissions(): void {
    const { store, globalPushToTalkShortcutMonitor: keyHook } = this.parts;
    const before = store.getState();
    // Screen content is not asked of the system: once the store or the setting has it, it stays
    // true here.
    const flags = {
      hasAccessibilityPermission: hasAccessibilityPermission(),
      hasScreenRecordingPermission: hasScreenRecordingPermission(),
      hasMicrophonePermission: hasMicrophonePermission(),
      hasScreenContentPermission: before.hasScreenContentPermission || getSetting('hasScreenContentPermission'),
    };
    // This comes before the comparison, so start or stop is repeated on each poll, also when
    // nothing has changed.
    if (flags.hasAccessibilityPermission) keyHook.start();
    else keyHook.stop();

    if (permissionFlags.every((flag) => flags[flag] === before[flag])) return;
    store.updateState(flags);
    // allPermissionsGranted is not among the flags written, so it is read back from the store
    // after the update. Only the step from false to true is tracked.
    if (store.getState().allPermissionsGranted && !before.allPermissionsGranted) analytics.trackAllPermissionsGranted();
  }
}
