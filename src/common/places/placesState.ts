import type { PlaceList } from './place';

export interface PlacesState {
  isAvailable: boolean;
  /** The last list read, kept when a later refresh fails. */
  list: PlaceList | null;
  error: string | null;
  /** Grows with every successful refresh, and is never reset. */
  revision: number;
}

export const emptyPlacesState: PlacesState = { isAvailable: false, list: null, error: null, revision: 0 };
