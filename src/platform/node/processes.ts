import { execFile, spawn } from 'node:child_process';
import { mebibyte } from '@common/byteSizes';
import { isAbortError } from '@common/errors';
import { ProcessError, type Processes, type RunOptions } from '../api/processes';

const defaultMaxBuffer = mebibyte;

function run(file: string, args: string[], options: RunOptions): Promise<string> {
  const { timeoutMs, maxBuffer = defaultMaxBuffer, input, env, signal } = options;
  return new Promise((resolve, reject) => {
    const settings = { timeout: timeoutMs, maxBuffer, signal, env: { ...process.env, ...env }, windowsHide: true };
    const child = execFile(file, args, settings, (error, stdout, stderr) => {
      if (!error) return resolve(stdout);
      if (isAbortError(error)) return reject(error);
      const wasStopped = error.killed === true || error.code === 'ERR_CHILD_PROCESS_STDIO_MAXBUFFER';
      // Node's message repeats the whole command line, and a script's arguments may hold what is on screen.
      const reason = wasStopped ? 'timed out' : stderr.trim() || `${file} failed (${error.code ?? error.signal})`;
      reject(new ProcessError(reason, stderr, wasStopped));
    });
    // A program that ends without reading its input breaks the pipe; how it ended is what counts.
    child.stdin?.on('error', () => {});
    child.stdin?.end(input);
  });
}

export const nodeProcesses: Processes = { run, spawn };
