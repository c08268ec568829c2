import { win32 } from 'node:path';
import { mebibyte } from '@common/byteSizes';
import { errorMessage } from '@common/errors';
import { ProcessError } from '@platform/api/processes';
import { desktop } from '@platform/desktop';
import preamble from './scripts/preamble.ps1?raw';

const powerShellArguments = ['-NoProfile', '-NonInteractive', '-NoLogo', '-ExecutionPolicy', 'Bypass', '-Command', '-'];

const powerShellStartMs = 800;

interface PowerShellOptions {
  /** For the script itself: PowerShell's own start is allowed on top. */
  timeoutMs: number;
  maxBuffer?: number;
  /** Reaches the script as `$Parameters`. */
  parameters?: object;
}

/** Runs the files of a script as one, and gives what it prints. */
export async function runPowerShell(sources: string[], options: PowerShellOptions): Promise<string> {
  const { timeoutMs, maxBuffer = 4 * mebibyte, parameters = {} } = options;
  const input = commandLineFor([preamble, ...sources].join('\n'), parameters);
  try {
    const output = await desktop().processes.run(powerShellPath(), powerShellArguments, {
      timeoutMs: timeoutMs + powerShellStartMs,
      maxBuffer,
      input,
    });
    return output.trim();
  } catch (error) {
    throw new Error(reasonFor(error), { cause: error });
  }
}

/** A script that prints nothing has found nothing. */
export async function runPowerShellJSON(sources: string[], options: PowerShellOptions): Promise<unknown> {
  return JSON.parse((await runPowerShell(sources, options)) || 'null');
}

export function powerShellPath(): string {
  return win32.join(process.env.SystemRoot || 'C:\\Windows', 'System32\\WindowsPowerShell\\v1.0\\powershell.exe');
}

/**
 * PowerShell takes standard input line by line and in the console's code page, which breaks blocks and all but ASCII.
 * So it gets a single line, with the script and its parameters in Base64, where no value can end a string.
 */
function commandLineFor(script: string, parameters: object): string {
  const decoded = (text: string) =>
    `[Text.Encoding]::UTF8.GetString([Convert]::FromBase64String('${Buffer.from(text).toString('base64')}'))`;
  const readParameters = `$Parameters = ConvertFrom-Json (${decoded(JSON.stringify(parameters))})`;
  const runScript = `& ([ScriptBlock]::Create(${decoded(script)}))`;
  const reportFailure = '[Console]::Error.WriteLine($_.Exception.Message); exit 1';
  return `try { ${readParameters}; ${runScript} } catch { ${reportFailure} }\n\n`;
}

function reasonFor(error: unknown): string {
  if (error instanceof ProcessError && error.wasStopped) return 'timed out';
  const text = (error instanceof ProcessError && error.stderr.trim()) || errorMessage(error);
  return text.replace(/\r?\n.*/s, '');
}
