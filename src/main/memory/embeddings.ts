/*
 * Turns texts into vectors by asking the audio page and waiting for its event. Each request gets a
 * number and leaves its resolver in `pendingRequests`; the event handler finds it there by that
 * number, and a time-out gives null instead. The handler also records whether the model failed,
 * which decides if the next query waits.
 */
import { minuteMs } from '@common/durations';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { within } from '@main/shell/timing';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { type EmbedTexts, vectorFromBytes } from './vectors';

const warmUpTimeoutMs = 2 * minuteMs;

let isLocalEmbeddingEnabled = false;
let hasModelFailed = false;
let lastRequestId = 0;
const pendingRequests = new Map<number, (vectors: Float32Array[] | null) => void>();

/** Turning it on loads the model ahead of its first real use. */
export function setLocalEmbeddingEnabled(isEnabled: boolean): void {
  const wasEnabled = isLocalEmbeddingEnabled;
  isLocalEmbeddingEnabled = isEnabled;
  if (isEnabled && !wasEnabled) void warmUpEmbeddings();
}

/** Asks the on-device model in the audio page. */
export const embedTexts: EmbedTexts = async (texts, purpose, timeoutMs) => {
  // Nothing to embed is a success even while the model is off; null means that no vectors could be
  // had.
  if (texts.length === 0) return [];
  if (!isLocalEmbeddingEnabled) return null;
  const vectors = requestEmbeddings(texts, purpose, timeoutMs);
  // The request makes a model that failed load again, which is nothing for a question to wait on.
  return purpose === 'query' && hasModelFailed ? null : vectors;
};

const requestEmbeddings: EmbedTexts = async (texts, purpose, timeoutMs) => {
  const requestId = ++lastRequestId;
  // The listener is attached with the first pending request and removed with the last, so this
  // test has to come before the new entry is added.
  if (pendingRequests.size === 0) audioWindowBridge.on('audioEvent', handleAudioEvent);
  const answer = new Promise<Float32Array[] | null>((resolve) => pendingRequests.set(requestId, resolve));
  void audioWindowBridge.send({ type: 'embedTexts', requestId, texts, purpose });

  const vectors = await within(timeoutMs, answer, null);
  // Removed after a time-out too, which is how a late answer comes to find no entry.
  pendingRequests.delete(requestId);
  if (pendingRequests.size === 0) audioWindowBridge.off('audioEvent', handleAudioEvent);
  return vectors;
};

function handleAudioEvent(event: AudioEvent): void {
  if (event.type !== 'embeddingResult') return;
  const complete = pendingRequests.get(event.requestId);
  // A late answer stops here, before it can change `hasModelFailed`.
  if (!complete) return;
  hasModelFailed = !event.embeddings;
  if (event.error) console.warn('⚠️ Embedding failed:', event.error);
  complete(event.embeddings?.map(vectorFromBytes) ?? null);
}

async function warmUpEmbeddings(): Promise<void> {
  const startedAt = Date.now();
  const vectors = await requestEmbeddings(['warm up'], 'query', warmUpTimeoutMs);
  if (vectors) console.log(`🧠 Memory embeddings warm in ${Date.now() - startedAt}ms`);
}
