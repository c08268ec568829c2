import type { WhisperSession, WhisperSessionDetail } from '@common/whisper/whisperSession';
import { useEffect, useState } from 'react';

export type SessionLoad = { state: 'loading' | 'missing' | 'error' } | { state: 'ready'; detail: WhisperSessionDetail };

/** Fetches again when the write-up has finished. The last answer stays until the next has come. */
export function useWhisperSession(sessionId: string, status: WhisperSession['status']): SessionLoad {
  const [load, setLoad] = useState<SessionLoad>({ state: 'loading' });

  useEffect(() => {
    let isWanted = true;
    void pavu
      .getWhisperSession(sessionId)
      .then(
        (detail): SessionLoad => (detail ? { state: 'ready', detail } : { state: 'missing' }),
        (): SessionLoad => ({ state: 'error' }),
      )
      .then((loaded) => isWanted && setLoad(loaded));
    return () => {
      isWanted = false;
    };
  }, [sessionId, status]);

  return load;
}
