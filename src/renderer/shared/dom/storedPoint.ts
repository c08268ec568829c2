import type { Point } from '@common/geometry/point';
import { isRecord } from '@common/json';
import { isFiniteNumber } from '@common/numbers';

/** Where the user last left something. Null when there is no such place, or it cannot be read. */
export function loadPoint(key: string): Point | null {
  const stored = readStorage(key);
  const { x, y } = isRecord(stored) ? stored : {};
  return isFiniteNumber(x) && isFiniteNumber(y) ? { x, y } : null;
}

export function savePoint(key: string, point: Point): void {
  try {
    localStorage.setItem(key, JSON.stringify(point));
  } catch {
    // Only a convenience is lost: the thing stays where it was put, just not for the next time.
  }
}

function readStorage(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null');
  } catch {
    return null;
  }
}
