import type { PaperItem } from '@common/drawing/paperItem';
import { memo, useMemo, useState } from 'react';
import { fadeTransition, type Reveal } from '../timeline';
import { type PaperGeometry, shiftGeometry } from './layout/paperGeometry';
import { haveSameLook } from './layout/sameLook';
import { hashSeed } from './style/hashSeed';
import { ItemView } from './views/ItemView';

/** All that shapes an item's drawing, wherever it stands. */
interface Sketch {
  item: PaperItem;
  geometry: PaperGeometry;
  color: string | undefined;
  seedText: string;
  reveal: Reveal;
  isReducedMotion: boolean;
}

interface DrawnItemProps extends Sketch {
  /** Set once the item is crossed out. */
  dimStartMs: number | undefined;
  isFading: boolean;
}

const dimMs = 320;
const fadingStyle = { opacity: 0, transition: fadeTransition };

// A card is laid out anew in every frame of a glide, and sketching is costly. So an item that stands still is not
// rendered again, and one that only moves is sketched once, at the origin, and carried by its group.

export const DrawnItem = memo(
  ({ dimStartMs, isFading, ...sketch }: DrawnItemProps) => {
    const dimStyle = useMemo(
      () =>
        dimStartMs === undefined
          ? undefined
          : { animation: `wb-dim ${dimMs}ms ease-out ${Math.round(dimStartMs - performance.now())}ms forwards` },
      [dimStartMs],
    );
    const { x, y } = sketch.geometry.box;
    return (
      <g
        data-paper-item={sketch.item.kind}
        transform={`translate(${x.toFixed(2)} ${y.toFixed(2)})`}
        style={isFading ? fadingStyle : undefined}
      >
        <g style={dimStyle}>
          <SketchAtOrigin {...sketch} />
        </g>
      </g>
    );
  },
  (before, after) =>
    before.geometry.box.x === after.geometry.box.x &&
    before.geometry.box.y === after.geometry.box.y &&
    before.dimStartMs === after.dimStartMs &&
    before.isFading === after.isFading &&
    isSameSketch(before, after),
);

const SketchAtOrigin = memo(({ item, geometry, color, seedText, reveal, isReducedMotion }: Sketch) => {
  // Animations count their delay from when they were first set, so no later render restarts or shifts them.
  const [shownAtMs] = useState(() => performance.now());
  return (
    <ItemView
      item={item}
      geometry={shiftGeometry(geometry, -geometry.box.x, -geometry.box.y)}
      color={color}
      seed={hashSeed(seedText)}
      timing={{ delayMs: reveal.startMs - shownAtMs, durationMs: reveal.durationMs, isReducedMotion }}
    />
  );
}, isSameSketch);

function isSameSketch(before: Sketch, after: Sketch): boolean {
  return (
    before.item === after.item &&
    before.color === after.color &&
    before.reveal === after.reveal &&
    before.isReducedMotion === after.isReducedMotion &&
    haveSameLook(before.geometry, after.geometry)
  );
}
