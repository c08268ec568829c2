import type { Point } from '@common/geometry/point';
import { loadPoint, savePoint } from '@renderer/shared/dom/storedPoint';

const storageKey = 'pavu.settingsBox.offsetFromOrb';

/** From the orb's centre to the top-left corner of the box, as the user last left it. */
export function loadRememberedOffset(): Point | null {
  return loadPoint(storageKey);
}

export function saveRememberedOffset(offset: Point): void {
  savePoint(storageKey, offset);
}
