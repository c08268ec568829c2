import { isDeepStrictEqual } from 'node:util';
import { distance, roundPoint } from '@common/geometry/point';
import { clampPointToRect, containsPoint, inflateRect, rectCenter } from '@common/geometry/rect';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import { outwardClickOf } from '@main/screen/consent/outwardActions';
import { elementAtPoint, isOnControl } from '@main/screen/probes/elementHit';
import type { ElementHit } from '@main/screen/probes/probeRecords';

const snapSlack = 24;
const edgeWidth = 3;
const minimumSnapReach = 40;

const rowRoles = ['AXRow', 'AXCell', 'ListItem', 'TreeItem', 'DataItem'];

/**
 * On these the very spot matters: the centre of a web page is some other thing, that of a slider another value, and a
 * row may show its buttons only once the pointer is on it.
 */
const rolesClickedInPlace = new Set(['Document', 'Slider', 'AXSlider', 'AXTextArea', ...rowRoles]);

/** What a file is shown as: its row, its icon, its name. */
const rolesOpenedByDoubleClick = new Set([...rowRoles, 'AXImage', 'AXTextField', 'Edit']);

/**
 * The centre of the control that the point is at the edge of or just beside, else the point itself. One well inside
 * is known to hit the control, while the centre would cost a second probe.
 */
export function snapToControl(point: GlobalPoint, control: ElementHit['control'], display: GlobalRect): GlobalPoint {
  if (!control || rolesClickedInPlace.has(control.role) || !isOnControl(control, point, snapSlack)) return point;
  const frame: GlobalRect = control.frame;
  if (containsPoint(inflateRect(frame, -edgeWidth), point)) return point;
  const center = rectCenter(frame);
  const isInReach = distance(center, point) <= Math.max(frame.width, frame.height, minimumSnapReach);
  return isInReach && containsPoint(display, center) ? center : point;
}

/** The centre, unless something other than what was hit lies there, such as a button inside a card. */
export async function checkedAim(spot: GlobalPoint, center: GlobalPoint, hit: ElementHit | null): Promise<GlobalPoint> {
  return distance(spot, center) === 0 || (await isTargetAt(center, hit)) ? center : spot;
}

/** Whether a click there would do what one on `expected` does. A button's icon and its text are the same target. */
export async function isTargetAt(point: GlobalPoint, expected: ElementHit | null): Promise<boolean> {
  const identityOf = (element: ElementHit | null) =>
    element && [element.appName, element.control ?? element.hit, outwardClickOf(namesOf(element))];
  return isDeepStrictEqual(identityOf(await elementAtPoint(point)), identityOf(expected));
}

export function namesOf(element: ElementHit | null): (string | undefined)[] {
  return [element?.control?.name, element?.hit.name];
}

/** Anything else takes a double click as two presses. */
export function opensByDoubleClick(element: ElementHit | null): boolean {
  return element !== null && rolesOpenedByDoubleClick.has((element.control ?? element.hit).role);
}

/** A display's right and bottom edges already belong to its neighbour. */
export function keepOnDisplay(point: GlobalPoint, display: GlobalRect): GlobalPoint {
  return clampPointToRect(roundPoint(point), { ...display, width: display.width - 1, height: display.height - 1 });
}
