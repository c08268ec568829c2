import { draw } from '@dev/cloud/brain/replyParts';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { expect, it, onTestFinished, vi } from 'vitest';

function useFakeClock(): void {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
}

it('forgets a card whose line was never heard, and clears the marks before it', async () => {
  const { companion, brain, turnsEnded } = await companionUnderTest();
  const { drawing } = companion.toolkit;
  brain.willReply([draw(`circle(9, 9)\nsay('look at this thing over here.')\nsay('and now a card.')\npaper()`)]);
  companion.pushToTalk.hearText('draw how this works');
  await turnsEnded(1);
  expect(drawing.hasStage).toBe(true);

  useFakeClock();
  companion.interruptions.stopEverything('new-question');
  expect([drawing.hasStage, drawing.hasAnything]).toEqual([false, true]);
  vi.advanceTimersByTime(12_000);
  expect(drawing.hasAnything).toBe(false);
});

it("clears the lasso's ink when the answer draws nothing", async () => {
  const { companion } = await companionUnderTest();
  const bounds = { x: 0, y: 0, width: 100, height: 100 };
  vi.spyOn(companion.lassoTracker, 'isTracking', 'get').mockReturnValueOnce(true);
  vi.spyOn(companion.lassoTracker, 'stop').mockReturnValueOnce({ points: [], bounds, displayBounds: bounds });
  const sendEvent = vi.spyOn(companion.overlayWindowManager, 'sendEvent');
  useFakeClock();
  companion.lasso.finishLasso();
  vi.advanceTimersByTime(9000);
  expect(sendEvent).not.toHaveBeenCalledWith({ type: 'clearDrawings' });
  vi.advanceTimersByTime(3000);
  expect(sendEvent).toHaveBeenCalledWith({ type: 'clearDrawings' });
});
