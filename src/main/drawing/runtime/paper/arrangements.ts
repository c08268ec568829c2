import type { Point } from '@common/geometry/point';
import { isRecord } from '@common/json';
import { clamp, isFiniteNumber } from '@common/numbers';
import { numberOr, type Options, optionsOf } from '../arguments';
import { rad } from '../arithmetic';
import { rectRecord } from '../rectRecord';
import { arrow, centerOn, node } from './itemMethods';
import type { PaperItemHandle, PaperSheet } from './paperSheet';

const maximumGridLines = 12;
const maximumLineNodes = 10;
const maximumCycleNodes = 8;
const loopBends = { vertical: -0.5, horizontal: 0.35 };
/** Outward, so that the arrows trace the ring that the nodes stand on. */
const cycleBend = -0.22;
const cycleRadiusShares = { width: 0.36, height: 0.4 };
const wideAreaAspect = 1.4;
const wideCycleStretch = 1.35;

/** Cells row by row, with `x` and `y` at their centres. Nothing is drawn. */
export function grid({ area }: PaperSheet, columnsArgument: unknown, rowsArgument: unknown, options?: unknown) {
  const asked = optionsOf(optionsOf(options).area);
  const region: Options = isFiniteNumber(asked.x) ? asked : {};
  const columns = clamp(Math.round(numberOr(columnsArgument, 2)), 1, maximumGridLines);
  const rows = clamp(Math.round(numberOr(rowsArgument, 1)), 1, maximumGridLines);
  const width = numberOr(region.w, numberOr(region.width, area.w)) / columns;
  const height = numberOr(region.h, numberOr(region.height, area.h)) / rows;
  // A cell may be divided again, and its `x` and `y` are not its corner.
  const left = numberOr(region.left, numberOr(region.x, area.x));
  const top = numberOr(region.top, numberOr(region.y, area.y));

  return Array.from({ length: columns * rows }, (_, index) => {
    const [row, col] = [Math.floor(index / columns), index % columns];
    const cell = rectRecord(left + col * width, top + row * height, width, height);
    return Object.freeze({ ...cell, row, col, x: cell.cx, y: cell.cy });
  });
}

export function row(sheet: PaperSheet, entries: unknown, optionsArgument?: unknown) {
  const { area } = sheet;
  const options = optionsOf(optionsArgument);
  return placeNodes(sheet, firstOf(entries, maximumLineNodes), options, (index, count) => ({
    x: numberOr(options.left, area.left) + (numberOr(options.width, area.w) * (index + 0.5)) / count,
    y: numberOr(options.y, area.cy),
  }));
}

export function column(sheet: PaperSheet, entries: unknown, optionsArgument?: unknown) {
  const { area } = sheet;
  const options = optionsOf(optionsArgument);
  return placeNodes(sheet, firstOf(entries, maximumLineNodes), options, (index, count) => ({
    x: numberOr(options.x, area.cx),
    y: numberOr(options.top, area.top) + (numberOr(options.height, area.h) * (index + 0.5)) / count,
  }));
}

export function flow(sheet: PaperSheet, entries: unknown, optionsArgument?: unknown) {
  const options = optionsOf(optionsArgument);
  const { vertical, loop, tokens, dashed } = options;
  const nodes = (vertical ? column : row)(sheet, entries, options).filter((placed) => placed !== null);
  const arrows = nodes.slice(1).map((_, index) => link(sheet, nodes, index, options, { tokens, dashed }));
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
  const stretch = area.w > wideAreaAspect * area.h ? wideCycleStretch : 1;
  const nodes = placeNodes(sheet, firstOf(entries, maximumCycleNodes), options, (index, count) => {
    const angle = rad(numberOr(options.start, -90) + (360 * index) / count);
    return { x: center.x + Math.cos(angle) * radius * stretch, y: center.y + Math.sin(angle) * radius };
  }).filter((placed) => placed !== null);
  const arrows = nodes.map((_, index) => link(sheet, nodes, index, options, { bend: cycleBend }));
  return Object.assign(nodes, { arrows });
}

export function firstOf(entries: unknown, count: number): unknown[] {
  return Array.isArray(entries) ? Array.from(entries.slice(0, count)) : [];
}

/** The layout's options are defaults for each of its nodes. */
export function nodeOptions(entry: unknown, shared: Options): Options {
  return { ...shared, ...(isRecord(entry) ? entry : { label: entry }) };
}

function placeNodes(
  sheet: PaperSheet,
  entries: unknown[],
  options: Options,
  placeOf: (index: number, count: number) => Point,
) {
  return entries.map((entry, index) =>
    node(sheet, { ...nodeOptions(entry, options), ...placeOf(index, entries.length) }),
  );
}

/** The arrow from one node to the next, or from the last back to the first. */
function link(sheet: PaperSheet, nodes: PaperItemHandle[], index: number, layout: Options, style: Options) {
  const label: unknown = Array.isArray(layout.labels) ? layout.labels[index] : undefined;
  return arrow(sheet, nodes[index], nodes[(index + 1) % nodes.length], { label, color: layout.arrowColor, ...style });
}
