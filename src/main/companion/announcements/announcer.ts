import type { ControlCenterRoute } from '@common/controlCenter/route';
import { minuteMs, secondMs } from '@common/durations';
import { getFrontmostAppName } from '@main/screen/probes/frontApp';
import { Generation } from '@main/shell/generation';
import { sleep } from '@main/shell/timing';
import { callAppPattern } from '@main/whisper/detection/callPatterns';
import { desktop } from '@platform/desktop';
import type { CompanionParts } from '../companionParts';

export interface Notice {
  title: string;
  body: string;
  /** Silent unless set. */
  hasSound?: boolean;
  /** What a click opens. */
  route: ControlCenterRoute;
}

export interface Announcement extends Notice {
  /** For the brain, which puts the news into its own words. */
  instruction: string;
  turnId: string;
  patience?: Patience;
}

/** How long a pause is waited for, and how often one is looked for. */
interface Patience {
  waitMs: number;
  stepMs: number;
}

const usualPatience = { waitMs: 10 * minuteMs, stepMs: 2 * secondMs };

/** Brings news that nobody asked for: as a notification at once, and aloud at the first quiet moment. */
export class Announcer {
  private readonly waiting = new Generation();

  constructor(
    private readonly parts: CompanionParts<
      'store' | 'activity' | 'turns' | 'overlay' | 'globalPushToTalkShortcutMonitor' | 'openControlCenter'
    >,
  ) {}

  notify({ title, body, hasSound = false, route }: Notice): void {
    const onClick = () => this.parts.openControlCenter(route);
    desktop().notifications.show({ title, body, isSilent: !hasSound, onClick });
  }

  /** Resolves when it has been said or given up. Several may wait at once; each gets a pause of its own. */
  async announce({ instruction, turnId, patience = usualPatience, ...notice }: Announcement): Promise<void> {
    this.notify(notice);
    await this.atNextPause(patience, () => this.speakSparkUpdate(instruction, turnId));
  }

  /** Gives whether a pause came in time. `speak` has to start its turn at once, which ends the pause for the others. */
  async atNextPause(patience: Patience, speak: () => unknown): Promise<boolean> {
    const { signal } = this.waiting;
    const deadline = Date.now() + patience.waitMs;
    while (!signal.aborted) {
      // Another announcement may have been given the same pause a moment earlier.
      if ((await this.isNaturalPauseForSparks()) && this.isQuiet && !signal.aborted) {
        await speak();
        return true;
      }
      if (Date.now() >= deadline) break;
      // Only an abort fails the sleep, and it ends the loop.
      await sleep(patience.stepMs, signal).catch(() => {});
    }
    return false;
  }

  /** What still waits is not said: the user has changed, or Pavu is quitting. */
  dropWaiting(): void {
    this.waiting.advance();
  }

  async isNaturalPauseForSparks(): Promise<boolean> {
    if (!this.isQuiet) return false;
    // An app that can't be named is taken for no call.
    const appName = await getFrontmostAppName().catch(() => null);
    return !callAppPattern.test(appName?.trim() ?? '') && this.isQuiet;
  }

  /** Gives whether Pavu said anything. */
  speakSparkUpdate(instruction: string, turnId: string): Promise<boolean> {
    const { store, overlay, turns } = this.parts;
    if (store.getState().allPermissionsGranted) overlay.showForInteraction();
    return turns.runUserTurn(instruction, { kind: 'spark-update', turnId });
  }

  get canSpeak(): boolean {
    const { account, hasCompletedOnboarding, brain } = this.parts.store.getState();
    return account.isSignedIn && hasCompletedOnboarding && brain.activeBrainId !== null;
  }

  get isQuiet(): boolean {
    const { store, activity, globalPushToTalkShortcutMonitor } = this.parts;
    const { pendingActionConsent } = store.getState();
    const isUserTalking =
      activity.isDictating ||
      activity.isOpenSpeechDetected ||
      globalPushToTalkShortcutMonitor.isShortcutCurrentlyPressed;
    const isBusy = activity.isAnsweringOrActing || pendingActionConsent !== null || activity.watchingPhase !== 'idle';
    return this.canSpeak && !isUserTalking && !isBusy;
  }
}
