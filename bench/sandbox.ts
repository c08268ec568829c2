import { DrawingStudio } from '@dev/testing/drawingStudio';
import { crowdedScreen, type ReferenceProgram, referencePrograms } from '@dev/testing/referencePrograms';
import { beatTimeoutMs } from '@main/drawing/sandbox/programContext';

const budgetShare = 0.5;
const runsPerProgram = 3;

/** The whole of each beat is timed, with the reading of its ops, although only its code counts against the limit. */
async function slowestBeatMs({ name, program, earlier }: ReferenceProgram): Promise<number> {
  const studio = new DrawingStudio(crowdedScreen);
  if (earlier) await studio.draw(earlier);
  const { notes, beatDurationsMs } = await studio.draw(program);
  if (notes) throw new Error(`${name}: ${notes}`);
  return Math.max(...beatDurationsMs);
}

const mediansMs: Record<string, number> = {};
for (const reference of referencePrograms) {
  const runsMs: number[] = [];
  while (runsMs.length < runsPerProgram) runsMs.push(await slowestBeatMs(reference));
  runsMs.sort((first, second) => first - second);
  mediansMs[reference.name] = Number(runsMs[Math.floor(runsPerProgram / 2)]?.toFixed(1));
}

const worstShare = Number((Math.max(...Object.values(mediansMs)) / beatTimeoutMs).toFixed(2));
console.table(mediansMs);
console.table({ 'sandbox.worstShare': worstShare });
if (worstShare > budgetShare) throw new Error(`sandbox.worstShare is over its budget of ${budgetShare}.`);
