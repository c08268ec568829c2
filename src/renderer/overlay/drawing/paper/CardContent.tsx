import type { PaperItem } from '@common/drawing/paperItem';
import { useMemo, useState } from 'react';
import { fadeOutMs, type Reveal } from '../timeline';
import { recolorsAt } from './cardEffects';
import { inDrawingOrder } from './drawingOrder';
import type { PaperLayout } from './layout/layOutPaper';
import { type PaperGeometry, shiftGeometry } from './layout/paperGeometry';
import type { PaperCardProps } from './paperCardProps';
import { hashSeed } from './style/hashSeed';
import { ItemView } from './views/ItemView';
import { animation } from './views/viewTiming';

const fitTransition = 'transform 450ms cubic-bezier(0.22, 1, 0.36, 1)';
const dimming = { fromShare: 0.6, durationMs: 320 };
const fadingStyle = { opacity: 0, transition: `opacity ${fadeOutMs}ms ease-out` };

/** The items that have been revealed, fitted into the card. */
export function CardContent(props: PaperCardProps & { layout: PaperLayout }) {
  const { paper, items, effects, reveals, fadingSince, isReducedMotion, layout } = props;
  const ordered = useMemo(() => inDrawingOrder(items), [items]);
  const recolors = recolorsAt(effects, reveals, performance.now());
  const dimStarts = new Map<string, number>();
  for (const { id, item } of items) {
    const reveal = item.kind === 'crossOut' && reveals.get(id);
    if (reveal) dimStarts.set(item.target, reveal.startMs + dimming.fromShare * reveal.durationMs);
  }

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
            seed={hashSeed(`${paper.id}-${id}`)}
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

interface DrawnItemProps {
  item: PaperItem;
  geometry: PaperGeometry;
  color: string | undefined;
  seed: number;
  reveal: Reveal;
  /** Set once the item is crossed out. */
  dimStartMs: number | undefined;
  isFading: boolean;
  isReducedMotion: boolean;
}

function DrawnItem({ geometry, reveal, dimStartMs, isFading, isReducedMotion, ...view }: DrawnItemProps) {
  // Animations count their delay from when they were first set, so no later render restarts or shifts them.
  const [shownAtMs] = useState(() => performance.now());
  const dimStyle = useMemo(
    () =>
      dimStartMs === undefined
        ? undefined
        : animation('wb-dim', dimming.durationMs, 'ease-out', dimStartMs - performance.now()),
    [dimStartMs],
  );
  const timing = { delayMs: reveal.startMs - shownAtMs, durationMs: reveal.durationMs, isReducedMotion };

  // The view draws at the origin and the group carries it, so an item that only glides is not sketched again.
  const { x, y } = geometry.box;
  return (
    <g
      data-paper-item={view.item.kind}
      transform={`translate(${x.toFixed(2)} ${y.toFixed(2)})`}
      style={isFading ? fadingStyle : undefined}
    >
      <g style={dimStyle}>
        <ItemView {...view} geometry={shiftGeometry(geometry, -x, -y)} timing={timing} />
      </g>
    </g>
  );
}
