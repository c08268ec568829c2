/*
 * Lays out nodes on a paper sheet in rows, columns, flows and rings, and divides an area into grid
 * cells. Entries are cut to a maximum number and merged with the layout's options, then placed
 * through `node`. `flow` and `cycle` make their nodes first, because the arrows need the handles.
 * Those two return the array of nodes itself, with the arrows attached as an extra property.
 */
import { isRecord } from '@common/json';
import { isFiniteNumber, sum } from '@common/numbers';
import { countWithin, numberOr, type Options, optionsOf } from '../arguments';
import { rad, times } from '../arithmetic';
import { rectRecord } from '../rectRecord';
import { arrow, centerOn, node } from './itemMethods';
import { labelOf, nodeSize } from './paperOptions';
import type { PaperItemHandle, PaperSheet } from './paperSheet';

const maximumGridLines = 12;
const maximumLineNodes = 10;
const maximumCycleNodes = 8;
const roomForArrow = 60;
const loopBends = { vertical: -0.5, horizontal: 0.35 };
/** Outward, so that the arrows trace the ring that the nodes stand on. */
const cycleBend = -0.22;
const cycleRadiusShares = { width: 0.36, height: 0.4 };
const wideAreaAspect = 1.4;
const wideCycleStretch = 1.35;

/** Cells row by row, with `x` and `y` at their centres. Nothing is drawn. */
export function grid({ area }: PaperSheet, columnsArgument: unknown, rowsArgument: unknown, options?: unknown) {
  // A cell from an earlier `grid` call can serve as the area. Without a finite x the sheet's whole
  // drawing area is divided.
  const asked = optionsOf(optionsOf(options).area);
  const region: Options = isFiniteNumber(asked.x) ? asked : {};
  const columns = countWithin(columnsArgument, 2, 1, maximumGridLines);
  const rows = countWithin(rowsArgument, 1, 1, maximumGridLines);
  const width = numberOr(region.w, numberOr(region.width, area.w)) / columns;
  const height = numberOr(region.h, numberOr(region.height, area.h)) / rows;
  // A cell may be divided again, and its `x` and `y` are not its corner.
  const left = numberOr(region.left, numberOr(region.x, area.x));
  // For a cell, `top` must be tried before `y`, which is its centre and would shift the inner grid
  // down by half a cell.
  const top = numberOr(region.top, numberOr(region.y, area.y));

  return times(columns * rows, (index) => {
    // With 3 columns, index 4 falls in row 1, column 1.
    const [row, col] = [Math.floor(index / columns), index % columns];
    const cell = rectRecord(left + col * width, top + row * height, width, height);
    // `x` and `y` come after the spread so that they replace the corner. `node` reads them as a
    // centre, so a cell can be passed to it as a place.
    return Object.freeze({ ...cell, row, col, x: cell.cx, y: cell.cy });
  });
}

export function row(sheet: PaperSheet, entries: unknown, options?: unknown) {
  // The result is not filtered: a node the sheet refuses stays as null, and the indexes keep
  // matching the entries.
  return lineOfNodes(sheet, entries, optionsOf(options), { isVertical: false, leastGap: 0 });
}

export function column(sheet: PaperSheet, entries: unknown, options?: unknown) {
  return lineOfNodes(sheet, entries, optionsOf(options), { isVertical: true, leastGap: 0 });
}

export function flow(sheet: PaperSheet, entries: unknown, optionsArgument?: unknown) {
  const options = optionsOf(optionsArgument);
  const { vertical, loop, tokens, dashed } = options;
  const line = { isVertical: Boolean(vertical), leastGap: roomForArrow };
  // Refused nodes are dropped before linking, so if the second of three is missing, one arrow
  // joins the first to the third.
  const nodes = lineOfNodes(sheet, entries, options, line).filter((placed) => placed !== null);
  const arrows = nodes.slice(1).map((_, index) => link(sheet, nodes, index, options, { tokens, dashed }));
  // A return arrow needs at least three nodes; with two it would run between the same pair as the
  // forward one.
  if (loop && nodes.length > 2) {
    const bend = vertical ? loopBends.vertical : loopBends.horizontal;
    arrows.push(link(sheet, nodes, nodes.length - 1, options, { bend, dashed }));
  }
  return Object.assign(nodes, { arrows });
}

export function cycle(sheet: PaperSheet, entries: unknown, optionsArgument?: unknown) {
  const { area } = sheet;
  const options = optionsOf(optionsArgument);
  const center = centerOn(sheet, options.x, options.y);
  const fittingRadius = Math.min(area.w * cycleRadiusShares.width, area.h * cycleRadiusShares.height);
  const radius = numberOr(options.r, numberOr(options.radius, fittingRadius));
  // In an area of 500 by 300 the radius is min(180, 120) = 120. As 500 exceeds 1.4 × 300 = 420,
  // the ring widens to 120 × 1.35 = 162 sideways and becomes an ellipse.
  const stretch = area.w > wideAreaAspect * area.h ? wideCycleStretch : 1;
  const nodes = firstOf(entries, maximumCycleNodes).flatMap((entry, index, { length }) => {
    // y grows downwards, so −90 puts the first node at the top and the rest follow clockwise: four
    // nodes stand at −90, 0, 90 and 180 degrees.
    const angle = rad(numberOr(options.start, -90) + (360 * index) / length);
    const place = { x: center.x + Math.cos(angle) * radius * stretch, y: center.y + Math.sin(angle) * radius };
    // `place` is spread last, so an entry's own x and y can't take it off the ring. A refused node
    // vanishes from the result, but its place on the ring stays empty.
    return node(sheet, { ...nodeOptions(entry, options), ...place }) ?? [];
  });
  const arrows = nodes.map((_, index) => link(sheet, nodes, index, options, { bend: cycleBend }));
  return Object.assign(nodes, { arrows });
}

export function firstOf(entries: unknown, count: number): unknown[] {
  // `Array.from` turns holes in a sparse array into undefined, which later `map` calls would
  // otherwise skip.
  return Array.isArray(entries) ? Array.from(entries.slice(0, count)) : [];
}

/** The layout's options are defaults for each of its nodes. */
export function nodeOptions(entry: unknown, shared: Options): Options {
  return { ...shared, ...(isRecord(entry) ? entry : { label: entry }) };
}

function lineOfNodes(
  sheet: PaperSheet,
  entries: unknown,
  options: Options,
  line: { isVertical: boolean; leastGap: number },
) {
  const { area } = sheet;
  const { isVertical, leastGap } = line;
  const nodes = firstOf(entries, maximumLineNodes).map((entry) => nodeOptions(entry, options));
  // Measured from the same merged options that `node` gets later, so the spacing agrees with the
  // size the sheet is told.
  const lengths = nodes.map((each) => nodeSize(labelOf(each), each)[isVertical ? 'height' : 'width']);
  const start = isVertical ? numberOr(options.top, area.top) : numberOr(options.left, area.left);
  const room = isVertical ? numberOr(options.height, area.h) : numberOr(options.width, area.w);
  const center = centerOn(sheet, options.x, options.y);
  return spaceOut(lengths, room, leastGap).map((along, index) =>
    node(sheet, { ...nodes[index], ...center, [isVertical ? 'y' : 'x']: start + along }),
  );
}

/**
 * The centres of things in a line: in equal slots, or, where that would crowd two of them, with equal gaps.
 * The line may then outgrow its room, and the overlay shrinks the drawing to fit.
 */
function spaceOut(lengths: number[], room: number, leastGap: number): number[] {
  const slot = room / lengths.length;
  // The last length has no neighbour, and −Infinity keeps it from ever counting as crowded. A
  // single node thus takes the slot branch, and the division by `length - 1` below never meets
  // zero.
  const isCrowded = lengths.some((length, index) => slot - (length + (lengths[index + 1] ?? -Infinity)) / 2 < leastGap);
  if (!isCrowded) return lengths.map((_, index) => slot * (index + 0.5));
  // Example: lengths 300, 40 and 40 in a room of 600 with a least gap of 60. The slot of 200
  // leaves 200 − 170 = 30, too little, so the gap becomes max(60, 220 / 2) = 110 and the centres
  // 150, 430 and 580.
  const gap = Math.max(leastGap, (room - sum(lengths)) / (lengths.length - 1));
  return lengths.map((length, index) => sum(lengths.slice(0, index)) + gap * index + length / 2);
}

/** The arrow from one node to the next, or from the last back to the first. */
function link(sheet: PaperSheet, nodes: PaperItemHandle[], index: number, layout: Options, style: Options) {
  const label: unknown = Array.isArray(layout.labels) ? layout.labels[index] : undefined;
  // The modulo leads the last node back to the first. `style` is spread last, so its values win
  // over the label and colour set here.
  return arrow(sheet, nodes[index], nodes[(index + 1) % nodes.length], { label, color: layout.arrowColor, ...style });
}
