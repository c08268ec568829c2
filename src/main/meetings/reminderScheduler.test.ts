/*
 * Runs the scheduler on fake timers against a mocked task API that holds a single task. The mocked
 * list names the task while it is unmarked and due by the time asked for, and the mocked mark sets
 * `reminderFiredAt`, which takes it off the list. Tests then move the clock, change the task or
 * make a call fail, and count how often `fire` is called.
 */
import { dayMs, hourMs, minuteMs } from '@common/durations';
import type { Task } from '@common/meetings/task';
import { makeTask } from '@dev/cloud/meetings/cloudTasks';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { accountService } from '@main/shell/cloud/accountService';
import { CloudApiError } from '@main/shell/cloud/cloudErrors';
import { desktop } from '@platform/desktop';
import { afterEach, expect, it, vi } from 'vitest';
import { ReminderScheduler } from './reminderScheduler';
import { listDueReminders, markReminderFired } from './tasksApi';

vi.mock('./tasksApi');
afterEach(() => void vi.useRealTimers());

const inMinutes = (minutes: number) => new Date(Date.now() + minutes * minuteMs).toISOString();

async function schedulerWith(minutesAhead: number) {
  installFakeDesktop();
  // Has to come before `inMinutes` is called, so that the task's time and the scheduler's timers
  // share one clock.
  vi.useFakeTimers();
  const task = makeTask({ title: 'Stretch', remindAt: inMinutes(minutesAhead) });
  const isDueBy = (until: Date) => !task.reminderFiredAt && Date.parse(task.remindAt ?? '') <= until.getTime();
  // Hands out a copy, so that a later change to the task can't reach a timer that is already
  // armed.
  vi.mocked(listDueReminders).mockImplementation(async (until) => (isDueBy(until) ? [{ ...task }] : []));
  vi.mocked(markReminderFired).mockImplementation(async () => {
    task.reminderFiredAt = inMinutes(0);
  });
  const fire = vi.fn(async () => {});
  const scheduler = new ReminderScheduler({ isActive: () => true, fire });
  scheduler.start();
  // A second start must change nothing while the poll timer runs.
  scheduler.start();
  // Lets the first refresh get its list and arm the timer.
  await vi.advanceTimersByTimeAsync(0);
  return { scheduler, task, fire };
}

// The scheduler looks 15 minutes ahead: 14 is armed at the start, while 16 is first listed by the
// poll at 5 minutes, with 11 left.
it.each([14, 16])('fires a reminder %i minutes ahead on time and once, and leaves no timer', async (minutes) => {
  const { scheduler, fire } = await schedulerWith(minutes);
  await vi.advanceTimersByTimeAsync(minutes * minuteMs - 1);
  expect(fire).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(fire).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(hourMs);
  expect(fire).toHaveBeenCalledOnce();
  scheduler.stop();
  expect(vi.getTimerCount()).toBe(0);
});

it('follows a reminder that is moved, and catches up after sleep', async () => {
  const { scheduler, task, fire } = await schedulerWith(1);
  // Now beyond the 15 minutes, so the refresh gets an empty list and clears the timer set for
  // minute 1.
  task.remindAt = inMinutes(30);
  await scheduler.refresh();
  await vi.advanceTimersByTimeAsync(2 * minuteMs);
  expect(fire).not.toHaveBeenCalled();

  // Jumps the clock without running timers, as sleep does. The reminder is then overdue, and is
  // found 10 seconds after the wake; the extra millisecond lets its timer go off.
  vi.setSystemTime(Date.now() + hourMs);
  desktop().power.events.emit('resume');
  await vi.advanceTimersByTimeAsync(10_001);
  expect(fire).toHaveBeenCalledOnce();
});

it('is on time for a reminder that was put off while it waited to be said', async () => {
  const { scheduler, task, fire } = await schedulerWith(1);
  // The first delivery never ends, so its key stays in `firing`. The new `remindAt` makes another
  // key, which isn't held back.
  fire.mockReturnValueOnce(new Promise(() => {}));
  await vi.advanceTimersByTimeAsync(minuteMs);
  Object.assign(task, { remindAt: inMinutes(2), reminderFiredAt: null });
  await scheduler.refresh();
  await vi.advanceTimersByTimeAsync(2 * minuteMs);
  expect(fire).toHaveBeenCalledTimes(2);
});

it('delivers nothing whose mark was refused, and tries again at the next poll', async () => {
  const { fire } = await schedulerWith(1);
  // A 503 counts as a refusal, so the task stays unmarked and listed. The poll at 5 minutes finds
  // it overdue and fires it at once.
  vi.mocked(markReminderFired).mockRejectedValueOnce(new CloudApiError(503, 'BUSY', 'Busy'));
  await vi.advanceTimersByTimeAsync(4 * minuteMs);
  expect(fire).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2 * minuteMs);
  expect(fire).toHaveBeenCalledOnce();
});

it.each([
  ['the connection dropped', new TypeError('fetch failed')],
  ['a gateway gave up', new CloudApiError(504, 'HTTP_504', 'Gateway Timeout')],
])('delivers a reminder when the cloud took its mark and then %s', async (_, failure) => {
  const { task, fire } = await schedulerWith(1);
  // The mark lands before the failure, so no later list names the task: it is delivered now or not
  // at all.
  vi.mocked(markReminderFired).mockImplementationOnce(async () => {
    task.reminderFiredAt = inMinutes(0);
    throw failure;
  });
  await vi.advanceTimersByTimeAsync(hourMs);
  expect(fire).toHaveBeenCalledOnce();
});

it('delivers on time while offline, and afterwards only marks, also after a restart', async () => {
  const { scheduler, task, fire } = await schedulerWith(1);
  const offline = new TypeError('fetch failed');
  // One failure is for the try at minute 1, the other for the poll at minute 5, which must only
  // mark and not deliver again.
  vi.mocked(markReminderFired).mockRejectedValueOnce(offline).mockRejectedValueOnce(offline);
  await vi.advanceTimersByTimeAsync(minuteMs);
  expect(fire).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(5 * minuteMs);
  scheduler.stop();

  // The new scheduler still finds the task listed, yet must know that it was delivered, so that
  // note has to outlast the first instance.
  new ReminderScheduler({ isActive: () => true, fire }).start();
  await vi.advanceTimersByTimeAsync(minuteMs);
  expect(task.reminderFiredAt).not.toBeNull();
  expect(fire).toHaveBeenCalledOnce();
});

it('shows the next user nothing of a reminder whose mark was under way', async () => {
  const { fire } = await schedulerWith(1);
  // Stands for a change of user during the mark. That check comes before the reminder is noted as
  // unmarked or fired.
  vi.spyOn(accountService, 'noteUser').mockReturnValueOnce(() => false);
  vi.mocked(markReminderFired).mockRejectedValueOnce(new TypeError('fetch failed'));
  await vi.advanceTimersByTimeAsync(2 * minuteMs);
  expect(fire).not.toHaveBeenCalled();
});

it('leaves a reminder that is listed 40 days early for later', async () => {
  // 40 days are 3,456,000,000 ms, above the 2,147,483,647 that `setTimeout` can hold, and such a
  // timer would go off at once.
  const { scheduler, task, fire } = await schedulerWith((40 * dayMs) / minuteMs);
  vi.mocked(listDueReminders).mockResolvedValue([task]);
  await scheduler.refresh();
  await vi.advanceTimersByTimeAsync(hourMs);
  expect(fire).not.toHaveBeenCalled();
});

it('is not fooled by a slow list from before the reminder fired', async () => {
  const { scheduler, task, fire } = await schedulerWith(1);
  const slowList = Promise.withResolvers<Task[]>();
  // Keeps the task as it was before the mark, as a list requested earlier would show it.
  const staleTask = { ...task };
  vi.mocked(listDueReminders).mockReturnValueOnce(slowList.promise);
  void scheduler.refresh();
  await vi.advanceTimersByTimeAsync(minuteMs);
  // Arrives after the mark. Were its key not in `markedMeanwhile`, the overdue task would be armed
  // and fired again.
  slowList.resolve([staleTask]);
  await vi.advanceTimersByTimeAsync(minuteMs);
  expect(fire).toHaveBeenCalledOnce();
});
