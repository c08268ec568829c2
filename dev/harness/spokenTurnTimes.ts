import { secondMs } from '@common/durations';
import { sum } from '@common/numbers';
import { pause } from '../cloud/brain/replyParts';
import { standInBrain } from '../cloud/brain/standInBrain';
import { recognizer } from '../cloud/recognition/recognizer';
import { cloudVoice } from '../cloud/speech/cloudVoice';
import type { StandInCloud } from '../cloud/standInCloud';
import { Loudspeaker } from './loudspeaker';
import type { RunningPavu } from './runningPavu';
import { spokenSound } from './spokenSound';

const question = 'What is a heron?';
const answer = 'a tall wading bird with a long neck. it stands very still in shallow water and waits for fish.';
const cloudDelaysMs = { finalWords: 150, firstToken: 400, firstSound: 150 };

/** The part of the wait that is the cloud's, and that no app could save. */
export const cloudWaitMs = sum(Object.values(cloudDelaysMs));

const pacedFirstSentence = 'a heron is a tall wading bird with a long neck.';
const pacedAnswer = `${pacedFirstSentence} it stands very still in shallow water and waits for a fish or a frog to come close. then it strikes with its sharp bill, swallows the catch whole, and goes back to waiting patiently.`;
const writtenCharactersPerSecond = 300;
const pacedPieceLength = 12;

/** The same for an answer that is written at a model's pace: nothing can be said before its first sentence is. */
export const pacedWaitMs = cloudWaitMs + writingMsOf(pacedFirstSentence.length);

function writingMsOf(characterCount: number): number {
  return (characterCount / writtenCharactersPerSecond) * secondMs;
}

/** From now on the timed answer is a longer one, and is written bit by bit in place of all at once. */
export function writeAtModelPace(cloud: StandInCloud): void {
  const brain = cloud.stateOf(standInBrain);
  Object.assign(brain.pace, { pieceLength: pacedPieceLength, pieceDelayMs: writingMsOf(pacedPieceLength) });
  brain.answer(/heron/, [pause(cloudDelaysMs.firstToken), pacedAnswer]);
}

interface SpokenTurnTimes {
  /** From letting go of the shortcut to the first sound of the answer. */
  firstAudioMs: number[];
  /** From Escape, in the middle of the answer, to silence. */
  stopMs: number[];
}

/**
 * Makes the stand-in as slow as a good day of the real cloud, and gives the way to time spoken turns against it.
 * The keys come up with the last word, so no turn gets a head start from a pause.
 */
export async function spokenTurnTimer(pavu: RunningPavu, cloud: StandInCloud) {
  Object.assign(cloud.stateOf(recognizer), { defaultLine: question, finalWordsDelayMs: cloudDelaysMs.finalWords });
  cloud.stateOf(cloudVoice).firstSoundDelayMs = cloudDelaysMs.firstSound;
  cloud.stateOf(standInBrain).answer(/heron/, [pause(cloudDelaysMs.firstToken), answer]);
  const sound = spokenSound(question);
  const loudspeaker = await Loudspeaker.of(pavu);

  async function timeTurn(times: SpokenTurnTimes): Promise<void> {
    const logLength = pavu.log.length;
    let keyUpAt = 0;
    await pavu.holdShortcut(async () => {
      await pavu.speak(sound);
      keyUpAt = Date.now();
    });
    const firstAudioAt = await loudspeaker.soundAfter(keyUpAt);
    await pavu.waitForState(({ voiceState }) => voiceState === 'responding');

    const escapeAt = Date.now();
    await pavu.display().keyboard.press('Escape');
    const silentAt = await loudspeaker.silence();
    await pavu.waitForState(({ voiceState }) => voiceState === 'idle');

    // A machine that was slow to let go of the keys made a pause after all.
    if (pavu.log.includes('Pause while the key is held', logLength)) return;
    times.firstAudioMs.push(firstAudioAt - keyUpAt);
    times.stopMs.push(silentAt - escapeAt);
  }

  return async function timeSpokenTurns(turnCount: number): Promise<SpokenTurnTimes> {
    const times: SpokenTurnTimes = { firstAudioMs: [], stopMs: [] };
    for (let attempt = 0; times.firstAudioMs.length < turnCount; attempt++) {
      if (attempt >= 2 * turnCount) throw new Error('Most turns had a pause before key-up. Is the machine busy?');
      await timeTurn(times);
    }
    return times;
  };
}
