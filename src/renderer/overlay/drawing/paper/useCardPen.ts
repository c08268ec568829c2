/*
 * Publishes where a card's pen is while its title and items are being written. Each frame asks
 * penOnCard for the position in card units, converts it to the card's place on the display and
 * stores it in the shared table, until the last reveal has ended.
 */
import { onEveryFrame } from '@renderer/shared/dom/animationFrames';
import { useEffect, useEffectEvent } from 'react';
import type { PenPoint } from '../timeline';
import { penOnCard, titleWriteMs } from './cardPen';
import type { PaperLayout } from './layout/layOutPaper';
import type { PaperCardProps } from './paperCardProps';

/** Keeps the card's entry of the pen table up to date for as long as something is being drawn. */
export function useCardPen(props: PaperCardProps, layout: PaperLayout | null): void {
  const { paper, reveal, items, reveals, offset, isReducedMotion, penRef } = props;
  // Items without a reveal do not count, and the title's own writing time is the least.
  const penUntilMs = items.reduce((latest, { id }) => {
    const itemReveal = reveals.get(id);
    return itemReveal ? Math.max(latest, itemReveal.startMs + itemReveal.durationMs) : latest;
  }, reveal.startMs + titleWriteMs);

  // As an effect event it reads the latest offset and layout, so a drag does not restart the frame
  // loop.
  const penAt = useEffectEvent((nowMs: number): PenPoint | null => {
    const pen = layout && penOnCard(layout, items, reveal.startMs, reveals, nowMs);
    const { rect, size } = paper;
    // A card 400 units wide in a rect 600 wide gives 1.5, used for both axes.
    const scale = rect.width / size[0];
    return pen && { x: rect.x + offset.x + pen.x * scale, y: rect.y + offset.y + pen.y * scale, atMs: pen.atMs };
  });

  useEffect(() => {
    if (isReducedMotion || performance.now() > penUntilMs) return;
    const pens = penRef.current;
    const key = `paper:${paper.id}`;
    const stop = onEveryFrame(() => {
      const nowMs = performance.now();
      const pen = penAt(nowMs);
      if (pen) pens.set(key, pen);
      else pens.delete(key);
      // Tested after the table is updated, so the first frame past the end still settles the
      // entry.
      if (nowMs > penUntilMs) stop();
    });
    return () => {
      stop();
      pens.delete(key);
    };
  }, [isReducedMotion, penUntilMs, paper.id, penRef]);
}
