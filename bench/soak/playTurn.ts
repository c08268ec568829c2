import { secondMs } from '@common/durations';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import type { StandInCloud } from '@dev/cloud/standInCloud';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { spokenSound } from '@dev/harness/spokenSound';
import { waitFor } from '@dev/harness/waitFor';
import { kindOfTurn } from './turnKinds';

const stuckAfterMs = 30 * secondMs;
const shortSound = spokenSound('why');

const questionOf = (turn: number) => `Tell me about heron number ${turn}.`;

/** Fails when the turn gets stuck: it does not end as its kind should, or Pavu does not come to rest after it. */
export async function playTurn(pavu: RunningPavu, cloud: StandInCloud, turn: number): Promise<void> {
  const { shows, interruption } = kindOfTurn(turn);
  await ask(pavu, cloud, turn);
  if (turn > 1 && kindOfTurn(turn - 1).interruption === 'nextQuestion') await expectEnding(pavu, turn - 1);

  if (shows) await pavu.overlay.locator(shows).first().waitFor({ state: 'attached', timeout: stuckAfterMs });
  if (interruption) await pavu.waitForState(({ voiceState }) => voiceState === 'responding', stuckAfterMs);
  if (interruption === 'nextQuestion') return;
  if (interruption === 'escape') await pavu.display().keyboard.press('Escape');

  await expectEnding(pavu, turn);
  await pavu.waitForState(({ voiceState }) => voiceState === 'idle', stuckAfterMs);
}

function ask(pavu: RunningPavu, cloud: StandInCloud, turn: number): Promise<void> {
  const { rounds, isSpoken, breakCloud } = kindOfTurn(turn);
  const question = questionOf(turn);
  cloud.stateOf(standInBrain).answer(({ purpose, userText }) => !purpose && userText.includes(question), ...rounds);
  cloud.stateOf(recognizer).defaultLine = question;
  if (isSpoken) return askAloud(pavu, cloud, () => breakCloud?.(cloud));
  breakCloud?.(cloud);
  return pavu.hear(question);
}

/** So short a sound can be over before a busy machine has begun to record, so it waits for the first silence to arrive. */
async function askAloud(pavu: RunningPavu, cloud: StandInCloud, beforeKeysUp: () => unknown): Promise<void> {
  const { received } = cloud.stateOf(recognizer);
  received.length = 0;
  await pavu.holdShortcut(async () => {
    await waitFor('the microphone to open', () => received.some(({ chunks }) => chunks.length > 0), stuckAfterMs);
    await pavu.speak(shortSound);
    beforeKeysUp();
  });
}

async function expectEnding(pavu: RunningPavu, turn: number): Promise<void> {
  // A turn that was started early, at a pause, and then dropped leaves a report before that of its successor.
  const lastReport = async () =>
    (await pavu.automation.turns()).findLast(({ userText }) => userText === questionOf(turn));
  const { outcome } = kindOfTurn(turn);
  await waitFor(
    `turn ${turn} to end as ${outcome}`,
    async () => (await lastReport())?.outcome === outcome,
    stuckAfterMs,
  );
}
