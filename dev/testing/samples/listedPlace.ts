import type { Place } from '@common/places/place';

/** A place as the list names it: just touched, and with nothing in it but what is given. */
export function listedPlace(name: string, fields: Partial<Place> = {}): Place {
  const now = new Date().toISOString();
  return {
    id: `pl_${name}`,
    name,
    createdAt: now,
    lastTouchedAt: now,
    isDark: false,
    isWorking: false,
    isWaitingOnYou: false,
    brightness: 1,
    weight: 0,
    warmth: 0,
    soonestDueAt: null,
    state: null,
    stateAt: null,
    next: null,
    nextDueAt: null,
    things: [],
    openLoops: [],
    ...fields,
  };
}
