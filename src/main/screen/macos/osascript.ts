import { secondMs } from '@common/durations';
import type { RunOptions } from '@platform/api/processes';
import { desktop } from '@platform/desktop';

const scriptTimeoutMs = 4 * secondMs;

interface AutomationOptions extends Pick<RunOptions, 'timeoutMs' | 'maxBuffer'> {
  /** Reaches the script's `run` as one JSON argument. */
  parameters?: object;
}

/** Runs the files of a JavaScript automation script as one, and gives the JSON that it prints; nothing is null. */
export async function runAutomationScript(sources: string[], options: AutomationOptions): Promise<unknown> {
  const { parameters = {}, ...limits } = options;
  const args = ['-l', 'JavaScript', '-e', sources.join('\n'), JSON.stringify(parameters)];
  const output = await desktop().processes.run('osascript', args, limits);
  return JSON.parse(output.trim() || 'null');
}

/** `values` reach the script's `run` handler as its arguments. */
export async function runAppleScript(
  script: string,
  values: string[] = [],
  timeoutMs = scriptTimeoutMs,
): Promise<string> {
  const output = await desktop().processes.run('osascript', ['-e', script, '--', ...values], { timeoutMs });
  return output.trim();
}

/** An AppleScript string literal. */
function quote(text: string): string {
  return `"${text.replace(/[\\"]/g, '\\$&')}"`;
}

/**
 * Puts the browser's name wherever the script says BROWSER. It cannot be an argument: AppleScript must know
 * whose words "tab" and "URL" are when it compiles.
 */
export function addressedTo(browser: string, script: string): string {
  return script.replaceAll('BROWSER', () => quote(browser));
}
