import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { userDataPath } from '@main/shell/userData';
import { beforeEach, expect, it, vi } from 'vitest';
import { startLogFile } from './logFile';

const fiveMebibytes = 5 * 1024 * 1024;

beforeEach(() => {
  installFakeDesktop();
  vi.stubGlobal('console', { log: vi.fn(), warn: vi.fn(), error: vi.fn() });
});

it('copies console lines with their time and level', () => {
  const { warn } = console;
  const path = String(startLogFile());
  console.warn('⚠️ %d left:', 3, new Error('boom'));

  const [first, second, third] = readFileSync(path, 'utf8').split('\n');
  expect(first).toMatch(/^\d{4}-\S+Z 📝 Pavu 1\.0\.0 on linux arm64, log at /);
  expect(second).toMatch(/^\S+Z \[warn\] ⚠️ 3 left: Error: boom$/);
  expect(third).toContain(' at ');
  expect(warn).toHaveBeenCalledOnce();
});

it('raises nothing when the console has been closed', () => {
  startLogFile();
  for (const output of [process.stdout, process.stderr]) {
    expect(() => output.emit('error', new Error('write EPIPE'))).not.toThrow();
  }
});

it.each([
  [fiveMebibytes, false],
  [fiveMebibytes + 1, true],
])('moves a log of %i bytes aside: %s', (size, isMoved) => {
  writeFileSync(userDataPath('pavu.log'), Buffer.alloc(size));
  startLogFile();
  expect(existsSync(userDataPath('pavu.log.1'))).toBe(isMoved);
});
