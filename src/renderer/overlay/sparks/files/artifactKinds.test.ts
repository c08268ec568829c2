/*
 * Pins down which file counts as the main one, and that names lose their folders with either kind
 * of slash.
 */
import { expect, test } from 'vitest';
import { fileName, pickMainArtifact } from './artifactKinds';

test.each([
  [['DATA.CSV', 'report.md'], 'DATA.CSV'],
  [['old.md', 'REPORT.MD', 'notes.txt', 'chart.png'], 'REPORT.MD'],
  [['notes.txt', 'run.log', 'chart.png'], 'chart.png'],
  [[], undefined],
])('of %j, oldest first, the main file is %s', (paths, main) => {
  // The position in the list becomes the modification time, so the last path is the newest.
  const files = paths.map((path, modifiedAt) => ({ path, relativePath: path, sizeBytes: 1, modifiedAt }));
  expect(pickMainArtifact(files)?.path).toBe(main);
});

test('a file is named without its folders on either system', () => {
  expect(['out/sub/a.csv', 'out\\sub\\a.csv', 'a.csv'].map(fileName)).toEqual(['a.csv', 'a.csv', 'a.csv']);
});
