/*
 * Follows a spark's result on its way to a paper card: picking rows and summary lines out of text,
 * running the generated drawing program in a studio, and loading the report file.
 */
import { sparkBriefing, sparkFile } from '@dev/testing/samples/sparkBriefing';
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { expect, test } from 'vitest';
import { rowsFromReport, summaryLines } from './cardText';
import { buildSparkCardProgram } from './sparkCardProgram';
import { readSparkCardSource } from './sparkCardSource';

// In turn: a table beats bullets and loses its header; a table with only a header gives way to
// bullets; ten rows become nine, with empty cells skipped and four kept; a long row is cut to 75
// characters, loses its trailing space and gains an ellipsis.
test.each([
  ['| A | B |\n|:--|--:|\n| **Oak** | [shop](https://x.test/a_(b)) |\n- a bullet', ['Oak · shop']],
  ['| only | a header |\n# Title\nChecked today\n- one\r\n2) `two`\n* \n**bold** text', ['one', 'two']],
  [`|h|\n${'|1||2|3|4|5|\n'.repeat(10)}`, Array(9).fill('1 · 2 · 3 · 4')],
  [`- ${'x'.repeat(74)} and more`, [`${'x'.repeat(74)}…`]],
  [null, []],
])('the rows of %j', (report, rows) => {
  expect(rowsFromReport(report)).toEqual(rows);
});

test('a summary fills three lines at most', () => {
  // Fifteen words make 74 characters, and a sixteenth would make 79, over the limit of 76.
  expect(summaryLines('word '.repeat(60)).map(({ length }) => length)).toEqual([74, 74, 74]);
  expect(summaryLines(`a ${'x'.repeat(80)} b`)).toEqual(['a', 'x'.repeat(80), 'b']);
});

test('the card runs in the sandbox, where whatever a spark wrote stays text', async () => {
  // Quotes, a backslash, a template placeholder and a closing tag would each end or alter a
  // carelessly built string.
  const hostile = `"); p.text(0, 0, 'x'); say("hi"); \\ \${1} </script>`;
  const source = { title: hostile, role: '', summary: hostile, fileText: `- ${hostile}\n- two`, fileName: 'a.md' };
  const { items, notes, spoken } = await new DrawingStudio().draw(buildSparkCardProgram(source));
  expect({ notes, spoken }).toEqual({ notes: '', spoken: '' });
  expect(items.map(({ type }) => type)).toEqual(['paper', 'paperItem', 'paperItem', 'followups']);
  expect(JSON.stringify(items)).toContain('"open the full report","compare the top two","which one would you pick?"');
});

test('a report that is too large or gone leaves the summary alone, and without one no card', async () => {
  // The first file is over the size limit and the second fails to read.
  const artifacts = [{ ...sparkFile('huge.md'), sizeBytes: 300_000 }, sparkFile('gone.txt')];
  expect(await readSparkCardSource(sparkBriefing('a_1', { artifacts }))).toBeNull();
  expect(await readSparkCardSource(sparkBriefing('a_1', { artifacts, summary: 'Done.' }))).toMatchObject({
    fileText: null,
    fileName: null,
  });
});
