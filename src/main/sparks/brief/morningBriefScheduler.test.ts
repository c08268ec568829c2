/*
 * Runs the scheduler on fake timers and a fake desktop, so hours pass at once and the user's
 * presence can be switched. The table covers when a brief is due, and the last test covers
 * presence, overlap and stopping.
 */
import { minuteMs } from '@common/durations';
import { defaultMorningBriefSettings, type MorningBriefSettings } from '@common/sparks/morningBrief';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, onTestFinished, test, vi } from 'vitest';
import { MorningBriefScheduler } from './morningBriefScheduler';

const monday = '2026-06-15';

/**
 * The clock must be faked before the scheduler starts, since starting already sets its timers and
 * the checks read the current date.
 */
function startAt(localTime: string, settings: Partial<MorningBriefSettings> = {}, lastBriefDate: string | null = null) {
  const { power } = installFakeDesktop();
  vi.useFakeTimers({ now: new Date(localTime) });
  const startBrief = vi.fn(async () => {});
  const scheduler = new MorningBriefScheduler({
    getSettings: () => ({ ...defaultMorningBriefSettings, ...settings }),
    getLastBriefDate: () => lastBriefDate,
    isReadyToBrief: () => true,
    startBrief,
  });
  scheduler.start();
  onTestFinished(() => void vi.useRealTimers());
  return { power, scheduler, startBrief };
}

// Checks happen 20 seconds after the start: 13:59 is then 4 h 59 min 20 s late and inside the
// five-hour window, while 14:01 is past it. 2026-06-13 is a Saturday, which counts only with
// 'everyday'.
test.each<[string, Partial<MorningBriefSettings>, string | null, number]>([
  [`${monday}T09:00`, {}, '2026-06-12', 1],
  [`${monday}T08:59`, {}, null, 0],
  [`${monday}T13:59`, {}, null, 1],
  [`${monday}T14:01`, {}, null, 0],
  [`${monday}T09:00`, {}, monday, 0],
  [`${monday}T09:00`, { isEnabled: false }, null, 0],
  ['2026-06-13T09:00', {}, null, 0],
  ['2026-06-13T07:30', { days: 'everyday', time: '07:30' }, null, 1],
])('at %s with %j, last on %s: %i', async (localTime, settings, lastBriefDate, count) => {
  const { startBrief } = startAt(localTime, settings, lastBriefDate);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(startBrief).toHaveBeenCalledTimes(count);
});

test('it waits for the user to be back, starts one brief at a time, and leaves no timer', async () => {
  const { power, scheduler, startBrief } = startAt(`${monday}T09:00`);
  // A promise that never settles keeps the first start pending, so the later minute checks must
  // not start a second brief.
  startBrief.mockReturnValue(new Promise(() => {}));
  power.idleState.mockReturnValue('locked');
  await vi.advanceTimersByTimeAsync(40 * minuteMs);
  expect(startBrief).not.toHaveBeenCalled();

  power.idleState.mockReturnValue('active');
  power.events.emit('unlock-screen');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(startBrief).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(5 * minuteMs);
  expect(startBrief).toHaveBeenCalledOnce();

  // Waking sets the settle timer again, so stopping has to clear that one as well as the repeating
  // check.
  power.events.emit('resume');
  scheduler.stop();
  expect(vi.getTimerCount()).toBe(0);
});
