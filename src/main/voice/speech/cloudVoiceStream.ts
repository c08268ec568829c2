import { secondMs } from '@common/durations';
import { cloudSpeechSampleRate } from '@common/voice/pcm';
import type { SpeechProviderId } from '@common/voice/voices';
import { accountService } from '@main/shell/cloud/accountService';
import { readCloudApiError } from '@main/shell/cloud/cloudErrors';
import { timeoutSignal } from '@main/shell/timing';

const streamTimeoutMs = 30 * secondMs;

/** Has one sentence voiced, and hands over its samples while they are synthesized. */
export async function streamCloudVoice(
  providerId: SpeechProviderId,
  text: string,
  stopSignal: AbortSignal,
  onChunk: (pcm16Data: Uint8Array) => void,
): Promise<void> {
  const response = await accountService.authorizedFetch('/voice/speech', {
    method: 'POST',
    headers: { 'content-type': 'application/json', accept: 'audio/pcm' },
    body: JSON.stringify({ text, provider: providerId, format: 'pcm' }),
    signal: timeoutSignal(streamTimeoutMs, stopSignal),
  });
  if (!response.ok || !response.body) {
    const { code, message } = await readCloudApiError(response);
    throw new Error(`${providerId} voice error (${response.status} ${code}): ${message}`);
  }

  await requireSound(response);
  const sampleRate = Number(response.headers.get('x-sample-rate'));
  if (sampleRate && sampleRate !== cloudSpeechSampleRate) {
    await response.body.cancel();
    throw new Error(`${providerId} voice sent ${sampleRate} Hz audio, expected ${cloudSpeechSampleRate} Hz`);
  }

  for await (const piece of response.body) {
    // A piece may be a view of a far larger buffer, all of which would be sent on to the audio page.
    if (piece.byteLength > 0) onChunk(new Uint8Array(piece));
  }
}

/** A proxy's own page comes with a good status too, and its text would be played as loud noise. */
export async function requireSound(response: Response): Promise<void> {
  const type = response.headers.get('content-type') ?? '';
  if (!/^text\/|json/i.test(type)) return;
  await response.body?.cancel();
  throw new Error(`The voice sent ${type} in place of sound`);
}
