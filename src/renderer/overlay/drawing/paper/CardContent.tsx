/*
 * Draws the revealed items of a card inside one group that scales and shifts them to fit. Each
 * render sorts the items, works out which colours and dimming apply, and hands every item with
 * both a reveal and a geometry to its own memoised component.
 */
import { useMemo } from 'react';

import { recolorsAt } from './cardEffects';
import { DrawnItem } from './DrawnItem';
import { inDrawingOrder } from './drawingOrder';
import type { PaperLayout } from './layout/layOutPaper';
import type { PaperCardProps } from './paperCardProps';

const fitTransition = 'transform 450ms cubic-bezier(0.22, 1, 0.36, 1)';
/** How far a cross-out has got when its target begins to dim. */
const dimFromShare = 0.6;

/** The items that have been revealed, fitted into the card. */
export function CardContent(props: PaperCardProps & { layout: PaperLayout }) {
  const { paper, items, effects, reveals, fadingSince, isReducedMotion, layout } = props;
  const ordered = useMemo(() => inDrawingOrder(items), [items]);
  // The clock is read during render, so a recolour shows from the first render after its start.
  const recolors = recolorsAt(effects, reveals, performance.now());
  const dimStarts = new Map<string, number>();
  for (const { id, item } of items) {
    const reveal = item.kind === 'crossOut' && reveals.get(id);
    // A cross-out that starts at 1000 and lasts 500 dims its target from 1300. One not yet
    // revealed sets nothing.
    if (reveal) dimStarts.set(item.target, reveal.startMs + dimFromShare * reveal.durationMs);
  }

  // When the fit changes, the group eases to it, or jumps under reduced motion.
  const { x, y, scale } = layout.content;
  const transform = `translate(${x.toFixed(2)}px, ${y.toFixed(2)}px) scale(${scale.toFixed(4)})`;
  return (
    <g style={{ transform, transition: isReducedMotion ? undefined : fitTransition }}>
      {ordered.map(({ id, item }) => {
        const [reveal, geometry] = [reveals.get(id), layout.geometry.get(id)];
        if (!reveal || !geometry) return null;
        return (
          <DrawnItem
            key={id}
            item={item}
            geometry={geometry}
            color={recolors.get(id) ?? ('color' in item ? item.color : undefined)}
            seedText={`${paper.id}-${id}`}
            reveal={reveal}
            dimStartMs={dimStarts.get(id)}
            isFading={fadingSince.has(id)}
            isReducedMotion={isReducedMotion}
          />
        );
      })}
    </g>
  );
}
