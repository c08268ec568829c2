/*
 * Runs the tour's narration and pointing against a whole companion, with the clock under the
 * test's control. Most tests queue a single line with a demo cue and a function cue, move time
 * forward, and compare call counts in the order demo, function cue, onSpoken. The portal tests
 * resume a stored tour instead and look at the words that were spoken.
 */
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { setSetting } from '@main/shell/settingsStore';
import { expect, it, onTestFinished, vi } from 'vitest';

const text = 'look at what the orb is going to do right here.';

/**
 * The companion is built before the clock is faked, so its setup runs on real timers. Real ones
 * return when the test finishes, even if it fails.
 */
async function companionOnFakeClock() {
  const underTest = await companionUnderTest();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  return underTest;
}

/** With one line queued, whose two cues come 2.8 s into it. */
async function narrating() {
  const { companion, audio, spoken, finishSpeaking } = await companionOnFakeClock();
  const line = { demo: vi.spyOn(companion.tourDemos, 'playTourDemo'), change: vi.fn(), onSpoken: vi.fn() };
  // Both cues hang on the same words, so any difference between their counts comes from the kind
  // of action and not from timing.
  const cues = (['pulse', line.change] as const).map((action) => ({ action, at: 'right here' }));
  companion.tourNarration.queueTourLine({ text, cues, onSpoken: line.onSpoken });

  // Waits long enough for a line to be started after silence, then reports the first utterance
  // queued in this test as sounding. When something else was spoken earlier, that is not the tour
  // line's own utterance.
  async function startSounding(): Promise<void> {
    await vi.advanceTimersByTimeAsync(1100);
    const utteranceId = audio.commandsOf('enqueueSpeech')[0]?.utteranceId ?? Number.NaN;
    companion.speechOutput.emit('utteranceStarted', utteranceId, text.length, null);
  }
  const calls = () => Object.values(line).map((spy) => spy.mock.calls.length);
  return { companion, spoken, finishSpeaking, startSounding, calls };
}

it('holds a line back until Pavu has been quiet, then fires its cues at their words', async () => {
  const { companion, spoken, finishSpeaking, startSounding, calls } = await narrating();
  companion.speaker.speakStandalone('busy.');
  await vi.advanceTimersByTimeAsync(3000);
  finishSpeaking();
  await vi.advanceTimersByTimeAsync(900);
  expect(spoken()).toEqual(['busy.']);

  await startSounding();
  await vi.advanceTimersByTimeAsync(4000);
  // The reported id belongs to "busy." and is lower than the line's first id, so no cue was
  // scheduled although 4 s is well past the 2.8 s they need.
  expect(calls(), 'the audio of an earlier utterance').toEqual([0, 0, 0]);
  // The id just below the next one to queue is the latest queued, which here is the tour line's.
  companion.speechOutput.emit('utteranceStarted', companion.speechOutput.nextUtteranceIdToQueue - 1, text.length, null);
  await vi.advanceTimersByTimeAsync(2700);
  // At 2.7 s the cues are still ahead, and at 2.9 s they are past. The third count stays at zero
  // until the speech has ended.
  expect(calls()).toEqual([0, 0, 0]);
  await vi.advanceTimersByTimeAsync(200);
  expect(calls()).toEqual([1, 1, 0]);
  finishSpeaking();
  await vi.advanceTimersByTimeAsync(100);
  expect(calls()).toEqual([1, 1, 1]);
});

it('drops the demonstration of a line that the user cuts off, and keeps its progress', async () => {
  const { companion, startSounding, calls } = await narrating();
  await startSounding();
  companion.interruptions.stopEverything('new-question');
  await vi.advanceTimersByTimeAsync(10_000);
  // The function cue runs at the moment of the stop and the demo is dropped. The line then counts
  // as over, so onSpoken still follows.
  expect(calls()).toEqual([0, 1, 1]);
});

it('never reports a line that the tour silenced', async () => {
  const { companion, startSounding, calls } = await narrating();
  await startSounding();
  companion.tourNarration.silenceTour();
  await vi.advanceTimersByTimeAsync(10_000);
  // Silencing also runs the function cue, but it forgets the line, so nothing is left to call
  // onSpoken.
  expect(calls()).toEqual([0, 1, 0]);
  expect(companion.getState()).toMatchObject({ voiceState: 'idle', captionText: '' });
});

it.each([
  ['points once it has looked at the screen', false, 1],
  ['does not point after the tour was silenced meanwhile', true, 0],
])('%s', async (_, isSilenced, pointings) => {
  const { companion } = await companionOnFakeClock();
  const sendEvent = vi.spyOn(companion.overlayWindowManager, 'sendEvent');
  companion.tourDemos.playTourDemo('point');
  if (isSilenced) companion.tourNarration.silenceTour();
  // Longer than the 3 s search limit, so a pointing that was not silenced has sent its event even
  // if no target was found.
  await vi.advanceTimersByTimeAsync(4000);
  expect(sendEvent.mock.calls.filter(([event]) => event.type === 'tourDemo')).toHaveLength(pointings);
});

it('gives up on a voice that never starts', async () => {
  const { companion, calls } = await narrating();
  companion.speechOutput.setMuted(true);
  // Just short of the 6 s allowed without audio. The next 1.4 s also covers the pause before the
  // line was started, after which both cues and onSpoken run together.
  await vi.advanceTimersByTimeAsync(5900);
  expect(calls()).toEqual([0, 0, 0]);
  await vi.advanceTimersByTimeAsync(1400);
  expect(calls()).toEqual([1, 1, 1]);
});

/** The user draws the circles as soon as the orb has shown them, before being asked to. */
async function throughThePortalEarly() {
  const { companion, spoken, finishSpeaking } = await companionOnFakeClock();
  companion.preferences.setPortalGestureEnabled(true);
  setSetting('tourProgress', { status: 'active', stepId: 'portal', completedStepIds: ['ask', 'point'] });
  companion.tourManager.resumeIfActive();
  await vi.advanceTimersByTimeAsync(1100);
  finishSpeaking();
  // Marks where the intro ends, so that spokenSince returns only what was said after the portal
  // opened.
  const introLength = spoken().length;
  companion.openConversation.enterOpenConversation({ center: { x: 700, y: 400 }, radius: 100 });
  return { companion, finishSpeaking, spokenSince: () => spoken().slice(introLength).join(' ') };
}

it('welcomes the user to the portal and sees them off in place of the usual words', async () => {
  const { companion, spokenSince, finishSpeaking } = await throughThePortalEarly();
  await vi.advanceTimersByTimeAsync(2000);
  finishSpeaking();
  companion.handsFree.handleOpenConversationUtterance('bye');
  await vi.advanceTimersByTimeAsync(1500);
  expect(spokenSince()).toMatch(/^you made it\..* done\. see\? the portal's yours whenever your hands are busy\.$/);
});

it('does not welcome the user to a portal that has closed again', async () => {
  const { companion, spokenSince } = await throughThePortalEarly();
  // No time has passed since the portal opened, so the welcome has not begun when the goodbye
  // closes it, and only the farewell remains.
  companion.handsFree.handleOpenConversationUtterance('bye');
  await vi.advanceTimersByTimeAsync(3000);
  expect(spokenSince()).toBe("see? the portal's yours whenever your hands are busy.");
});
