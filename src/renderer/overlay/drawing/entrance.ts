import { type CSSProperties, useState } from 'react';

/** Fixed at the first render, so that no later one restarts the entrance. Negative when the start has passed. */
export function useEntranceDelay(startMs: number): number {
  return useState(() => Math.round(startMs - performance.now()))[0];
}

export function entranceStyle(delayMs: number, isReducedMotion: boolean): CSSProperties {
  const motion = isReducedMotion ? 'wb-fade 240ms ease-out' : 'wb-pop 320ms cubic-bezier(0.3, 0.7, 0.4, 1.2)';
  return { animation: `${motion} ${delayMs}ms both` };
}
