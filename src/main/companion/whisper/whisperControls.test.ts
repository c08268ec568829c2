/*
 * Checks Whisper as the user meets it, with key chords and held speech going in and panel replies,
 * captions and silence coming out. Most tests start from whisperingCompanion, which brings a
 * session up by chord.
 */
import { until } from '@dev/testing/eventually';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { expect, test } from 'vitest';

/**
 * Holds push-to-talk, adds the w chord and plays the audio engine's message that listening has
 * started, then waits until the session is on. whisper is a function, so each call reads the
 * current state.
 */
async function whisperingCompanion(options?: Parameters<typeof companionUnderTest>[0]) {
  const app = await companionUnderTest(options);
  const keys = app.companion.globalPushToTalkShortcutMonitor;
  await app.press();
  keys.emit('chord', 'w');
  app.audio.emit({ type: 'callListeningStarted', isSystemAudioCaptured: true });
  await until(() => app.companion.getState().whisper.phase === 'on');
  return { ...app, keys, whisper: () => app.companion.getState().whisper };
}

test('a chord ends the press that it began with; all that is then said is answered in silence', async () => {
  const { companion, keys, press, brain, turnsEnded, spoken, whisper } = await whisperingCompanion();
  expect(companion.activity.isDictating).toBe(false);

  // The first reply answers the spoken word, the second the "up" chord.
  brain.willReply('Say **yes**.', 'They want a date.');
  (await press()).release('Pavu');
  await turnsEnded(1);
  keys.emit('chord', 'up');
  await turnsEnded(2);
  expect(whisper().replies).toMatchObject([
    { source: 'voice', text: 'Say **yes**.' },
    { source: 'hotkey', nudge: 'missed', text: 'They want a date.' },
  ]);
  expect(brain.asked.at(-1)?.context).toMatch(/<whisper>.*<call>/s);
  companion.speaker.speakStandalone('a reminder.');
  // Even a standalone reminder stays unspoken for as long as the session lasts.
  expect(spoken()).toEqual([]);

  keys.emit('escapePressed');
  // Escape takes away one of the two replies and leaves the session running.
  expect(whisper().replies).toHaveLength(1);
  // These words end the session instead of becoming a question, after which speech is heard again.
  (await press()).release('You can talk again.');
  companion.speaker.speakStandalone('back.');
  await expect.poll(() => spoken()).toEqual(['back.']);
});

test('the other chords need a session, and none works with hotkeys off', async () => {
  const { companion, press } = await companionUnderTest();
  await press();
  companion.globalPushToTalkShortcutMonitor.emit('chord', 'enter');
  companion.whisperManager.setSettings({ isHotkeysEnabled: false });
  companion.globalPushToTalkShortcutMonitor.emit('chord', 'w');
  // Dictation is still on, so both chords were turned away before they could cancel the press.
  expect([companion.activity.isDictating, companion.whisperManager.isOn]).toEqual([true, false]);
});

test('with the orb turned off, the overlay stays for as long as the panel does', async () => {
  const { companion } = await whisperingCompanion({ isOrbEnabled: false });
  companion.overlay.hideTransientOverlay();
  expect(companion.getState().isOverlayVisible).toBe(true);
  companion.whisperManager.stop();
  companion.overlay.hideTransientOverlay();
  expect(companion.getState().isOverlayVisible).toBe(false);
});

test('a start closes the portal, and one that fails says why without a sound', async () => {
  const { companion, audio, spoken } = await companionUnderTest();
  companion.openConversation.enterOpenConversation({ center: { x: 400, y: 400 }, radius: 100 });
  expect(companion.openConversation.isOpen).toBe(true);
  // Not awaited yet: the portal must close at once, and the crash below has to come while the
  // start is under way.
  const starting = companion.whisperManager.start({ source: 'auto' });
  expect(companion.openConversation.isOpen).toBe(false);

  audio.crash();
  await starting;
  expect(companion.getState().captionText).toMatch(/^I couldn't listen to the call: The audio engine/);
  expect(spoken()).toEqual([]);
});

test("one user's prep notes do not go to the next user's brain", async () => {
  const { companion } = await companionUnderTest();
  companion.whisperManager.setPrep('My salary is 90k.');
  companion.account.emit('userChanged', null);
  expect(companion.getState().whisper.prep).toBe('');
});
