/*
 * Builds a whole companion with companionUnderTest and checks how it follows the cloud's
 * configuration and a sign-out. The first two tests make the user's choice before they send a
 * configuration, which shows which of the two wins. The last signs out, drives the push-to-talk
 * shortcut and then looks at the state, the audio commands and the settings event.
 */
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { accountService } from '@main/shell/cloud/accountService';
import { getSetting } from '@main/shell/settingsStore';
import { expect, it, vi } from 'vitest';

it("applies the cloud's defaults only to what the user has not chosen, and never to the file", async () => {
  const { companion } = await companionUnderTest();
  companion.preferences.setCaptionsEnabled(false);
  companion.account.setCloudConfig({ defaults: { askBeforeActing: false, showCaptions: true } });
  expect(companion.getState()).toMatchObject({ shouldAskBeforeActing: false, areCaptionsEnabled: false });
  expect(companion.actionGate.shouldAskBeforeActing).toBe(false);
  // The cloud's false reached the state and the gate above, while the stored setting still reads
  // true.
  expect(getSetting('shouldAskBeforeActing')).toBe(true);
});

it.each([
  [null, 'elevenlabs'],
  ['fish', 'elevenlabs'],
  ['kokoro', 'kokoro'],
] as const)('gives a user who chose the voice %s the voice %s', async (chosen, expected) => {
  const { companion } = await companionUnderTest();
  if (chosen) companion.voiceSettings.setSpeechProvider(chosen);
  companion.account.setCloudConfig({ voice: { defaultProvider: 'elevenlabs' } });
  expect(companion.speechOutput.providerId).toBe(expected);
});

it('records nothing while signed out, and offers the sign-in once', async () => {
  const { companion, audio } = await companionUnderTest();
  const showSettings = vi.fn();
  companion.on('showSettings', showSettings);
  accountService.signOut();
  for (const transition of ['pressed', 'released', 'pressed'] as const) {
    companion.pushToTalk.handleShortcutTransition(transition);
  }
  expect(companion.getState()).toMatchObject({ captionText: 'Sign in to start using Pavu', voiceState: 'idle' });
  expect(audio.commandsOf('startMicrophone')).toEqual([]);
  // Two presses follow each other at once, well inside the ten seconds that Account leaves between
  // two openings of the settings.
  expect(showSettings).toHaveBeenCalledOnce();
});
