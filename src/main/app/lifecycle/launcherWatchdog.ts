import { secondMs } from '@common/durations';
import { desktop } from '@platform/desktop';

const watchdogPeriodMs = secondMs;
const forcedExitMs = 3 * secondMs;

/** A development run has no dock icon to quit it by, so it must not outlive what started it. */
export function quitWithLauncher(): void {
  const { app } = desktop();
  const launcherId = process.ppid;
  const watchdog = setInterval(() => {
    if (process.ppid === launcherId) return;
    clearInterval(watchdog);
    console.log('👋 The dev server is gone; quitting');
    app.quit();
    setTimeout(() => app.exit(0), forcedExitMs);
  }, watchdogPeriodMs).unref();
}
