/*
 * Finds how near the reference programs come to the sandbox's time limit for a beat. Each
 * program's slowest beat is taken in three runs, and the median of those stands for the program,
 * so one slow run does not decide the result. The worst program may use half of the limit.
 */
import { median, reportFigures } from '@dev/harness/figures';
import { crowdedScreen, type ReferenceProgram, referencePrograms } from '@dev/testing/samples/referencePrograms';
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { beatTimeoutMs } from '@main/drawing/sandbox/programContext';

const runsPerProgram = 3;

/** The whole of each beat is timed, with the reading of its ops, although only its code counts against the limit. */
async function slowestBeatMs({ name, program, earlier }: ReferenceProgram): Promise<number> {
  // A new studio for every run, so that nothing drawn in one run is there in the next.
  const studio = new DrawingStudio(crowdedScreen);
  if (earlier) await studio.draw(earlier);
  const { notes, beatDurationsMs } = await studio.draw(program);
  if (notes) throw new Error(`${name}: ${notes}`);
  return Math.max(...beatDurationsMs);
}

const mediansMs: number[] = [];
for (const reference of referencePrograms) {
  const runsMs: number[] = [];
  while (runsMs.length < runsPerProgram) runsMs.push(await slowestBeatMs(reference));
  mediansMs.push(median(runsMs));
}

const worstMs = Math.max(...mediansMs);
reportFigures({
  'sandbox.medianMs': median(mediansMs),
  'sandbox.worstMs': worstMs,
  'sandbox.worstShare': { measured: worstMs / beatTimeoutMs, atMost: 0.5 },
});
