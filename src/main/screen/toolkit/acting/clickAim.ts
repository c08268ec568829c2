import { distance, roundPoint } from '@common/geometry/point';
import { clampPointToRect, containsPoint, rectCenter } from '@common/geometry/rect';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import { isOnControl } from '../../probes/elementHit';
import type { ElementHit } from '../../probes/probeRecords';

const snapSlack = 24;
const minimumSnapReach = 40;

/** On these the very spot matters: the centre of a web page is some other thing, that of a slider another value. */
const rolesClickedInPlace = new Set(['Document', 'Slider', 'AXSlider', 'AXTextArea']);

/** The centre of the control that the point is on or just beside, else the point itself. */
export function snapToControl(point: GlobalPoint, control: ElementHit['control'], display: GlobalRect): GlobalPoint {
  if (!control || rolesClickedInPlace.has(control.role) || !isOnControl(control, point, snapSlack)) return point;
  const frame: GlobalRect = control.frame;
  const center = rectCenter(frame);
  const isInReach = distance(center, point) <= Math.max(frame.width, frame.height, minimumSnapReach);
  return isInReach && containsPoint(display, center) ? center : point;
}

/** A display's right and bottom edges already belong to its neighbour. */
export function keepOnDisplay(point: GlobalPoint, display: GlobalRect): GlobalPoint {
  return clampPointToRect(roundPoint(point), { ...display, width: display.width - 1, height: display.height - 1 });
}
