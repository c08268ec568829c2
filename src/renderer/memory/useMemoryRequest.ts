import { useCompanionState } from '@renderer/shared/companionStore';
import { useEffect, useState } from 'react';

/**
 * The answer to `request`, asked again whenever memory changes; `null` until the first one. A failure gives
 * `fallback`, or without one leaves the last answer standing. Both must keep their identity between renders.
 */
export function useMemoryRequest<Answer>(
  request: (signal: AbortSignal) => Promise<Answer>,
  fallback?: Answer,
): Answer | null {
  const memoryRevision = useCompanionState((state) => state.memoryRevision);
  const [answer, setAnswer] = useState<Answer | null>(null);

  useEffect(() => {
    if (memoryRevision === undefined) return;
    const outdated = new AbortController();
    void request(outdated.signal)
      .catch(() => fallback)
      .then((received) => {
        if (received !== undefined && !outdated.signal.aborted) setAnswer(received);
      });
    return () => outdated.abort();
  }, [request, fallback, memoryRevision]);

  return answer;
}
