/*
 * Answers the model commands by running the transcriber, the Kokoro voice or the embedding model
 * and sending the outcome as an event. Where a command has a `requestId`, success and failure both
 * carry it, because answers may arrive in a different order from the requests.
 */
import { errorMessage } from '@common/errors';
import type { Handlers } from '@common/handlers';
import type { ModelCommand, SendAudioEvent } from '@common/voice/audioProtocol';
import { encodeWav } from '@common/voice/wav';
import { synthesizeWithKokoro } from './kokoroVoice';
import { loadLocalTranscriber, transcribe } from './localTranscriber';
import { embedTexts } from './textEmbeddings';

export function modelHandlers(send: SendAudioEvent): Handlers<ModelCommand> {
  return {
    // The one command here that sends no event. A failed load is only logged, and a later
    // transcription tries the load again.
    preloadTranscriber: ({ modelId }) =>
      loadLocalTranscriber(modelId).catch((error) =>
        console.warn('⚠️ On-device speech recognition did not load:', errorMessage(error)),
      ),
    transcribe: ({ requestId, modelId, pcm16Data }) =>
      transcribe(modelId, pcm16Data).then(
        (text) => send({ type: 'transcriptionResult', requestId, text }),
        (error) => send({ type: 'transcriptionError', requestId, message: errorMessage(error) }),
      ),
    preloadVoice: ({ voiceId }) =>
      synthesizeWithKokoro('hi.', voiceId).then(
        () => send({ type: 'voiceReady', voiceId }),
        (error) => send({ type: 'voiceError', message: errorMessage(error) }),
      ),
    renderKokoroClip: ({ requestId, text, voiceId }) =>
      synthesizeWithKokoro(text, voiceId).then(
        ({ samples, sampleRate }) =>
          send({ type: 'kokoroClipRendered', requestId, wavData: encodeWav(samples, sampleRate) }),
        (error) => send({ type: 'kokoroClipRendered', requestId, wavData: null, error: errorMessage(error) }),
      ),
    embedTexts: ({ requestId, texts, purpose }) =>
      embedTexts(texts, purpose).then(
        (embeddings) => send({ type: 'embeddingResult', requestId, embeddings }),
        (error) => send({ type: 'embeddingResult', requestId, embeddings: null, error: errorMessage(error) }),
      ),
  };
}
