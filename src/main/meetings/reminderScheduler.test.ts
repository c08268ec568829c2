import { hourMs, minuteMs } from '@common/durations';
import type { Task } from '@common/meetings/task';
import { makeTask } from '@dev/cloud/meetings/cloudTasks';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { desktop } from '@platform/desktop';
import { afterEach, expect, it, vi } from 'vitest';
import { ReminderScheduler } from './reminderScheduler';
import { listDueReminders, markReminderFired } from './tasksApi';

vi.mock('./tasksApi');
afterEach(() => void vi.useRealTimers());

const inMinutes = (minutes: number) => new Date(Date.now() + minutes * minuteMs).toISOString();

async function schedulerWith(minutesAhead: number) {
  installFakeDesktop();
  vi.useFakeTimers();
  const task = makeTask({ title: 'Stretch', remindAt: inMinutes(minutesAhead) });
  const isDueBy = (until: Date) => !task.reminderFiredAt && Date.parse(task.remindAt ?? '') <= until.getTime();
  vi.mocked(listDueReminders).mockImplementation(async (until) => (isDueBy(until) ? [{ ...task }] : []));
  vi.mocked(markReminderFired).mockImplementation(async () => {
    task.reminderFiredAt = inMinutes(0);
  });
  const fire = vi.fn(async () => {});
  const scheduler = new ReminderScheduler({ isActive: () => true, fire });
  scheduler.start();
  scheduler.start();
  await vi.advanceTimersByTimeAsync(0);
  return { scheduler, task, fire };
}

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
  task.remindAt = inMinutes(30);
  await scheduler.refresh();
  await vi.advanceTimersByTimeAsync(2 * minuteMs);
  expect(fire).not.toHaveBeenCalled();

  vi.setSystemTime(Date.now() + hourMs);
  desktop().power.events.emit('resume');
  await vi.advanceTimersByTimeAsync(10_001);
  expect(fire).toHaveBeenCalledOnce();
});

it('is on time for a reminder that was put off while it waited to be said', async () => {
  const { scheduler, task, fire } = await schedulerWith(1);
  fire.mockReturnValueOnce(new Promise(() => {}));
  await vi.advanceTimersByTimeAsync(minuteMs);
  Object.assign(task, { remindAt: inMinutes(2), reminderFiredAt: null });
  await scheduler.refresh();
  await vi.advanceTimersByTimeAsync(2 * minuteMs);
  expect(fire).toHaveBeenCalledTimes(2);
});

it('delivers nothing that it could not mark, and tries again at the next poll', async () => {
  const { fire } = await schedulerWith(1);
  vi.mocked(markReminderFired).mockRejectedValueOnce(new Error('offline'));
  await vi.advanceTimersByTimeAsync(4 * minuteMs);
  expect(fire).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2 * minuteMs);
  expect(fire).toHaveBeenCalledOnce();
});

it('is not fooled by a slow list from before the reminder fired', async () => {
  const { scheduler, task, fire } = await schedulerWith(1);
  const slowList = Promise.withResolvers<Task[]>();
  const staleTask = { ...task };
  vi.mocked(listDueReminders).mockReturnValueOnce(slowList.promise);
  void scheduler.refresh();
  await vi.advanceTimersByTimeAsync(minuteMs);
  slowList.resolve([staleTask]);
  await vi.advanceTimersByTimeAsync(minuteMs);
  expect(fire).toHaveBeenCalledOnce();
});
