/*
 * Loads the detail of one session over the preload bridge and hands it to the component as a load
 * state, with missing and failed loads as states of their own.
 */
import type { WhisperSession, WhisperSessionDetail } from '@common/whisper/whisperSession';
import { whileWanted } from '@renderer/shared/whileWanted';
import { useEffect, useState } from 'react';

/**
 * The detail exists just in the 'ready' state, so callers have to check the state before they can
 * read it.
 */
export type SessionLoad = { state: 'loading' | 'missing' | 'error' } | { state: 'ready'; detail: WhisperSessionDetail };

/** Fetches again when the write-up has finished. The last answer stays until the next has come. */
export function useWhisperSession(sessionId: string, status: WhisperSession['status']): SessionLoad {
  // 'loading' is set here and nowhere later. A new sessionId in the same mount would keep the
  // previous session's answer until the next one comes, so callers should key the component by id.
  const [load, setLoad] = useState<SessionLoad>({ state: 'loading' });

  // The return value of whileWanted serves as the effect's cleanup. The status isn't used in the
  // fetch; it is a dependency so that its change starts a new one.
  useEffect(() => whileWanted(loadSession(sessionId), setLoad), [sessionId, status]);

  return load;
}

/**
 * Both outcomes become a state: a falsy detail is 'missing' and a rejection is 'error', so the
 * promise handed on does not reject for a failed load.
 */
function loadSession(sessionId: string): Promise<SessionLoad> {
  return pavu.getWhisperSession(sessionId).then(
    (detail) => (detail ? { state: 'ready', detail } : { state: 'missing' }),
    () => ({ state: 'error' }),
  );
}
