import { distanceToRect, inflateRect } from '@common/geometry/rect';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import type { ElementHit } from './probeRecords';
import { probe } from './screenProbes';

export function elementAtPoint(point: GlobalPoint): Promise<ElementHit | null> {
  return runHit(point, false);
}

/** Presses the control under the point through accessibility, and says whether it took the press. */
export async function pressElementAt(point: GlobalPoint): Promise<boolean> {
  return (await runHit(point, true))?.pressed === true;
}

/** The edges count as on it. */
export function isOnControl(control: { frame: GlobalRect }, point: GlobalPoint, slack = 0): boolean {
  return distanceToRect(point, inflateRect(control.frame, slack)) === 0;
}

function runHit(point: GlobalPoint, shouldPress: boolean): Promise<ElementHit | null> {
  return probe((probes) => probes.hitTest(point, shouldPress));
}
