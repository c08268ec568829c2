import { minuteMs } from '@common/durations';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { within } from '@main/shell/timing';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';

/** Generous, since the first clip may have to wait for the voice to download. */
const clipTimeoutMs = 3 * minuteMs;

type ClipResult = Extract<AudioEvent, { type: 'kokoroClipRendered' }>;

/** Has the audio page say a text in the on-device voice into a WAV file. */
export class KokoroClipRenderer {
  private nextKokoroClipRequestId = 0;
  private readonly waiters = new Map<number, (result: ClipResult) => void>();

  async render(text: string, voiceId: string): Promise<Uint8Array> {
    const requestId = ++this.nextKokoroClipRequestId;
    const answer = new Promise<ClipResult>((resolve) => this.waiters.set(requestId, resolve));
    audioWindowBridge.send({ type: 'renderKokoroClip', requestId, text, voiceId });
    const result = await within(clipTimeoutMs, answer, null);
    this.waiters.delete(requestId);
    if (!result) throw new Error('Kokoro clip timed out');
    if (!result.wavData) throw new Error(result.error || 'Kokoro clip failed');
    return result.wavData;
  }

  complete(result: ClipResult): void {
    this.waiters.get(result.requestId)?.(result);
  }
}
