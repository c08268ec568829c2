import type { Point } from '@common/geometry/point';
import { isFiniteNumber } from '@common/numbers';

const storageKey = 'pavu.settingsBox.offsetFromOrb';

/** From the orb's centre to the top-left corner of the box, as the user last left it. */
export function loadRememberedOffset(): Point | null {
  try {
    const { x, y } = JSON.parse(localStorage.getItem(storageKey) ?? '{}');
    return isFiniteNumber(x) && isFiniteNumber(y) ? { x, y } : null;
  } catch {
    // The box then opens beside the orb.
    return null;
  }
}

export function saveRememberedOffset(offset: Point): void {
  try {
    localStorage.setItem(storageKey, JSON.stringify(offset));
  } catch {
    // Only a convenience is lost: the box stays where it was dropped until it closes.
  }
}
