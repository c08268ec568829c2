/*
 * Lets a spark run a shell command in its workspace. The command is first checked for a reason to
 * ask the user; with such a reason and no confirmation to take, the spark gets a refusal that
 * tells it to ask. Otherwise the command runs under a time-out, and its status, its output and,
 * for a failure that looks like the sandbox's doing, a hint are joined into the text for the
 * brain. The step detail leaves the hint out.
 */
import { secondMs } from '@common/durations';
import { truncate } from '@common/text';
import { textSchema } from '@main/brain/tools/sharedFields';
import { desktop } from '@platform/desktop';
import { z } from 'zod';
import { reasonToAskBeforeRunning } from '../commands/askRules';
import {
  type CommandResult,
  defaultCommandTimeoutSeconds,
  maximumCommandTimeoutSeconds,
  runSandboxedCommand,
} from '../commands/runSandboxedCommand';
import { linuxSecretPaths } from '../commands/secretPaths';
import { outwardLinkNames } from '../workspace/workspaceTree';
import { type AgentToolResult, defineAgentTool } from './agentTool';
import { logPreview } from './logPreview';

export const commandTitleLength = 60;

const blockedFolderHint =
  '\n(macOS is blocking access to that folder. Stop and ask the user, with ask_user, to allow Pavu in System Settings → Privacy & Security → Files and Folders, then try again.)';
const keptPathHint =
  '\n(That path is kept from sparks on purpose: keys, credentials, browser profiles, mail and Pavu account data are unreadable. Do the task without it.)';

export const commandTool = defineAgentTool({
  name: 'run_command',
  description: () =>
    [
      `Run a command in ${desktop().os === 'win32' ? 'Windows PowerShell' : "zsh, with the user's PATH"}. Your workspace is the working folder.`,
      'It runs as the user: it can read, write and move their files, use the network and run programs.',
      'Use it for scripts (python3, node), data processing, curl, git, building projects and sorting out their folders.',
      'Commands that delete or archive their files, overwrite with -Force, change the system, run downloaded code, send or spend are refused until the user has said yes:',
      'ask with ask_user, saying exactly what will happen to what, then run the command again with user_confirmed set to true.',
      `The default time-out is ${defaultCommandTimeoutSeconds} s and the largest is ${maximumCommandTimeoutSeconds} s.`,
      'The output is trimmed to about 16k characters. Not for anything interactive.',
    ].join(' '),
  inputSchema: z.object({
    command: textSchema(1, 8000),
    timeout_seconds: z.int().min(1).max(maximumCommandTimeoutSeconds).optional(),
    purpose: z.string().max(80).optional().describe('A few words on why, shown to the user.'),
    user_confirmed: z
      .boolean()
      .optional()
      .describe(
        'True only after the user said yes, through ask_user, to this exact operation. One yes, one command, and only in your very next response.',
      ),
  }),
  permission: 'commands',
  async run({ workspacePath, signal, takeConfirmation }, { command, timeout_seconds, purpose, user_confirmed }) {
    // The order in the condition below matters: takeConfirmation is called only when there is a
    // reason to ask and the flag is set, so a command that needs no yes does not use one up by
    // carrying the flag.
    const reason = reasonToAskBeforeRunning(command, await outwardLinkNames(workspacePath));
    // The brain's word alone is not enough: any page it reads could tell it to set the flag.
    if (reason && !(user_confirmed && takeConfirmation())) return needsYes(command, reason);

    const result = await runSandboxedCommand({ command, workspacePath, timeoutSeconds: timeout_seconds, signal });
    console.log(`🧪 Spark command (exit ${result.exitCode ?? 'none'}, ${result.durationMs}ms): ${logPreview(command)}`);
    const status = statusLine(result);
    const output = result.output || '(no output)';
    // An exit code of null counts as an error too, since it is not 0. didChangeFiles is true even
    // then, because a command can write files before it fails. An empty purpose falls back to the
    // command itself, cut to fit the title.
    return {
      text: `${status}\n${output}${hintFor(command, output)}`,
      isError: result.exitCode !== 0,
      stepTitle: purpose || `Ran ${truncate(command, commandTitleLength)}`,
      stepKind: 'command',
      stepDetail: `$ ${command}\n\n${output}\n\n${status}`,
      exitCode: result.exitCode,
      didChangeFiles: true,
    };
  },
});

function needsYes(command: string, reason: string): AgentToolResult {
  console.log(`🛑 Spark command needs the user's yes (${reason}): ${logPreview(command)}`);
  return {
    text: `Not run: this command ${reason}. Ask the user first with ask_user, saying exactly what it will do and to which files, and once they say yes run it again with user_confirmed: true. If they say no, do the task another way or finish without it.`,
    isError: true,
    stepTitle: `Needs your yes: ${reason}`,
    stepKind: 'command',
    stepDetail: `$ ${command}\n\nNot run: it ${reason}. The spark asks you first.`,
    exitCode: null,
  };
}

/**
 * A time-out is reported first, whatever the exit code: 120,400 ms gives "Timed out after 120 s",
 * while an ordinary end after 2,340 ms gives "after 2.3 s".
 */
function statusLine({ exitCode, isTimedOut, durationMs }: CommandResult): string {
  const seconds = durationMs / secondMs;
  if (isTimedOut) return `Timed out after ${Math.round(seconds)} s and was stopped.`;
  return `Exit code ${exitCode ?? 'unknown'} after ${seconds.toFixed(1)} s.`;
}

/** Tells the brain when a failure is the sandbox's doing. Windows has none, so there the same words mean something else. */
function hintFor(command: string, output: string): string {
  switch (desktop().os) {
    case 'darwin':
      if (!/operation not permitted|EPERM/i.test(output)) return '';
      // The error reads the same in both cases, so the command decides: one that names Downloads
      // leads to asking the user for access, and any other is taken to have touched a path kept
      // from sparks.
      return /desktop|documents|downloads/i.test(command) ? blockedFolderHint : keptPathHint;
    case 'linux': {
      // Two signs are needed here, because "no such file" is also the usual answer for a file that
      // simply does not exist. The hint is given only when the command names a secret path as
      // well, with .env counted among them.
      const namesSecret = [...linuxSecretPaths, '.env'].some((path) => command.includes(path));
      return namesSecret && /permission denied|no such file|read-only file/i.test(output) ? keptPathHint : '';
    }
    case 'win32':
      return '';
  }
}
