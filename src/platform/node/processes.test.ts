/*
 * Runs real Node processes through `nodeProcesses.run` and checks what it resolves with and how
 * the kinds of failure are told apart.
 */
import { expect, test } from 'vitest';
import type { RunOptions } from '../api/processes';
import { nodeProcesses } from './processes';

const run = (code: string, options: Partial<RunOptions> = {}) =>
  nodeProcesses.run(process.execPath, ['--eval', code], { timeoutMs: 20_000, ...options });

/**
 * The timer keeps the process alive, so it takes the timeout or the abort to end it.
 */
const waitForever = 'setInterval(() => {}, 1000)';

test('a program gets its input and variables, and gives its output', async () => {
  const code = 'process.stdout.write(process.env.GREETING); process.stdin.pipe(process.stdout)';
  // The greeting is written before the pipe starts, which fixes the order, and the `ö` shows that
  // text beyond ASCII survives both directions.
  expect(await run(code, { input: ' wörld', env: { GREETING: 'hello' } })).toBe('hello wörld');
});

test.each([
  ['its time runs out', waitForever, { timeoutMs: 50 }, { wasStopped: true, message: 'timed out' }],
  ['it prints too much', 'console.log("x".repeat(99))', { maxBuffer: 10 }, { wasStopped: true }],
  ['it fails', 'console.error("no window"); process.exit(2)', {}, { wasStopped: false, message: 'no window' }],
  ['it fails silently', 'process.exit(2)', {}, { message: `${process.execPath} failed (2)` }],
  ['the caller cancels', waitForever, { signal: AbortSignal.abort() }, { name: 'AbortError' }],
])('a run rejects when %s', async (_case, code, options, failure) => {
  await expect(run(code, options)).rejects.toMatchObject(failure);
});
