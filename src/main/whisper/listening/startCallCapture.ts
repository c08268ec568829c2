/*
 * Asks the audio page to listen to a call and settles on whichever comes first: its start event,
 * its error event, a crash, the timeout or an abort. The bridge listeners are attached before the
 * request goes out, so that an immediate answer is not missed. Whatever the outcome, the timer and
 * those listeners are taken down before the caller goes on.
 */
import { secondMs } from '@common/durations';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { Timer } from '@main/shell/timing';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { installSystemAudioHandler } from '@main/voice/listening/systemAudioHandler';

const startTimeoutMs = 20 * secondMs;

/** Asks the audio page for both sides of a call, and waits for its word on whether it hears the far one. */
export async function startCallCapture(
  preferredMicrophoneLabel: string | null,
  signal: AbortSignal,
): Promise<{ isSystemAudioCaptured: boolean }> {
  installSystemAudioHandler();
  const { promise, resolve, reject } = Promise.withResolvers<{ isSystemAudioCaptured: boolean }>();
  // Once the promise has settled, further calls do nothing, so a crash just after the start event
  // cannot turn the success into a failure.
  const fail = (message: string) => reject(new Error(message));
  const hear = (event: AudioEvent) => {
    if (event.type === 'callListeningStarted') resolve(event);
    if (event.type === 'callListeningError') fail(event.message);
  };
  const timeout = new Timer();
  timeout.start(startTimeoutMs, () => fail('the audio engine did not answer'));
  signal.addEventListener('abort', () => reject(signal.reason), { once: true });
  audioWindowBridge.on('audioEvent', hear).on('crashed', fail);
  void audioWindowBridge.send({ type: 'startCallListening', preferredMicrophoneLabel });
  try {
    return await promise;
  } finally {
    timeout.stop();
    audioWindowBridge.off('audioEvent', hear).off('crashed', fail);
  }
}
