import type { Settings } from '@common/shell/settings';
import { CompanionManager } from '@main/companion/companionManager';
import { integrationManager } from '@main/integrations/integrationManager';
import { accountService } from '@main/shell/cloud/accountService';
import { setSetting } from '@main/shell/settingsStore';
import { expect, onTestFinished, vi } from 'vitest';
import { type BrainReply, fault } from '../../cloud/brain/replyParts';
import { standInBrain } from '../../cloud/brain/standInBrain';
import { eventually } from '../eventually';
import { installFakeAudioPage } from '../fakes/fakeAudioPage';
import { fakeRecognizer } from '../fakes/fakeRecognizer';
import { signedInCloud } from '../signedInCloud';

/**
 * The whole companion, started, onboarded and signed in to the stand-in cloud, on a fake desktop. It speaks with the
 * on-device voice, so what it says reaches the fake audio page as text.
 */
export async function companionUnderTest({ isOrbEnabled = true }: Partial<Pick<Settings, 'isOrbEnabled'>> = {}) {
  const cloud = await signedInCloud();
  const audio = installFakeAudioPage();
  setSetting('hasCompletedOnboarding', true);
  setSetting('hasScreenContentPermission', true);
  setSetting('selectedSpeechProviderId', 'kokoro');
  setSetting('isOrbEnabled', isOrbEnabled);

  const companion = new CompanionManager();
  const recognizer = fakeRecognizer();
  const { transcriptionProvider } = companion.zerirDictationManager;
  vi.spyOn(transcriptionProvider, 'startStreamingSession').mockImplementation(recognizer.startStreamingSession);
  accountService.on('change', (account) => companion.account.setAccountState(account));
  companion.account.setAccountState(accountService.currentState);
  await companion.start();
  onTestFinished(() => {
    companion.stop();
    integrationManager.removeAllListeners('change');
  });

  const reports = () => companion.turnReporter.recentTurnReports;
  const keys = companion.globalPushToTalkShortcutMonitor;

  /** Holds the shortcut and makes a sound; the test says what the recognizer makes of it. */
  async function press() {
    const index = recognizer.sessions.length;
    keys.emit('transition', 'pressed');
    await eventually(() => recognizer.session(index));
    audio.hear(0.2, 3);
    const { callbacks } = recognizer.session(index);
    const letGo = () => void keys.emit('transition', 'released');
    const finish = (finalWords: string) => callbacks.onFinalTranscriptReady(finalWords);
    return {
      letGo,
      finish,
      say: (words: string) => callbacks.onTranscriptUpdate?.(words),
      pauseAfter(words: string): void {
        audio.hear(0.001, 3);
        callbacks.onUtteranceSettled?.(words);
      },
      fail: () => callbacks.onError(new Error('down')),
      release(finalWords: string): void {
        letGo();
        finish(finalWords);
      },
    };
  }

  /** The reports so far, once there are `count` of them. */
  async function turnsEnded(count: number) {
    await expect.poll(reports).toHaveLength(count);
    return reports();
  }

  return {
    companion,
    cloud,
    audio,
    brain: cloud.stateOf(standInBrain),
    press,
    turnsEnded,
    /** Every sentence that was given to the voice. */
    spoken: () => audio.commandsOf('enqueueSpeech').flatMap((command) => ('text' in command ? [command.text] : [])),
    /** The voice has said all that it was given. */
    finishSpeaking(): void {
      audio.emit({ type: 'speechQueueDrained', lastUtteranceId: companion.speechOutput.nextUtteranceIdToQueue - 1 });
    },
  };
}

/** One sentence is spoken and the rest never comes. A short opening would be held back as a possible preamble. */
export function unfinishedAnswer(sentence: string): BrainReply {
  return [`${sentence} ${'and so on '.repeat(17)}`, fault.stall()];
}
