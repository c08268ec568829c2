import type { Unsubscribe } from '@bridge/pageSide';
import { useEffect, useEffectEvent } from 'react';

/**
 * Listens to one kind of push while the component is shown: `useSubscription(pavu.onOverlayEvent, handle)`.
 * The listener may be a new function on every render; the subscription stays, so no push is missed.
 */
export function useSubscription<Value>(
  subscribe: (listener: (value: Value) => void) => Unsubscribe,
  listener: (value: Value) => void,
): void {
  const onValue = useEffectEvent(listener);
  useEffect(() => subscribe((value) => onValue(value)), [subscribe]);
}
