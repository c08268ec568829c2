import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import type { DisplayMediaGrant, DisplayMediaRequest } from '@platform/api/windows';
import { desktop } from '@platform/desktop';

let isInstalled = false;

/** Lets the audio window, and no other, capture the sound of the system. Call it before a meeting or a call. */
export function installSystemAudioHandler(): void {
  if (isInstalled) return;
  isInstalled = true;
  desktop().windows.setDisplayMediaHandler(decideDisplayCapture);
}

async function decideDisplayCapture({
  sender,
  isAudioRequested,
}: DisplayMediaRequest): Promise<DisplayMediaGrant | null> {
  if (!sender || !audioWindowBridge.isAudioPage(sender)) return null;
  try {
    const [screenSourceId] = await desktop().displays.screenSourceIds();
    return screenSourceId ? { screenSourceId, withSystemAudio: isAudioRequested } : null;
  } catch (error) {
    console.warn(`⚠️ Meeting recording: no screen source for system audio: ${error}`);
    return null;
  }
}
