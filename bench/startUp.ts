/*
 * Reports the median of five runs each for restarting Pavu, reading its state and taking a
 * picture. The runs follow one another, so none competes with the next for the machine.
 */
import { durationMsOf, median, reportFigures } from '@dev/harness/figures';
import { withPavu } from '@dev/harness/startPavu';

const runs = 5;

async function medianMs(work: () => Promise<unknown>): Promise<number> {
  const durationsMs: number[] = [];
  while (durationsMs.length < runs) durationsMs.push(await durationMsOf(work));
  return Math.round(median(durationsMs));
}

await withPavu({}, async (pavu) => {
  reportFigures({
    'startUp.restartMs': await medianMs(() => pavu.restart()),
    'startUp.stateOverBridgeMs': await medianMs(() => pavu.state()),
    'startUp.pictureMs': await medianMs(() => pavu.process.control('picture', 0)),
  });
});
