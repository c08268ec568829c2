/*
 * Checks what a first start decides before the app runs: whether Electron can be had, which brain
 * a new profile prefers, and where the data lies. Temporary folders and stubbed variables take the
 * place of a real installation and profile.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { temporaryFolder } from '../testing/temporaryFolder';
import { electronProgram } from './electronProgram';
import { chooseOwnKeyIfNew, dataFolderFor } from './standInProfile';
import { welcomeText } from './welcome';

it.each([
  [0, '/the/program', /^Downloading Electron/],
  [1, null, /download failed.*runs in Chromium/],
])('tells of a download of Electron that ends with %i', (exitCode, program, lastLine) => {
  // A miniature Electron package: the installer only exits with the given code, and requiring the
  // folder gives the program's path. Without a path.txt the download is announced, so that line is
  // the last one when the installer succeeds.
  const folder = temporaryFolder();
  writeFileSync(join(folder, 'install.js'), `process.exit(${exitCode})`);
  writeFileSync(join(folder, 'index.js'), "module.exports = '/the/program'");
  // If this were set on the developer's machine, electronProgram would skip the installer and the
  // failing case would find a program.
  vi.stubEnv('ELECTRON_OVERRIDE_DIST_PATH', undefined);
  const log = vi.spyOn(console, 'log');
  expect(electronProgram(folder)).toBe(program);
  expect(log.mock.lastCall?.[0]).toMatch(lastLine);
});

it('chooses the own key for a new profile, and leaves the choice of an old one', () => {
  const folder = join(temporaryFolder(), 'Pavu');
  const path = join(folder, 'settings.json');
  chooseOwnKeyIfNew(folder);
  expect(readFileSync(path, 'utf8')).toBe('{"preferredBrainId":"anthropic-key"}');
  writeFileSync(path, '{"preferredBrainId":"cloud"}');
  chooseOwnKeyIfNew(folder);
  expect(readFileSync(path, 'utf8')).toBe('{"preferredBrainId":"cloud"}');
});

it.each([
  ['electron', 'darwin', join(homedir(), 'Library/Application Support'), true],
  ['electron', 'win32', 'roaming', false],
  ['browser', 'darwin', join(homedir(), '.config'), false],
] as const)('starts the %s form on %s with its data in %s', (form, platform, appData, namesTerminal) => {
  vi.stubEnv('APPDATA', 'roaming');
  vi.stubEnv('PAVU_PROFILE', 'work');
  expect(dataFolderFor(form, platform)).toBe(join(appData, 'Pavu-work'));
  expect(welcomeText(form, undefined, platform).includes('terminal')).toBe(namesTerminal);
});
