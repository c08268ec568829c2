import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import type { CompanionParts } from '../companionParts';

/** Windows announces a wake before its desktop is usable, so a second pass follows the first. */
const passDelaysMs = [1500, 6000];

/** Sleep and the lock screen cost the overlays their place above other windows, and on Windows the key hook. */
export class SleepRecovery {
  private readonly sleepRecoveryTimers = passDelaysMs.map((delayMs) => ({ delayMs, timer: new Timer() }));

  constructor(
    private readonly parts: CompanionParts<'store' | 'globalPushToTalkShortcutMonitor' | 'overlayWindowManager'>,
  ) {}

  start(): void {
    desktop().power.events.on('resume', this.scheduleSleepRecovery).on('unlock-screen', this.scheduleSleepRecovery);
  }

  stop(): void {
    desktop().power.events.off('resume', this.scheduleSleepRecovery).off('unlock-screen', this.scheduleSleepRecovery);
    for (const { timer } of this.sleepRecoveryTimers) timer.stop();
  }

  /** Resume and unlock often come together; the passes count from the later one. */
  readonly scheduleSleepRecovery = (): void => {
    // A press from before is over, also where the system never said that it was going away.
    this.parts.globalPushToTalkShortcutMonitor.cancelShortcut();
    for (const { delayMs, timer } of this.sleepRecoveryTimers) timer.start(delayMs, () => this.recoverAfterSleep());
  };

  private recoverAfterSleep(): void {
    const { store, globalPushToTalkShortcutMonitor: keyHook, overlayWindowManager } = this.parts;
    // On macOS, stopping the hook while a key goes down hangs for good. A hook that has heard a press is alive.
    if (desktop().os === 'win32' && !keyHook.isShortcutCurrentlyPressed) keyHook.restart();
    if (store.getState().isOverlayVisible) overlayWindowManager.recoverAfterSleep();
  }
}
