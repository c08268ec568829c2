/*
 * Holds the imports of the source to the order of `areaRows`, and the rows to the real folders and
 * the diagram in the docs. Imports are found by pattern in the text of each file, resolved to
 * paths from the project root and compared by row. A table of small samples shows that the check
 * itself catches what it should.
 */
import { globSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { expect, test } from 'vitest';
import { areaRows } from './areas';
import { projectPath } from './layerAliases';

const textOf = (path: string) => readFileSync(projectPath(path), 'utf8');
const areaOf = (path: string) => /^src\/main\/([^/]+)/.exec(path)?.[1];
/**
 * Gives -1 for a folder that has no row, which then counts as above everything, so importing from
 * it is a fault.
 */
const rowOf = (area: string) => areaRows.findIndex((row) => row.includes(area));

/** Of every kind: types, re-exports, dynamic imports and a test's mocks. */
function importedPaths(file: string, source: string): string[] {
  return Array.from(
    source.matchAll(
      /\b(?:from|import|import\.meta\.glob|importActual|mock|doMock)(?:<.*?>)?[\s(]+['"`](@main\/|\.\.?\/)([^'"`]+)/g,
    ),
    ([, start, rest]) => posix.join(start === '@main/' ? 'src/main' : `${posix.dirname(file)}/${start}`, `${rest}`),
  );
}

function importsOutOfOrder(file: string, source: string): string[] {
  const own = areaOf(file);
  return importedPaths(file, source).filter((path) => {
    const other = areaOf(path);
    if (!other || other === own) return false;
    // A smaller number is a higher row. Brain (6) may not import companion (1), nor an area its
    // neighbour in the same row, but toolkit (2) may import memory (4).
    return own ? rowOf(other) <= rowOf(own) : other === 'app' && !file.startsWith('src/entry/');
  });
}

test('no area imports one above or beside it, and only the entry points import the app', () => {
  // This file is left out because the sample imports in its strings would be taken for real ones.
  const files = globSync('{src,dev,e2e,bench,config}/**/*.{ts,tsx}', { cwd: projectPath('') })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => file !== 'config/areas.test.ts');
  const faults = files.flatMap((file) => importsOutOfOrder(file, textOf(file)).map((path) => `${file} → ${path}`));
  expect(faults).toEqual([]);
});

test.each([
  ['src/main/shell/a.ts', "import type { B } from '@main/screen/b';", 1],
  ['src/main/screen/input/a.ts', "export { b } from '../../voice/b';", 1],
  ['src/main/brain/a.ts', "await import('../companion/b');", 1],
  ['src/main/shell/a.ts', "import { b } from '../companion';", 1],
  ['src/main/shell/a.ts', 'await import(`../companion/b`);', 1],
  ['src/main/shell/a.test.ts', "await vi.importActual<B>('@main/voice/b');", 1],
  ['src/main/shell/a.ts', "import { b } from '../inNoArea';", 1],
  ['dev/a.ts', "import '@main/app/startApp';", 1],
  ['src/main/toolkit/a.ts', "import { b } from '@main/memory/b';", 0],
])('in %s, the check finds in "%s" %i', (file, source, count) => {
  expect(importsOutOfOrder(file, source)).toHaveLength(count);
});

test('every area has its row, as the diagram draws it', () => {
  const folders = globSync('**/*.ts', { cwd: projectPath('src/main') }).map((file) => file.split(/[/\\]/)[0]);
  expect(new Set(areaRows.flat())).toEqual(new Set(folders));

  const drawn = Array.from(textOf('docs/architecture.md').matchAll(/row\d+\["<b>(.+?)<\/b>/g), ([, row]) => row);
  expect(drawn).toEqual(areaRows.map((row) => row.join(' · ')));
});
