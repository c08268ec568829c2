/*
 * Turns the events of the platform's update client into one status, and announces each change to
 * listeners. Checks are started by two timers or by the user, and both report through the same
 * events. The current phase tells them apart: only a user's check sets "checking", so an empty or
 * failed result in another phase is not shown as such.
 */
import { EventEmitter } from 'node:events';
import { hourMs, secondMs } from '@common/durations';
import { idleUpdateStatus, type UpdateStatus } from '@common/shell/updateStatus';
import { cutTo } from '@common/text';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';

const firstCheckDelayMs = 30 * secondMs;
const updateCheckIntervalMs = 6 * hourMs;
const maximumQuotedFailureLength = 140;

/** The status that the user sees of the update client. A check in the background shows only when it finds something. */
export class AppUpdater extends EventEmitter<{ statusChange: [UpdateStatus] }> {
  private status = idleUpdateStatus;
  /**
   * Stays false in a development run, which is how checkNow() knows to explain itself instead of
   * checking.
   */
  private isStarted = false;
  private readonly firstCheck = new Timer();
  private readonly laterChecks = new Timer();

  get currentStatus(): UpdateStatus {
    return this.status;
  }

  private get isUserCheckInFlight(): boolean {
    return this.status.phase === 'checking';
  }

  /**
   * To be called once, since each call adds another set of listeners. They are added before the
   * timers start, so the first check finds them in place.
   */
  start(): void {
    const { app, updates } = desktop();
    if (!app.isPackaged) return;
    this.isStarted = true;
    updates.events
      .on('available', (availableVersion) =>
        this.setStatus({ phase: 'downloading', availableVersion, progressPercent: 0 }),
      )
      .on('progress', (percent) => this.handleProgress(percent))
      .on('downloaded', (version) => this.handleDownloaded(version))
      .on('notAvailable', () => this.handleNotAvailable())
      .on('failure', (message) => this.handleFailure(message));
    this.firstCheck.start(firstCheckDelayMs, () => updates.check());
    this.laterChecks.repeat(updateCheckIntervalMs, () => updates.check());
  }

  /**
   * Ends only the scheduled checks. The listeners stay, so a download under way still updates the
   * status.
   */
  stop(): void {
    this.firstCheck.stop();
    this.laterChecks.stop();
  }

  /**
   * Does nothing during a check or download, or when an update is ready, as going back to
   * "checking" would lose that status. After an error or "up-to-date" it checks again.
   */
  checkNow(): void {
    if (!this.isStarted) {
      this.showError('Updates only work in the installed app, not a development build.');
    } else if (!['downloading', 'ready', 'checking'].includes(this.status.phase)) {
      this.setStatus({ phase: 'checking', availableVersion: null });
      desktop().updates.check();
    }
  }

  restartToUpdate(): void {
    if (this.status.phase === 'ready') desktop().updates.quitAndInstall();
  }

  /**
   * Progress outside a download is dropped; within one, the spread keeps the version that
   * "available" brought.
   */
  private handleProgress(percent: number): void {
    if (this.status.phase === 'downloading') this.setStatus({ ...this.status, progressPercent: Math.round(percent) });
  }

  private handleDownloaded(availableVersion: string): void {
    console.log(`⬆️ Pavu ${availableVersion} downloaded; installs on restart`);
    this.setStatus({ phase: 'ready', availableVersion });
  }

  private handleNotAvailable(): void {
    if (this.isUserCheckInFlight)
      this.setStatus({ phase: 'up-to-date', availableVersion: null, checkedAt: Date.now() });
  }

  /**
   * A user's check shows the reason. A failed download goes back to idle without an error, even if
   * the user's check began it, because the phase has moved on by then. Other phases, such as
   * "ready", stay as they are.
   */
  private handleFailure(message: string): void {
    console.warn('⚠️ Update check failed:', message);
    if (this.isUserCheckInFlight) this.showError(describeUpdateError(message));
    else if (this.status.phase === 'downloading') this.setStatus(idleUpdateStatus);
  }

  private showError(error: string): void {
    this.setStatus({ phase: 'error', availableVersion: null, checkedAt: Date.now(), error });
  }

  /**
   * Stored before it is announced, so a listener that reads currentStatus sees the new value.
   */
  private setStatus(status: UpdateStatus): void {
    this.status = status;
    this.emit('statusChange', status);
  }
}

/**
 * The order matters: a message that names both a network error and a feed file is explained as a
 * connection problem.
 */
function describeUpdateError(message: string): string {
  if (/ENOTFOUND|ECONNREFUSED|ETIMEDOUT|net::ERR|offline|getaddrinfo/i.test(message)) {
    return "Couldn't reach the update server. Check the connection and try again.";
  }
  if (/404|latest-mac|latest\.yml/.test(message)) return 'No update feed for this build yet.';
  return `The update check failed: ${cutTo(message, maximumQuotedFailureLength)}`;
}
