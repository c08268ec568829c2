/*
 * Checks when the key hook restarts after a wake. Resume comes at 0 and unlock at 1000, so the
 * delays of 1500 and 6000 count from the unlock and give 2500 and 7000.
 */
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { expect, it, onTestFinished, vi } from 'vitest';

it.each([
  { os: 'win32', isAsking: false, expected: [2500, 7000] },
  { os: 'win32', isAsking: true, expected: [] },
  { os: 'darwin', isAsking: false, expected: [] },
])('on $os (asking: $isAsking) the key hook is restarted at $expected', async ({ os, isAsking, expected }) => {
  const { companion, cloud } = await companionUnderTest();
  Object.assign(cloud.fake, { os });
  vi.useFakeTimers({ now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const restartedAt: number[] = [];
  vi.spyOn(companion.globalPushToTalkShortcutMonitor, 'restart').mockImplementation(() => {
    restartedAt.push(Date.now());
  });

  cloud.fake.power.events.emit('resume');
  vi.advanceTimersByTime(1000);
  cloud.fake.power.events.emit('unlock-screen');
  // Set after both events, since each of them cancels the shortcut, and before the first pass at
  // 2500.
  companion.globalPushToTalkShortcutMonitor.isShortcutCurrentlyPressed = isAsking;
  vi.advanceTimersByTime(20_000);
  expect(restartedAt).toEqual(expected);
});
