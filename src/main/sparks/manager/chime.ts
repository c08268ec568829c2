import { existsSync } from 'node:fs';
import { win32 } from 'node:path';
import { secondMs } from '@common/durations';
import { runPowerShell } from '@main/screen/windows/powerShell';
import { desktop } from '@platform/desktop';
import chimeScript from './chime.ps1?raw';

const notificationSoundPath = '/System/Library/Sounds/Glass.aiff';
const macVolume = '0.35';
const timeoutMs = 10 * secondMs;

/** The system's own short sound. A chime that cannot be played is not worth a word. */
export function playChime(): void {
  playSystemSound().catch(() => {});
}

async function playSystemSound(): Promise<void> {
  if (desktop().os === 'darwin' && existsSync(notificationSoundPath)) {
    await desktop().processes.run('/usr/bin/afplay', ['-v', macVolume, notificationSoundPath], { timeoutMs });
  } else if (desktop().os === 'win32') {
    const path = win32.join(process.env.SystemRoot || 'C:\\Windows', 'Media', 'Windows Notify System Generic.wav');
    if (existsSync(path)) await runPowerShell([chimeScript], { timeoutMs, parameters: { path } });
  }
}
