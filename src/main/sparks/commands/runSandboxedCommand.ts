import type { ChildProcess } from 'node:child_process';
import { secondMs } from '@common/durations';
import { clamp } from '@common/numbers';
import { desktop } from '@platform/desktop';
import { ensureWorkspace } from '../workspace/workspacePaths';
import { CommandOutput } from './commandOutput';
import { commandEnvironment, type LaunchSpec, launchSpec } from './launchSpec';

export const defaultCommandTimeoutSeconds = 120;
export const maximumCommandTimeoutSeconds = 600;
const taskkillTimeoutMs = 10 * secondMs;

interface CommandRequest {
  command: string;
  workspacePath: string;
  timeoutSeconds?: number;
  signal: AbortSignal;
}

export interface CommandResult {
  /** Null when the command was killed or could not start. */
  exitCode: number | null;
  output: string;
  isTimedOut: boolean;
  durationMs: number;
}

/** Every failure of the command is in the result. The call itself fails only when the launch cannot be prepared. */
export async function runSandboxedCommand(request: CommandRequest): Promise<CommandResult> {
  const { command, workspacePath, timeoutSeconds = defaultCommandTimeoutSeconds, signal } = request;
  const startedAt = Date.now();
  const realWorkspace = ensureWorkspace(workspacePath);
  const launch = await launchSpec(command, realWorkspace);
  const timeoutMs = clamp(timeoutSeconds, 1, maximumCommandTimeoutSeconds) * secondMs;
  const ending = signal.aborted
    ? { exitCode: null, output: '', isTimedOut: false }
    : await runToEnd(launch, realWorkspace, timeoutMs, signal);
  return { ...ending, durationMs: Date.now() - startedAt };
}

function runToEnd(
  { file, args, whenMissing }: LaunchSpec,
  realWorkspace: string,
  timeoutMs: number,
  signal: AbortSignal,
): Promise<Omit<CommandResult, 'durationMs'>> {
  const child = desktop().processes.spawn(file, args, {
    cwd: realWorkspace,
    env: commandEnvironment(realWorkspace),
    stdio: ['ignore', 'pipe', 'pipe'],
    windowsHide: true,
    // As the leader of a process group, it can be killed together with all that it starts.
    detached: desktop().os !== 'win32',
  });

  let wasKilled = false;
  let isTimedOut = false;
  const kill = () => {
    wasKilled = true;
    killProcessTree(child);
  };
  const output = new CommandOutput(kill);
  output.follow(child.stdout);
  output.follow(child.stderr);
  signal.addEventListener('abort', kill);
  const timer = setTimeout(() => {
    isTimedOut = true;
    kill();
  }, timeoutMs);

  return new Promise((resolve) => {
    const settle = (exitCode: number | null) => {
      clearTimeout(timer);
      signal.removeEventListener('abort', kill);
      resolve({ exitCode: wasKilled ? null : exitCode, output: output.toString(), isTimedOut });
    };
    child.on('close', settle);
    child.on('error', (error: NodeJS.ErrnoException) => {
      output.addLine((error.code === 'ENOENT' && whenMissing) || error.message);
      settle(null);
    });
  });
}

function killProcessTree(child: ChildProcess): void {
  // A descendant that has left the group would hold the pipes open, and the command would never count as closed.
  child.stdout?.destroy();
  child.stderr?.destroy();
  const killAlone = () => child.kill('SIGKILL');

  if (child.pid === undefined) {
    killAlone();
  } else if (desktop().os === 'win32') {
    const args = ['/PID', String(child.pid), '/T', '/F'];
    desktop().processes.run('taskkill', args, { timeoutMs: taskkillTimeoutMs }).catch(killAlone);
  } else {
    try {
      process.kill(-child.pid, 'SIGKILL');
    } catch {
      killAlone();
    }
  }
}
