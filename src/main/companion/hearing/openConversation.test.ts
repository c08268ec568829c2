import { until } from '@dev/testing/eventually';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { accountService } from '@main/shell/cloud/accountService';
import { expect, it, onTestFinished, vi } from 'vitest';

async function withOrbTurnedOff() {
  const test = await companionUnderTest({ isOrbEnabled: false });
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const summon = () => test.companion.portalGestureDetector.emit('summoned', { center: { x: 20, y: 400 }, radius: 50 });
  return { ...test, summon, state: () => test.companion.getState() };
}

it('opens the portal on the display, is deaf while Pavu speaks, and closes after a long silence', async () => {
  const { companion, summon, state, spoken, finishSpeaking } = await withOrbTurnedOff();
  const setPaused = vi.spyOn(companion.openConversationListener, 'setPaused');
  summon();
  expect(state().portal).toMatchObject({ centerX: 90, centerY: 400, radius: 90, phase: 'opening' });
  vi.advanceTimersByTime(40_000);
  expect(spoken()).toHaveLength(1);
  expect(state().portal?.phase).toBe('open');
  expect(setPaused).toHaveBeenLastCalledWith(true);

  finishSpeaking();
  vi.advanceTimersByTime(24_000);
  expect(setPaused).toHaveBeenLastCalledWith(false);
  expect(state().isInOpenConversation).toBe(true);
  vi.advanceTimersByTime(3100);
  expect(state()).toMatchObject({ isInOpenConversation: false, portal: null, isOverlayVisible: false });
  expect(companion.openConversationListener.isListening).toBe(false);
});

it('takes nothing of the last answer into the portal', async () => {
  const { companion, summon, state, finishSpeaking } = await withOrbTurnedOff();
  companion.pushToTalk.hearText('pavu');
  finishSpeaking();
  const sendEvent = vi.spyOn(companion.overlayWindowManager, 'sendEvent');
  summon();
  expect(sendEvent).toHaveBeenCalledWith({ type: 'returnHome' });
  expect(state().captionText).toBe('');
});

it('keeps the overlay for the press that closed the portal', async () => {
  const { summon, state, press, spoken } = await withOrbTurnedOff();
  summon();
  await press();
  vi.advanceTimersByTime(5000);
  expect(state()).toMatchObject({ portal: null, voiceState: 'listening', isOverlayVisible: true });
  expect(spoken()).toEqual([]);
});

it('winds down once the voice has ended, unless the next press comes first', async () => {
  const { companion, state, press, finishSpeaking } = await withOrbTurnedOff();
  companion.pushToTalk.hearText('pavu');
  vi.advanceTimersByTime(10_000);
  finishSpeaking();
  vi.advanceTimersByTime(3000);
  expect(state()).toMatchObject({ captionText: 'yeah?', isOverlayVisible: true });

  const keys = await press();
  vi.advanceTimersByTime(5000);
  expect(state().isOverlayVisible).toBe(true);
  keys.release('');
  vi.advanceTimersByTime(3600);
  expect(state()).toMatchObject({ captionText: '', isOverlayVisible: true });
  vi.advanceTimersByTime(100);
  expect(state().isOverlayVisible).toBe(false);
});

it('keeps the overlay for a short press whose words are still awaited when the fade is due', async () => {
  const { companion, state, press, finishSpeaking } = await withOrbTurnedOff();
  companion.pushToTalk.hearText('pavu');
  finishSpeaking();
  vi.advanceTimersByTime(3000);
  (await press()).letGo();
  vi.advanceTimersByTime(1500);
  expect(state()).toMatchObject({ voiceState: 'processing', isOverlayVisible: true });
});

it('lets the overlay go after a sign-out in the middle of an answer', async () => {
  const { companion, state } = await withOrbTurnedOff();
  companion.pushToTalk.hearText('what is a heron');
  accountService.signOut();
  vi.advanceTimersByTime(4000);
  expect(state().isOverlayVisible).toBe(false);
});

it('leaves no timer running when it is stopped in the middle of things', async () => {
  const { companion, summon } = await withOrbTurnedOff();
  summon();
  vi.advanceTimersByTime(1200);
  companion.sleepRecovery.scheduleSleepRecovery();
  companion.stop();
  expect(vi.getTimerCount()).toBe(0);
});

it('opens no portal while Whisper is on, which a lock leaves running', async () => {
  const { companion, cloud, audio } = await companionUnderTest();
  const summon = () => companion.portalGestureDetector.emit('summoned', { center: { x: 400, y: 400 }, radius: 100 });
  companion.globalPushToTalkShortcutMonitor.emit('chord', 'w');
  audio.emit({ type: 'callListeningStarted', isSystemAudioCaptured: true });
  await until(() => companion.getState().whisper.phase === 'on');
  summon();
  expect(companion.getState().portal).toBeNull();

  for (const event of ['lock-screen', 'unlock-screen'] as const) cloud.fake.power.events.emit(event);
  expect(companion.getState().whisper.phase).toBe('on');
  companion.whisperManager.stop();
  summon();
  expect(companion.openConversation.isOpen).toBe(true);
});

it('says that it did not hear an utterance on which the recognizer failed', async () => {
  const { companion, audio, summon, spoken, finishSpeaking } = await withOrbTurnedOff();
  const open = vi.mocked(companion.zerirDictationManager.transcriptionProvider.startStreamingSession);
  summon();
  vi.advanceTimersByTime(1200);
  finishSpeaking();
  vi.advanceTimersByTime(500);
  audio.hear(0.2, 6);
  audio.hear(0, 9);
  open.mock.lastCall?.[0].onError(new Error('down'));
  expect(spoken().join(' ')).toContain("i didn't catch that");
});
