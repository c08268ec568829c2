import type { DisplayPoint } from '@common/geometry/spaces';

// All times are in milliseconds on the page's monotonic clock.

/** When an item starts to be drawn, and how long that takes. */
export interface Reveal {
  startMs: number;
  durationMs: number;
}

export type Reveals = ReadonlyMap<string, Reveal>;

/** When each item that is on its way out began to fade. */
export type FadeTimes = ReadonlyMap<string, number>;

/** Where a card or a stage is drawing now. The orb follows the one with the latest `atMs`. */
export interface PenPoint extends DisplayPoint {
  atMs: number;
}

export const fadeOutMs = 380;
export const fadeTransition = `opacity ${fadeOutMs}ms ease-out`;
