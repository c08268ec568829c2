/*
 * Checks when drawings are shown, replaced and cleared, using a whole companion with scripted
 * replies. Tests about lifetimes switch to a fake clock only after their setup, then step over the
 * idle limit. The others watch the events sent to the overlay.
 */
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
  // The stop takes away the card, whose line was not heard, but the circle before it is still up.
  expect([drawing.hasStage, drawing.hasAnything]).toEqual([false, true]);
  vi.advanceTimersByTime(12_000);
  expect(drawing.hasAnything).toBe(false);
});

// Releasing with the words of the pause confirms the early turn, so its engine is revealed. Other
// words discard that turn, and the heart from the first turn stays.
it.each([
  { finalWords: 'draw an engine', shown: 'Engine', gone: 'Heart' },
  { finalWords: 'draw an engine on this card', shown: 'Heart', gone: 'Engine' },
])("shows an early turn's drawing only once it is confirmed ($finalWords)", async ({ finalWords, shown, gone }) => {
  const { companion, brain, press, turnsEnded } = await companionUnderTest();
  brain.willReply([draw(`paper({ title: 'Heart' })`)], 'there.');
  brain.answer(/engine$/, [draw(`startOver()\npaper({ title: 'Engine' })\nsay('it burns fuel.')`)]);
  brain.answer(/card$/, 'sure.');
  companion.pushToTalk.hearText('draw a heart');
  await turnsEnded(1);

  const sendEvent = vi.spyOn(companion.overlayWindowManager, 'sendEvent');
  const hasRevealed = () => sendEvent.mock.calls.some(([{ type }]) => type === 'drawReveal');
  const keys = await press();
  keys.pauseAfter('draw an engine');
  await turnsEnded(2);
  // The early turn has ended, but the keys are still held, so its drawing must stay hidden.
  expect(hasRevealed()).toBe(false);

  keys.release(finalWords);
  expect(hasRevealed()).toBe(shown === 'Engine');
  expect(companion.toolkit.drawing.describe()).toContain(shown);
  expect(companion.toolkit.drawing.describe()).not.toContain(gone);
});

it("clears the lasso's ink when the answer draws nothing", async () => {
  const { companion } = await companionUnderTest();
  const bounds = { x: 0, y: 0, width: 100, height: 100 };
  // Both mocks apply once, just enough for finishLasso to find a loop in progress and close it.
  vi.spyOn(companion.lassoTracker, 'isTracking', 'get').mockReturnValueOnce(true);
  vi.spyOn(companion.lassoTracker, 'stop').mockReturnValueOnce({ points: [], bounds, displayBounds: bounds });
  const sendEvent = vi.spyOn(companion.overlayWindowManager, 'sendEvent');
  useFakeClock();
  companion.lasso.finishLasso();
  // Idle time counts from the first one-second check and not from the ink itself, so ten idle
  // seconds are over after about eleven: nothing is cleared at 9 s, and everything is by 12 s.
  vi.advanceTimersByTime(9000);
  expect(sendEvent).not.toHaveBeenCalledWith({ type: 'clearDrawings' });
  vi.advanceTimersByTime(3000);
  expect(sendEvent).toHaveBeenCalledWith({ type: 'clearDrawings' });
});
