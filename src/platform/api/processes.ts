import type { ChildProcess, SpawnOptions } from 'node:child_process';

export interface RunOptions {
  timeoutMs: number;
  /** The most bytes that either output may hold; 1 MiB unless given. */
  maxBuffer?: number;
  /** Written to standard input, which is then closed. */
  input?: string;
  /** Added to the app's own environment. */
  env?: Record<string, string>;
  signal?: AbortSignal;
}

export class ProcessError extends Error {
  override readonly name = 'ProcessError';

  constructor(
    message: string,
    readonly stderr = '',
    /** Its time ran out, or its output passed the limit. */
    readonly wasStopped = false,
  ) {
    super(message);
  }
}

export interface Processes {
  /**
   * Runs a program with no shell and no console window, and gives its standard output.
   * Rejects with a `ProcessError`, or with an AbortError when the signal aborts.
   */
  run(file: string, args: string[], options: RunOptions): Promise<string>;
  /** For a program whose output is streamed and whose life the caller manages. */
  spawn(file: string, args: string[], options: SpawnOptions): ChildProcess;
}
