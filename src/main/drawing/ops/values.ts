import type { Vector3 } from '@common/drawing/scenePart';
import type { PointPair } from '@common/drawing/screenMark';
import { isRecord, listOf } from '@common/json';
import { clamp, isFiniteNumber } from '@common/numbers';
import { cutTo } from '@common/text';

/** An op, or a record inside one, as it came out of the sandbox. */
export type Fields = Readonly<Record<string, unknown>>;

export const maximumIdLength = 40;
const largestNumber = 1_000_000;

export function fieldsOf(value: unknown): Fields {
  return isRecord(value) ? value : {};
}

/** The fallback itself is not clamped. */
export function num<Fallback>(
  value: unknown,
  fallback: Fallback,
  low = -largestNumber,
  high = largestNumber,
): number | Fallback {
  return isFiniteNumber(value) ? clamp(value, low, high) : fallback;
}

export function str(value: unknown, maximumLength: number): string {
  if (typeof value === 'string') return cutTo(value, maximumLength);
  return isFiniteNumber(value) ? String(value) : '';
}

export function optionalStr(value: unknown, maximumLength: number): string | undefined {
  return str(value, maximumLength).trim() || undefined;
}

export function vec3(value: unknown, fallback: Readonly<Vector3>): Vector3 {
  const [x, y, z] = listOf(value);
  return [num(x, fallback[0]), num(y, fallback[1]), num(z, fallback[2])];
}

export function vec2(value: unknown): PointPair | undefined {
  const [x, y] = listOf(value);
  return isFiniteNumber(x) && isFiniteNumber(y) ? [x, y] : undefined;
}

/** The first points of a list; entries that are no points are passed over. */
export function vec2List(value: unknown, maximumCount: number): PointPair[] {
  return listOf(value)
    .map(vec2)
    .filter((point) => point !== undefined)
    .slice(0, maximumCount);
}
