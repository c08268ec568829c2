import type { PaperItem } from '@common/drawing/paperItem';
import { type Point, translate } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import type { WrittenBlock } from '../text/handLines';
import type { ArrowCurve } from './arrows/arrowCurve';

export interface CardItem {
  id: string;
  item: PaperItem;
  /** The same for all that one turn drew. */
  group: string;
}

export interface ShapeLabel extends WrittenBlock {
  /** From the shape to the words; empty for a label inside the shape. */
  leader: Point[];
}

/** Where an item is drawn, in card units. `box` is the room that it takes. */
export type PaperGeometry = { box: Rect } & (
  | { kind: 'node'; shapeBox: Rect | null; iconBox: Rect | null; label: WrittenBlock }
  | { kind: 'text'; text: WrittenBlock }
  // A marker for each line: empty where the line carries on an entry.
  | { kind: 'list'; text: WrittenBlock; markers: string[] }
  | { kind: 'shape'; center: Point; points: Point[]; label: ShapeLabel | null }
  | { kind: 'arrow'; curve: ArrowCurve; samples: Point[]; tokenPoints: Point[]; label: WrittenBlock | null }
  | { kind: 'mark' }
  | { kind: 'divider'; from: Point; to: Point }
);

export type GeometryOf<Kind extends PaperGeometry['kind']> = Extract<PaperGeometry, { kind: Kind }>;

/** An item's geometry with its label in one of the spots that it could take. */
export interface LabelChoice<Kind extends 'arrow' | 'shape'> {
  geometry: GeometryOf<Kind>;
  /** The room that the label wants clear. */
  labelBox: Rect;
}

/** An item with a place of its own, while the layout is still moving it about. */
export interface Placement extends CardItem {
  geometry: PaperGeometry;
}

const largestSolidRadius = 90;

export function hasWords({ item }: CardItem): boolean {
  return item.kind === 'node' || item.kind === 'text' || item.kind === 'math' || item.kind === 'list';
}

/** Large and soft shapes are ground, which other things may stand on or cross. */
export function isSolidObstacle(entry: CardItem): boolean {
  const { item } = entry;
  if (item.kind !== 'shape') return hasWords(entry);
  return !item.points && item.rx <= largestSolidRadius && item.shape !== 'glow';
}

export function shiftGeometry(geometry: PaperGeometry, dx: number, dy: number): PaperGeometry {
  const shift = <Shape extends Point>(shape: Shape) => translate(shape, dx, dy);
  const shiftBlock = (block: WrittenBlock): WrittenBlock => ({
    ...block,
    anchorX: block.anchorX + dx,
    firstBaseline: block.firstBaseline + dy,
    box: shift(block.box),
  });
  const box = shift(geometry.box);

  switch (geometry.kind) {
    case 'node': {
      const { shapeBox, iconBox, label } = geometry;
      return {
        kind: 'node',
        box,
        shapeBox: shapeBox && box,
        iconBox: iconBox && shift(iconBox),
        label: shiftBlock(label),
      };
    }
    case 'text':
    case 'list':
      return { ...geometry, box, text: shiftBlock(geometry.text) };
    case 'shape': {
      const label = geometry.label && { ...shiftBlock(geometry.label), leader: geometry.label.leader.map(shift) };
      return { kind: 'shape', box, center: shift(geometry.center), points: geometry.points.map(shift), label };
    }
    case 'arrow':
      return {
        kind: 'arrow',
        box,
        curve: { start: shift(geometry.curve.start), end: shift(geometry.curve.end), bend: geometry.curve.bend },
        samples: geometry.samples.map(shift),
        tokenPoints: geometry.tokenPoints.map(shift),
        label: geometry.label && shiftBlock(geometry.label),
      };
    case 'mark':
      return { kind: 'mark', box };
    case 'divider':
      return { kind: 'divider', box, from: shift(geometry.from), to: shift(geometry.to) };
  }
}
