/*
 * Runs the workspace modules against real folders on disk, so links, sizes and modification times
 * come from the file system itself. Several tests build their input with `folderWith`, which turns
 * a map of relative names into files and gives back the folder that holds them. Tests that create
 * links skip themselves where the machine lacks them. Expected numbers repeat limits kept in the
 * modules, such as 200,000 bytes for a read and 300 listed entries, so a limit changed there must
 * be changed here too.
 */
import { mkdirSync, readFileSync, symlinkSync, truncateSync, utimesSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { lacks } from '@dev/testing/machineNeeds';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { expect, test } from 'vitest';
import { copyIntoFolder } from './copyIntoFolder';
import { buildCSV, parseCSV } from './csv';
import { previewArtifact } from './previewArtifact';
import { readWorkspaceFile, writeWorkspaceFile } from './workspaceFiles';
import { chooseWorkspacePath, slugForTitle } from './workspacePaths';
import { listWorkspace, scanArtifacts } from './workspaceTree';

function folderWith(files: Record<string, string>): string {
  const folder = temporaryFolder();
  for (const [name, content] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), content);
  }
  return folder;
}

test('sparks of one title get a folder each, before any of them has worked', () => {
  installFakeDesktop();
  // Months count from zero, so 2 is March. Choosing a path also makes its folder, which is why the
  // second call finds the name taken and moves on to " 2".
  const choose = () => basename(chooseWorkspacePath('Compare CRM pricing!', new Date(2026, 2, 3).getTime()));
  expect([choose(), choose()]).toEqual(['2026-03-03 compare-crm-pricing', '2026-03-03 compare-crm-pricing 2']);
  // A title without letters or digits shrinks to a lone hyphen, then to nothing, and falls back to
  // "spark". "Café" loses its accent because NFKD splits é into e and a combining mark, which goes
  // into the same hyphen as the space.
  expect(['🎉!', 'Café list', '../..', 'x'.repeat(60)].map(slugForTitle)).toEqual([
    'spark',
    'cafe-list',
    'spark',
    'x'.repeat(48),
  ]);
  expect(slugForTitle('Log in, my password for Netflix is Tulip42')).not.toContain('tulip42');
});

test('writes and reads within their caps, also in a workspace that is reached through a link', async ({ skip }) => {
  skip(...lacks('links'));
  const real = temporaryFolder();
  const alias = join(temporaryFolder(), 'alias');
  symlinkSync(real, alias);
  const workspace = join(alias, 'spark');

  // The cap counts bytes: é takes two in UTF-8, so 2,500,001 of them make 5,000,002, just over
  // 5,000,000.
  await expect(writeWorkspaceFile(workspace, 'big', 'é'.repeat(2_500_001), 'write')).rejects.toThrow('5 MB max');
  // A name that merely starts with two dots is no way out of the workspace; only a whole ".."
  // segment is.
  await writeWorkspaceFile(workspace, '..notes/a.md', 'x'.repeat(150_000), 'append');
  // The same file, now named by an absolute path through the link. Both appends must meet in one
  // file of 300,000 bytes, of which a read gives the first 200,000.
  await writeWorkspaceFile(workspace, join(workspace, '..notes/a.md'), 'x'.repeat(150_000), 'append');
  const { text, ...rest } = await readWorkspaceFile(workspace, '..notes/a.md');
  expect([text.length, rest]).toEqual([200_000, { isTruncated: true, filePath: join(real, 'spark/..notes/a.md') }]);
});

test('CSV is quoted where it must be, and reads back', () => {
  const text = buildCSV(['a', 'b'], [[1, null], ['x,"y"\nz', ' lead', 'dropped'], [true]]);
  expect(text).toBe('a,b\r\n1,\r\n"x,""y""\nz"," lead"\r\ntrue,\r\n');
  expect(parseCSV(text, 9).rows).toEqual([
    ['a', 'b'],
    ['1', ''],
    ['x,"y"\nz', ' lead'],
    ['true', ''],
  ]);
  expect(parseCSV(text, 1)).toEqual({ rows: [['a', 'b']], isComplete: false });
});

test('listings and scans stay out of dependencies, and scans out of hidden files and links', async ({ skip }) => {
  skip(...lacks('links'));
  const workspace = folderWith({ 'b.md': 'bb', 'a/c.txt': 'c', 'node_modules/x.js': '', '.DS_Store': '' });
  symlinkSync(folderWith({ secret: '' }), join(workspace, 'link'));
  // An mtime of one second after the epoch makes this the oldest file, so the newest-first scan
  // must put it last.
  utimesSync(join(workspace, 'a/c.txt'), 1, 1);

  expect(await listWorkspace(workspace)).toMatch(
    /^\.DS_Store \(0 bytes\)\na\/\n {2}c\.txt \(1 bytes\)\nb\.md \(2 bytes\)\nlink \(\d+ bytes\)\nnode_modules\/$/,
  );
  expect((await scanArtifacts(workspace)).map(({ relativePath }) => relativePath)).toEqual([
    'b.md',
    join('a', 'c.txt'),
  ]);
  expect(await listWorkspace(temporaryFolder())).toBe('(empty)');

  const crowded = folderWith(Object.fromEntries(Array.from({ length: 310 }, (_, index) => [`f${index}`, ''])));
  expect((await listWorkspace(crowded)).split('\n').slice(300)).toEqual(['… (more not shown)']);
  expect(await scanArtifacts(crowded)).toHaveLength(200);
});

test('previews tables and text, and only the start of a huge table', async () => {
  const folder = folderWith({
    't.TSV': 'a\tb\n1,5\t2\n\n',
    'n.md': 'x'.repeat(24_001),
    'p.png': '',
    'huge.csv': 'a\n1\n',
  });
  // Grows the file to 3,000,000,000 bytes without writing them here, so a preview that loaded it
  // whole would show.
  truncateSync(join(folder, 'huge.csv'), 3_000_000_000);
  const preview = (name: string) => previewArtifact(join(folder, name));

  expect(await preview('t.TSV')).toMatchObject({ header: ['a', 'b'], rows: [['1,5', '2'], ['']], totalRows: 1 });
  expect(await preview('n.md')).toEqual({
    kind: 'text',
    text: 'x'.repeat(24_000),
    isTruncated: true,
    isMarkdown: true,
  });
  expect(await preview('huge.csv')).toMatchObject({ kind: 'csv', header: ['a'] });
  expect(await preview('p.png')).toMatchObject({ reason: 'No preview for this kind of file. Open it instead.' });
  expect(await preview('.')).toMatchObject({ reason: 'The file is gone.' });
});

test('a copy never replaces what is there', async () => {
  const source = folderWith({ 'report.csv': 'new', '.env': '' });
  const destination = folderWith({ 'report.csv': 'old', 'report 2.csv': 'old', '.env': '' });
  expect(basename(await copyIntoFolder(join(source, 'report.csv'), destination))).toBe('report 3.csv');
  // The leading dot starts the name rather than an extension, so the number goes at the end.
  expect(basename(await copyIntoFolder(join(source, '.env'), destination))).toBe('.env 2');
  expect(readFileSync(join(await copyIntoFolder(source, destination), 'report.csv'), 'utf8')).toBe('new');
});
