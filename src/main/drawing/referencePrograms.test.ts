import { crowdedScreen, referencePrograms } from '@dev/testing/samples/referencePrograms';
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { expect, test } from 'vitest';

test.each(referencePrograms)('runs with no error and no note: $name', async ({ program, earlier }) => {
  const studio = new DrawingStudio(crowdedScreen);
  if (earlier) await studio.draw(earlier);
  const { answer, notes, all } = await studio.draw(program);
  expect(notes).toBe('');
  expect(answer.text).toMatch(/^Drawn and said/);
  expect([...all('mark'), ...all('paperItem'), ...all('part')]).not.toEqual([]);
});
