import type { DisplayPoint } from '@common/geometry/spaces';

// All times are in milliseconds on the page's monotonic clock.

/** When an item starts to be drawn, and how long that takes. */
export interface Reveal {
  startMs: number;
  durationMs: number;
}

export type Reveals = ReadonlyMap<string, Reveal>;

/** Where a card or a stage is drawing now. The orb follows the one with the latest `atMs`. */
export interface PenPoint extends DisplayPoint {
  atMs: number;
}

export const fadeOutMs = 380;
