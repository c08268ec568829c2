import type { PointPair } from '@common/drawing/screenMark';
import { isRecord, listOf } from '@common/json';
import { clamp, isFiniteNumber } from '@common/numbers';
import { maximumColorLength } from '../protocol';
import { sceneColors } from '../sceneColors';

// A program's arguments are read leniently: what cannot be used takes a default, and nothing throws.

export type Options = Readonly<Record<string, unknown>>;

const noOptions: Options = Object.freeze({});
const colorPattern = /^(#[0-9a-f]{3,8}$|[a-z]+$|(rgb|hsl)a?\()/;

export function numberOr<Fallback>(value: unknown, fallback: Fallback): number | Fallback {
  return isFiniteNumber(value) ? value : fallback;
}

export function textOf(value: unknown, maximumLength: number): string {
  try {
    return String(value ?? '').slice(0, maximumLength);
  } catch {
    // An object without a prototype has no text.
    return '';
  }
}

export function optionsOf(value: unknown): Options {
  return isRecord(value) ? value : noOptions;
}

/** The id of a handle, or of what `get` gave. */
export function idOf(target: unknown): string | null {
  return isRecord(target) && typeof target.id === 'string' ? target.id : null;
}

export function copiesIn(handle: unknown): unknown[] {
  return listOf(optionsOf(handle).copies);
}

/** The ids of a handle or a list of them, each with its copies. */
export function idsOf(target: unknown): string[] {
  const handles = [target].flat().flatMap((handle) => [handle, ...copiesIn(handle)]);
  return [...new Set(handles.flatMap((handle) => idOf(handle) ?? []))];
}

/** From `[x, y]` or `{ x, y }`. */
export function pointOf(value: unknown): PointPair | null {
  const x: unknown = Array.isArray(value) ? value[0] : optionsOf(value).x;
  const y: unknown = Array.isArray(value) ? value[1] : optionsOf(value).y;
  return isFiniteNumber(x) && isFiniteNumber(y) ? [x, y] : null;
}

/** The first points of a list; entries that are no points are passed over. */
export function pointsOf(value: unknown, maximumCount: number): PointPair[] {
  const points: PointPair[] = [];
  for (const entry of listOf(value)) {
    if (points.length === maximumCount) break;
    const point = pointOf(entry);
    if (point) points.push(point);
  }
  return points;
}

export function colorOr(value: unknown, fallback: string): string {
  const color = textOf(value, maximumColorLength).trim().toLowerCase();
  return sceneColors.get(color) ?? (colorPattern.test(color) ? color : fallback);
}

export function numberWithin(value: unknown, fallback: number, minimum: number, maximum: number): number {
  return clamp(numberOr(value, fallback), minimum, maximum);
}

export function countWithin(value: unknown, fallback: number, minimum: number, maximum: number): number {
  return Math.round(numberWithin(value, fallback, minimum, maximum));
}
