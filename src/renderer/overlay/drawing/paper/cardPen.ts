/*
 * Finds the point where the pen is at a given moment, so that something can follow the drawing. It
 * picks the reveal that is under way and began last, turns that item's geometry into a route of
 * points, and goes along it by the share of time elapsed. It keeps no state: the same layout,
 * reveals and time give the same point.
 */
import { type Point, pointAlongPath, translate } from '@common/geometry/point';
import { type Rect, rectCenter } from '@common/geometry/rect';
import type { Reveal, Reveals } from '../timeline';
import { loopBounds } from './layout/annotations';
import type { PaperLayout } from './layout/layOutPaper';
import type { CardItem, PaperGeometry } from './layout/paperGeometry';
import { handLoopPoints } from './style/outlines';
import { lineStart, type WrittenBlock } from './text/handLines';

export const titleWriteMs = 700;
/**
 * How far the pen's route runs above the baseline, in units, for the title and for other lines.
 */
const nibRise = { title: 12, line: 6 };

/** Where the card is being drawn on, in card units: along the title, or on the item that was begun last. */
export function penOnCard(
  layout: PaperLayout,
  items: readonly CardItem[],
  cardStartMs: number,
  reveals: Reveals,
  nowMs: number,
): (Point & { atMs: number }) | null {
  const progressOf = ({ startMs, durationMs }: Reveal) => (nowMs - startMs) / durationMs;
  // The end is exclusive, so a reveal is over at exactly its full duration. One with no duration
  // is never under way.
  const isUnderWay = (reveal: Reveal) => progressOf(reveal) >= 0 && progressOf(reveal) < 1;

  const titleReveal = { startMs: cardStartMs, durationMs: titleWriteMs };
  let latest: { reveal: Reveal; geometry?: PaperGeometry } | null = isUnderWay(titleReveal)
    ? { reveal: titleReveal }
    : null;
  for (const { id } of items) {
    const [reveal, geometry] = [reveals.get(id), layout.geometry.get(id)];
    // On equal starts the later item wins, and an item that starts with the title takes the pen
    // from it.
    if (reveal && geometry && isUnderWay(reveal) && reveal.startMs >= (latest?.reveal.startMs ?? -Infinity)) {
      latest = { reveal, geometry };
    }
  }
  if (!latest) return null;

  const { reveal, geometry } = latest;
  const { x, y, scale } = layout.content;
  // Item geometry is in content units and needs the fit applied. The title is drawn outside the
  // fitted group, so its route is already in card units.
  const route = geometry
    ? penPathFor(geometry).map((point) => ({ x: x + point.x * scale, y: y + point.y * scale }))
    : baselines(layout.title, nibRise.title);
  return { ...pointAlongPath(route, progressOf(reveal)), atMs: reveal.startMs };
}

function penPathFor(geometry: PaperGeometry): Point[] {
  switch (geometry.kind) {
    case 'arrow':
      return geometry.samples;
    case 'node': {
      const outline = geometry.shapeBox ?? geometry.iconBox;
      return [...(outline ? loopAround(outline) : []), ...baselines(geometry.label)];
    }
    case 'text':
    case 'list':
      return baselines(geometry.text);
    case 'shape': {
      const { box, points, label } = geometry;
      if (points.length > 0) return points;
      // A shape without points is followed around its box, then along the leader to its label.
      return [...loopAround(box), ...(label ? [...label.leader, ...baselines(label)] : [])];
    }
    case 'divider':
      return [geometry.from, geometry.to];
    case 'mark':
      return loopAround(loopBounds(geometry.box));
  }
}

function loopAround(box: Rect): Point[] {
  return handLoopPoints(rectCenter(box), box.width / 2, box.height / 2, 0);
}

/**
 * Each line adds its start and end, so between lines the route runs back from one end to the next
 * start.
 */
function baselines(block: WrittenBlock, rise = nibRise.line): Point[] {
  return block.lines.flatMap((line, index) => {
    const start = translate(lineStart(block, index), 0, -rise);
    return [start, translate(start, line.width, 0)];
  });
}
