import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { expect, it, onTestFinished, vi } from 'vitest';

it('restarts the key hook twice, counting from the later of resume and unlock', async () => {
  const { companion, cloud } = await companionUnderTest();
  vi.useFakeTimers({ now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const restartedAt: number[] = [];
  vi.spyOn(companion.globalPushToTalkShortcutMonitor, 'restart').mockImplementation(() => {
    restartedAt.push(Date.now());
  });

  cloud.fake.power.events.emit('resume');
  vi.advanceTimersByTime(1000);
  cloud.fake.power.events.emit('unlock-screen');
  vi.advanceTimersByTime(20_000);
  expect(restartedAt).toEqual([2500, 7000]);
});
