import { minuteMs } from '@common/durations';
import { Timer } from '@main/shell/timing';
import { askAudioPage } from '../askAudioPage';

/** Generous, since the first clip may have to wait for the voice to download. */
const clipTimeoutMs = 3 * minuteMs;

/** Has the audio page say a text in the on-device voice into a WAV file. */
export class KokoroClipRenderer {
  private nextKokoroClipRequestId = 0;

  async render(text: string, voiceId: string): Promise<Uint8Array> {
    const wait = new AbortController();
    const timeout = new Timer();
    timeout.start(clipTimeoutMs, () => wait.abort(new Error('Kokoro clip timed out')));
    const { wavData, error } = await askAudioPage(
      { type: 'renderKokoroClip', requestId: ++this.nextKokoroClipRequestId, text, voiceId },
      ['kokoroClipRendered'],
      wait.signal,
    ).finally(() => timeout.stop());
    if (!wavData) throw new Error(error || 'Kokoro clip failed');
    return wavData;
  }
}
