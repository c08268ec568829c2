import { clamp } from '@common/numbers';
import { onEveryFrame } from '@renderer/shared/dom/animationFrames';
import { useEffect, useMemo, useReducer } from 'react';
import { flushSync } from 'react-dom';
import { glideEndMs, placeItems } from './cardEffects';
import { layOutPaper, type PaperLayout } from './layout/layOutPaper';
import type { PaperCardProps } from './paperCardProps';
import { useHandFont } from './text/useHandFont';

/** In display points: kept clear for the captions. */
const bottomRoom = 120;
const leastGrowth = 8;
const maximumGrowthShare = 0.6;

/** Null until the hand font is ready. Made again in every frame while an item glides, so that its arrows follow. */
export function usePaperLayout({ paper, items, effects, reveals }: PaperCardProps): PaperLayout | null {
  const measure = useHandFont();
  const glideTimeMs = useClockUntil(glideEndMs(effects, reveals));
  const maximumHeight = tallestOf(paper);

  return useMemo(
    () =>
      measure &&
      layOutPaper({ ...paper, items: placeItems(items, effects, reveals, glideTimeMs), maximumHeight, measure }),
    [paper, items, effects, reveals, glideTimeMs, maximumHeight, measure],
  );
}

/** In card units. */
function tallestOf({ rect, size: [width, height] }: PaperCardProps['paper']): number {
  const roomBelow = window.innerHeight - bottomRoom - rect.y - rect.height;
  const growth = clamp(roomBelow, 0, maximumGrowthShare * rect.height);
  return growth > leastGrowth ? height + (growth * width) / rect.width : height;
}

/** The time now, with a render in every frame; from `endMs` on the clock stands still just past it. */
function useClockUntil(endMs: number): number {
  const [, renderAgain] = useReducer((count: number) => count + 1, 0);
  const nowMs = performance.now();
  const isRunning = nowMs <= endMs;
  // Rendered within the frame that asks, or the glide would lag a frame and stutter.
  useEffect(() => (isRunning ? onEveryFrame(() => flushSync(renderAgain)) : undefined), [isRunning]);
  return Math.min(nowMs, endMs + 1);
}
