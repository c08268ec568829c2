import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { Task } from '@common/meetings/task';
import { accountService } from '@main/shell/cloud/accountService';
import { isAnswerLost } from '@main/shell/cloud/cloudErrors';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import { listDueReminders, markReminderFired } from './tasksApi';
import { UnmarkedReminders } from './unmarkedReminders';

const lookAheadMs = 15 * minuteMs;
const pollIntervalMs = 5 * minuteMs;
/** The network needs a moment after a wake. */
const afterWakeDelayMs = 10 * secondMs;

export interface ReminderSchedulerHost {
  isActive(): boolean;
  /** May take minutes, since it waits for a pause to speak in. */
  fire(task: Task): Promise<void>;
}

/** Reminders are kept in the cloud and may be set from any device; this delivers each once, on time. */
export class ReminderScheduler {
  private readonly pollTimer = new Timer();
  private readonly wakeTimer = new Timer();
  private readonly timers = new Map<string, NodeJS.Timeout>();
  /** By `reminderKey`, the reminders that are being delivered. */
  private readonly firing = new Set<string>();
  private readonly unmarked = new UnmarkedReminders();
  /** The latest request for the list. Its answer may still name reminders that were marked while it was under way. */
  private reading: { markedMeanwhile: Set<string> } | null = null;

  constructor(private readonly host: ReminderSchedulerHost) {}

  start(): void {
    if (this.pollTimer.isRunning) return;
    this.pollTimer.repeat(pollIntervalMs, () => void this.refresh());
    desktop().power.events.on('resume', this.refreshAfterWake).on('unlock-screen', this.refreshAfterWake);
    void this.refresh();
  }

  stop(): void {
    this.pollTimer.stop();
    this.wakeTimer.stop();
    desktop().power.events.off('resume', this.refreshAfterWake).off('unlock-screen', this.refreshAfterWake);
    this.reading = null;
    this.arm([]);
  }

  async refresh(): Promise<void> {
    const reading = { markedMeanwhile: new Set<string>() };
    this.reading = reading;
    if (!this.pollTimer.isRunning || !this.host.isActive()) return this.arm([]);
    try {
      const due = await listDueReminders(new Date(Date.now() + lookAheadMs));
      if (this.reading === reading) this.arm(due.filter((task) => !reading.markedMeanwhile.has(reminderKey(task))));
    } catch (error) {
      console.warn(`⚠️ Could not check reminders: ${errorMessage(error)}`);
    }
  }

  private readonly refreshAfterWake = (): void => {
    this.wakeTimer.start(afterWakeDelayMs, () => void this.refresh());
  };

  /** Replaces every timer. A reminder whose time has passed goes off at once. */
  private arm(tasks: Task[]): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.timers.clear();
    for (const task of tasks) {
      if (!task.remindAt || this.firing.has(reminderKey(task))) continue;
      const delayMs = Math.max(0, Date.parse(task.remindAt) - Date.now());
      // A later refresh finds it again, and a timer of several weeks would overflow and go off at once.
      if (delayMs > lookAheadMs) continue;
      this.timers.set(
        task.id,
        setTimeout(() => void this.fire(task), delayMs),
      );
    }
  }

  /** Marks first: a reminder whose mark was refused is still listed, and is tried again at the next refresh. */
  private async fire(task: Task): Promise<void> {
    const key = reminderKey(task);
    this.timers.delete(task.id);
    if (this.firing.has(key) || !this.host.isActive()) return;
    this.firing.add(key);
    const isSameUser = accountService.noteUser();
    try {
      const isMarked = await tryToMark(task);
      if (isMarked) this.reading?.markedMeanwhile.add(key);
      if (this.unmarked.has(key) || !isSameUser()) return;
      if (!isMarked) this.unmarked.add(key);
      console.log(`⏰ Reminder: ${task.id}`);
      await this.host.fire(task);
    } catch (error) {
      console.warn(`⚠️ Reminder failed: ${errorMessage(error)}`);
    } finally {
      this.firing.delete(key);
    }
  }
}

/** False when no answer came: the cloud may have taken the mark, and would never list the reminder again. */
async function tryToMark({ id }: Task): Promise<boolean> {
  try {
    await markReminderFired(id);
    return true;
  } catch (error) {
    if (!isAnswerLost(error)) throw error;
    console.warn(`⚠️ A reminder's mark was not answered: ${errorMessage(error)}`);
    return false;
  }
}

/** A reminder that is put off while it still waits to be said is a new one, and needs its own timer. */
function reminderKey({ id, remindAt }: Task): string {
  return `${id} ${remindAt}`;
}
