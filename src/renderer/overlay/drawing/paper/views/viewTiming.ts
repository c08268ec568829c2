import type { CSSProperties } from 'react';

/** A view declares all its animations up front from this, and does nothing from frame to frame. */
export interface ViewTiming {
  /** From the view's first render; negative when its reveal began before that. */
  delayMs: number;
  durationMs: number;
  /** Everything then fades in instead of being drawn. */
  isReducedMotion: boolean;
}

export interface ViewProps<Geometry> {
  geometry: Geometry;
  color: string | undefined;
  seed: number;
  timing: ViewTiming;
}

export const reducedFadeMs = 260;
const drawEasing = 'cubic-bezier(0.45, 0.05, 0.3, 1)';

/** The stretch of a view's time between two shares of it. */
export function phase(timing: ViewTiming, from: number, to = 1): ViewTiming {
  return { ...timing, delayMs: timing.delayMs + from * timing.durationMs, durationMs: (to - from) * timing.durationMs };
}

/** Over, it leaves nothing behind: thousands of spent clips and dashes would slow every later paint of the card. */
export function animation(name: string, durationMs: number, easing: string, delayMs: number): CSSProperties {
  return { animation: `${name} ${Math.round(durationMs)}ms ${easing} ${Math.round(delayMs)}ms backwards` };
}

export function fadeIn(durationMs: number, delayMs: number): CSSProperties {
  return animation('wb-fade', durationMs, 'ease-out', delayMs);
}

/** The attributes of a path that draws itself along its length; its passes run side by side. */
export function selfDrawing(durationMs: number, delayMs: number, passCount = 1) {
  return {
    pathLength: passCount,
    style: animation('wb-draw', durationMs, drawEasing, delayMs),
  };
}
