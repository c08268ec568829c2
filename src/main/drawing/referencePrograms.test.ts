/*
 * Runs the sample programs through a `DrawingStudio` on a crowded screen and checks that they draw
 * without complaint.
 */
import { crowdedScreen, referencePrograms } from '@dev/testing/samples/referencePrograms';
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { expect, test } from 'vitest';

test.each(referencePrograms)('runs with no error and no note: $name', async ({ program, earlier }) => {
  const studio = new DrawingStudio(crowdedScreen);
  // Drawn on the same studio first, because the program may build on what the earlier one left.
  if (earlier) await studio.draw(earlier);
  const { answer, notes, all } = await studio.draw(program);
  expect(notes).toBe('');
  expect(answer.text).toMatch(/^Drawn and said/);
  // Without this, a program that only spoke would pass.
  expect([...all('mark'), ...all('paperItem'), ...all('part')]).not.toEqual([]);
});

test("the spreadsheet example's frame keeps clear of the words in it", async () => {
  const example = referencePrograms.find(({ name }) => name === 'explain this sheet to me');
  const [frame] = (await new DrawingStudio(crowdedScreen).draw(example?.program ?? '')).all('mark');
  const firstMonth = crowdedScreen.items.find(({ id }) => id === 14);
  // 10 is the pad that `region` puts around a target by default.
  expect(frame?.mark).toMatchObject({ kind: 'region', x: (firstMonth?.x ?? 0) - 10 });
});
