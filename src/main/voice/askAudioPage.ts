/*
 * Makes a request to the audio page awaitable, though its answer comes back as an event among
 * others. The first matching event, a crash or an abort settles the promise, whichever comes
 * first.
 */
import type { AudioCommand, AudioEvent } from '@common/voice/audioProtocol';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';

type Request = Extract<AudioCommand, { requestId: number }>;
type Answer = Extract<AudioEvent, { requestId: number }>;

/** Sends a request and waits for its answer, an event of one of `answerTypes`. Fails if the page crashes first. */
export async function askAudioPage<Type extends Answer['type']>(
  request: Request,
  answerTypes: readonly Type[],
  signal: AbortSignal,
): Promise<Extract<Answer, { type: Type }>> {
  signal.throwIfAborted();
  const { promise, resolve, reject } = Promise.withResolvers<Extract<Answer, { type: Type }>>();
  const isOfAnswerType = (event: AudioEvent): event is Extract<Answer, { type: Type }> =>
    answerTypes.some((type) => type === event.type);
  const onEvent = (event: AudioEvent) => {
    // Both checks are needed, as the listener hears the answers to other requests too.
    if (isOfAnswerType(event) && event.requestId === request.requestId) resolve(event);
  };
  const onCrash = (message: string) => reject(new Error(message));
  const onAbort = () => reject(signal.reason);

  // Listening starts before the request goes out, so that a prompt answer is not missed.
  audioWindowBridge.on('audioEvent', onEvent).on('crashed', onCrash);
  signal.addEventListener('abort', onAbort);
  void audioWindowBridge.send(request);
  try {
    return await promise;
  } finally {
    audioWindowBridge.off('audioEvent', onEvent).off('crashed', onCrash);
    signal.removeEventListener('abort', onAbort);
  }
}
