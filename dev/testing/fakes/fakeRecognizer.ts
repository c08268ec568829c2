/*
 * Opens voice sessions that store their audio chunks and callbacks, and keeps each session so that
 * a test can reach it later.
 */
import type { TranscriptionCallbacks, TranscriptionProvider } from '@main/voice/recognition/transcriptionProvider';
import { vi } from 'vitest';

function fakeSession(callbacks: TranscriptionCallbacks) {
  const chunks: Uint8Array[] = [];
  return {
    callbacks,
    chunks,
    finalTranscriptFallbackDelaySeconds: 2.4,
    // `void` drops the new length that `push` returns. The chunk is kept by reference, not copied.
    appendPCM16Audio: (chunk: Uint8Array) => void chunks.push(chunk),
    requestFinalTranscript: vi.fn(),
    cancel: vi.fn(),
  };
}

/** A provider whose sessions only keep what they are given; the test answers through their callbacks. */
export function fakeRecognizer() {
  const sessions: ReturnType<typeof fakeSession>[] = [];
  const provider: TranscriptionProvider = {
    displayName: 'Fake',
    isConfigured: true,
    async startStreamingSession(callbacks) {
      const session = fakeSession(callbacks);
      sessions.push(session);
      return session;
    },
  };
  // Sessions count from 0 in the order they were opened; asking for an unopened one throws.
  const session = (index = 0) => sessions[index] ?? fail(`Session ${index} was never opened`);
  return { ...provider, sessions, session };
}

/**
 * A function, because `throw` cannot stand after `??`.
 */
function fail(message: string): never {
  throw new Error(message);
}
