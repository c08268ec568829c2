import type { Point } from '@common/geometry/point';
import type { LabelAnchor, StageBounds } from '../frameInfo';

type Side = 'left' | 'right';

/** The room that labels have, in the stage's own points. */
export interface LabelRoom {
  width: number;
  height: number;
  /** The x that no label may pass on either side; a free stage's labels may reach beyond the stage. */
  limits: Record<Side, number>;
  /** An estimate: no label is measured. */
  widthOf(label: string): number;
}

export interface PlacedLabel extends Point {
  partId: string;
  /** The side of the model that the label is on; `center` for words that stand in their part's place. */
  side: Side | 'center';
  leader?: { from: Point; to: Point };
}

export const labelGap = 26;
const labelSpacing = 30;
const edgeMargin = 8;
const endMargin = 14;
const leaderGap = 4;
const centerLineWidth = 4;
const sideChangeDistance = 36;
const sides = ['left', 'right'] as const;
const opposite = { left: 'right', right: 'left' } as const;

/**
 * Sets the labels in a column on either side of the model, none over another and none beyond the room.
 * `before` is the last frame's result.
 */
export function layOutLabels(
  anchors: readonly LabelAnchor[],
  bounds: StageBounds,
  room: LabelRoom,
  before: readonly PlacedLabel[] = [],
): PlacedLabel[] {
  const capacity = Math.max(1, Math.floor((room.height - 2 * endMargin) / labelSpacing) + 1);
  const pointing = anchors.filter((anchor) => !anchor.isText);
  // The copies of a part share its label, which is written once. Where room runs out, the newest labels get it.
  const isFirstOfItsName = (anchor: LabelAnchor) => pointing.find(({ label }) => label === anchor.label) === anchor;
  const columns = chooseSides(pointing.filter(isFirstOfItsName).slice(-2 * capacity), bounds, room, capacity, before);
  const words = anchors.filter((anchor) => anchor.isText);
  return [
    ...sides.flatMap((side) => {
      const column = columns[side].map((anchor) => atNearestNamesake(anchor, side, pointing));
      return layOutColumn(column, side, bounds, room);
    }),
    ...words.map(({ partId, x, y }): PlacedLabel => ({ partId, side: 'center', x, y })),
  ];
}

function atNearestNamesake(anchor: LabelAnchor, side: Side, all: LabelAnchor[]): LabelAnchor {
  const namesakes = all.filter(({ label }) => label === anchor.label).sort((first, second) => first.x - second.x);
  return { ...(namesakes.at(side === 'left' ? 0 : -1) ?? anchor), partId: anchor.partId };
}

function chooseSides(
  anchors: LabelAnchor[],
  bounds: StageBounds,
  room: LabelRoom,
  capacity: number,
  before: readonly PlacedLabel[],
) {
  const centerX = (bounds.left + bounds.right) / 2;
  const needed = labelGap + Math.max(0, ...anchors.map(({ label }) => room.widthOf(label)));
  const fits = { left: bounds.left - needed > room.limits.left, right: bounds.right + needed < room.limits.right };
  const columns: Record<Side, LabelAnchor[]> = { left: [], right: [] };

  for (const anchor of anchors) {
    const leaning = leaningOf(anchor.x - centerX, before.find(({ partId }) => partId === anchor.partId)?.side);
    const emptier: Side = columns.left.length < columns.right.length ? 'left' : 'right';
    let side = leaning && columns[leaning].length <= columns[opposite[leaning]].length + 1 ? leaning : emptier;
    if (!fits[side] && fits[opposite[side]]) side = opposite[side];
    columns[columns[side].length < capacity ? side : opposite[side]].push(anchor);
  }
  return columns;
}

/** A part that swings about the middle keeps its label on one side, rather than throwing it to and fro. */
function leaningOf(offset: number, sideBefore: PlacedLabel['side'] | undefined): Side | null {
  if (sideBefore && sideBefore !== 'center' && Math.abs(offset) < sideChangeDistance) return sideBefore;
  if (Math.abs(offset) <= centerLineWidth) return null;
  return offset < 0 ? 'left' : 'right';
}

function layOutColumn(anchors: LabelAnchor[], side: Side, bounds: StageBounds, room: LabelRoom): PlacedLabel[] {
  const sorted = anchors.toSorted((first, second) => first[side].y - second[side].y);
  const heights = spreadOut(
    sorted.map((anchor) => anchor[side].y),
    room.height,
  );
  // Only a label too long for the room beside the model moves in over it; the rest of its column stays clear.
  const xOf = ({ label }: LabelAnchor) =>
    side === 'right'
      ? Math.min(bounds.right + labelGap, room.width - edgeMargin, room.limits.right - room.widthOf(label))
      : Math.max(bounds.left - labelGap, edgeMargin, room.limits.left + room.widthOf(label));

  return sorted.map((anchor, index) => {
    const x = xOf(anchor);
    const y = heights[index] ?? 0;
    const to = { x: side === 'right' ? x - leaderGap : x + leaderGap, y };
    return { partId: anchor.partId, side, x, y, leader: { from: anchor[side], to } };
  });
}

/** Pushes crowded heights down, then lifts the column back inside the stage. */
function spreadOut(wanted: number[], stageHeight: number): number[] {
  let previous = Number.NEGATIVE_INFINITY;
  const pushed = wanted.map((y) => {
    previous = Math.max(y, previous + labelSpacing);
    return previous;
  });
  const excess = Math.max(0, previous - (stageHeight - endMargin));
  return pushed.map((y, index) => Math.max(y - excess, endMargin + index * labelSpacing));
}
