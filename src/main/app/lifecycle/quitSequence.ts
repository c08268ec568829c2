import { setImmediate } from 'node:timers/promises';
import { secondMs } from '@common/durations';
import { analytics } from '@main/shell/analytics/analytics';
import { accountService } from '@main/shell/cloud/accountService';
import { within } from '@main/shell/timing';
import { desktop } from '@platform/desktop';

const quitBackstopMs = 5 * secondMs;
const tokenRefreshGraceMs = 2 * secondMs;

/** Holds the first request to quit back until what is on its way to the cloud has gone, then asks again. */
export class QuitSequence {
  private isAnalyticsFlushed = false;
  private quitBackstopTimer: NodeJS.Timeout | null = null;
  private readonly stops: (() => void)[] = [];

  constructor() {
    desktop().app.events.on('beforeQuit', (request) => this.handleQuitRequest(request));
  }

  get isQuitting(): boolean {
    return this.quitBackstopTimer !== null;
  }

  /** These run in order at every request to quit, so twice in an ordinary one. */
  onQuit(...stops: (() => void)[]): void {
    this.stops.push(...stops);
  }

  private handleQuitRequest(request: { preventDefault(): void }): void {
    if (!this.isAnalyticsFlushed) request.preventDefault();
    if (!this.isQuitting) void this.flushAndQuit();
    for (const stop of this.stops) {
      try {
        stop();
      } catch (error) {
        console.warn('⚠️ Could not stop cleanly:', error);
      }
    }
  }

  private async flushAndQuit(): Promise<void> {
    const { app } = desktop();
    this.quitBackstopTimer = setTimeout(() => {
      console.warn('⚠️ Quit did not complete in time; exiting');
      app.exit(0);
    }, quitBackstopMs).unref();
    // The stops come first, so that what they report is still sent.
    await setImmediate();
    await analytics.shutdown();
    await within(tokenRefreshGraceMs, accountService.whenRefreshed(), undefined);
    this.isAnalyticsFlushed = true;
    app.quit();
  }
}
