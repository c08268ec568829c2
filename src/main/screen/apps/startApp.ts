import { secondMs } from '@common/durations';
import { desktop } from '@platform/desktop';
import { runPowerShell } from '../windows/powerShell';
import openAppScript from '../windows/scripts/openApp.ps1?raw';

const appStartTimeoutMs = 8 * secondMs;

/** Starts an app by the name that the user knows it by. Fails when there is none. */
export async function startApp(name: string): Promise<void> {
  if (desktop().os === 'win32') return openWindowsApp(name);
  await desktop().processes.run('open', ['-a', name], { timeoutMs: appStartTimeoutMs });
}

async function openWindowsApp(name: string): Promise<void> {
  const parameters = { name: name.trim() };
  // Every shortcut's name contains the empty one.
  const outcome =
    parameters.name && (await runPowerShell([openAppScript], { timeoutMs: appStartTimeoutMs, parameters }));
  if (outcome !== 'started') throw new Error(`No app named "${name}"`);
}
