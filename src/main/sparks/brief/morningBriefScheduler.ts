import { formatLocalISODate } from '@common/dates';
import { hourMs, minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { MorningBriefSettings } from '@common/sparks/morningBrief';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';

const checkIntervalMs = minuteMs;
/** The network and the connected apps need a moment after a start or a wake. */
const settleDelayMs = 20 * secondMs;
const latestStartMs = 5 * hourMs;
const presenceThresholdSeconds = 120;
const weekend = [0, 6];

export interface MorningBriefSchedulerHost {
  getSettings(): MorningBriefSettings;
  getLastBriefDate(): string | null;
  isReadyToBrief(): boolean;
  startBrief(): Promise<unknown>;
}

/** Starts the day's brief at its time, or when the user comes to the computer in the hours after it. */
export class MorningBriefScheduler {
  private readonly checkTimer = new Timer();
  private readonly settleTimer = new Timer();
  private isStarting = false;

  constructor(private readonly host: MorningBriefSchedulerHost) {}

  start(): void {
    if (this.checkTimer.isRunning) return;
    this.checkTimer.repeat(checkIntervalMs, () => void this.check());
    desktop().power.events.on('resume', this.checkSoon).on('unlock-screen', this.checkSoon);
    this.checkSoon();
  }

  stop(): void {
    this.checkTimer.stop();
    this.settleTimer.stop();
    desktop().power.events.off('resume', this.checkSoon).off('unlock-screen', this.checkSoon);
  }

  private readonly checkSoon = (): void => {
    this.settleTimer.start(settleDelayMs, () => void this.check());
  };

  private async check(): Promise<void> {
    if (this.isStarting || !this.isDueNow(new Date())) return;
    if (desktop().power.idleState(presenceThresholdSeconds) !== 'active' || !this.host.isReadyToBrief()) return;
    this.isStarting = true;
    try {
      await this.host.startBrief();
    } catch (error) {
      console.warn(`⚠️ The morning brief did not start: ${errorMessage(error)}`);
    } finally {
      this.isStarting = false;
    }
  }

  private isDueNow(now: Date): boolean {
    const { isEnabled, time, days } = this.host.getSettings();
    const today = formatLocalISODate(now.getTime());
    const isBriefDay = days === 'everyday' || !weekend.includes(now.getDay());
    if (!isEnabled || !isBriefDay || this.host.getLastBriefDate() === today) return false;
    // A date and a time without a zone are read as local.
    const lateMs = now.getTime() - Date.parse(`${today}T${time}`);
    return lateMs >= 0 && lateMs <= latestStartMs;
  }
}
