/*
 * Plays all the kinds of turn in one long session and watches for stuck turns, uncaught errors and
 * growing heaps. A turn that fails is logged and counted, and the run goes on; the limits are
 * checked at the end. Heaps are read every hundred turns, after the same mix of kinds, so the
 * looks can be compared.
 */
import { errorMessage } from '@common/errors';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { reportFigures } from '@dev/harness/figures';
import { replaceModels } from '@dev/harness/replaceModels';
import { withPavu } from '@dev/harness/startPavu';
import { type Heaps, heapsAtRest } from './soak/heaps';
import { playTurn } from './soak/playTurn';
import { turnCount } from './soak/turnKinds';

const turnsPerLook = 100;
/** A small display, few frames and a very quick voice keep the run short. No timer of the app is hurried. */
const desktop = { displays: [{ width: 1280, height: 720 }], framesPerSecond: 10, isOffline: true };
const voicePace = { charactersPerSecond: 1500, pieceDelayMs: 0 };

await withPavu({ desktop, settings: { areCaptionsEnabled: true } }, async (pavu, cloud) => {
  await replaceModels(pavu, { transcript: '' });
  Object.assign(cloud.stateOf(cloudVoice), voicePace);

  const looks: Heaps[] = [];
  let stuckTurns = 0;
  for (let turn = 1; turn <= turnCount; turn++) {
    // Marks where this turn's log begins, so that a failure prints only its own part.
    const logLength = pavu.log.length;
    try {
      await playTurn(pavu, cloud, turn);
    } catch (error) {
      stuckTurns++;
      console.error(`Turn ${turn} got stuck. ${errorMessage(error)}\n${pavu.log.slice(logLength)}`);
      // Clears what the stuck turn left behind before the next one is asked.
      await pavu.display().keyboard.press('Escape');
    }
    if (turn % turnsPerLook > 0) continue;
    const heaps = await heapsAtRest(pavu);
    looks.push(heaps);
    reportFigures({
      [`soak.${turn}.mainMegabytes`]: heaps.mainMegabytes,
      [`soak.${turn}.overlayMegabytes`]: heaps.overlayMegabytes,
    });
  }

  // The last look over the first: 40 MB after turn 100 and 46 MB after turn 500 give 1.15. What
  // the app loads in its first hundred turns is thus no growth.
  const growthOf = (heap: keyof Heaps) => (looks.at(-1)?.[heap] ?? Number.NaN) / (looks[0]?.[heap] ?? Number.NaN);
  for (const error of pavu.crashes) console.error(error);
  reportFigures({
    'soak.stuckTurns': { measured: stuckTurns, atMost: 0 },
    'soak.uncaughtErrors': { measured: pavu.crashes.length, atMost: 0 },
    'soak.heapRatio': { measured: Math.max(growthOf('mainMegabytes'), growthOf('overlayMegabytes')), atMost: 1.15 },
  });
});
