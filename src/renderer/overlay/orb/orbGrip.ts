/*
 * Turns a pointer's press, moves and release into either a settings toggle or a drag of the orb. A
 * press that hits the orb is remembered until `release` or `cancel`, and without one the other
 * calls do nothing. Whether a drag is under way is read from the orb's motion, so there is no
 * second flag to keep in step. A drop both settles the orb locally and reports the global point.
 */
import type { OverlayAction } from '@common/actions/overlayAction';
import { distance, translate } from '@common/geometry/point';
import { containsPoint } from '@common/geometry/rect';
import { type DisplayPoint, displayToGlobal } from '@common/geometry/spaces';
import { keepClearOfEdges } from '@common/overlay/orbHome';
import type { OverlayDisplay } from '../page/overlayDisplay';
import type { OverlayOrb } from './overlayOrb';

const orbClickSlop = 6;
const orbClickMaximumMs = 700;

interface OrbPress extends DisplayPoint {
  timeMs: number;
  /**
   * The pointer's distance from the orb's centre at the press, kept so that the orb does not jump
   * to centre itself under the pointer.
   */
  grabOffsetX: number;
  grabOffsetY: number;
}

/** Tells a click on the orb, which toggles the settings box, from a drag, which gives it a new home. */
export class OrbGrip {
  private activePress: OrbPress | null = null;

  constructor(
    private readonly orb: OverlayOrb,
    private readonly display: OverlayDisplay,
    private readonly send: (action: OverlayAction) => void,
  ) {}

  get isPressed(): boolean {
    return this.activePress !== null;
  }

  get isDragging(): boolean {
    return this.orb.motion.isHeld;
  }

  /** Returns whether the press took hold of the orb. */
  press(point: DisplayPoint): boolean {
    if (!this.orb.isPointOverOrb(point)) return false;
    const { x, y } = this.orb.motion.position;
    this.activePress = { ...point, timeMs: performance.now(), grabOffsetX: point.x - x, grabOffsetY: point.y - y };
    return true;
  }

  move(point: DisplayPoint): void {
    const press = this.activePress;
    if (!press) return;
    // Exactly 6 points still counts as a click. Once past that the orb stays held, so moving back
    // to the start does not turn the drag into a click.
    if (!this.isDragging && distance(point, press) > orbClickSlop) this.orb.motion.beginDrag();
    // Has no effect until `beginDrag` has marked the orb as held.
    this.orb.motion.dragTo(orbCenterUnder(point, press));
  }

  release(point: DisplayPoint): void {
    const press = this.activePress;
    if (!press) return;
    this.activePress = null;
    if (this.isDragging) this.drop(orbCenterUnder(point, press));
    else if (this.isClick(point, press)) this.send({ type: 'toggleSettingsBox' });
  }

  cancel(): void {
    this.activePress = null;
    // Settles the orb where it is and sends no action, so its home does not change.
    if (this.isDragging) this.orb.motion.endDrag(this.orb.motion.position);
  }

  private isClick(point: DisplayPoint, press: OrbPress): boolean {
    const isBrief = performance.now() - press.timeMs <= orbClickMaximumMs;
    // The orb may have moved away since the press, so it must still be under the pointer.
    return isBrief && distance(point, press) <= orbClickSlop && this.orb.isPointOverOrb(point);
  }

  /** The main process picks the display nearest to the drop, which need not be this one. */
  private drop(point: DisplayPoint): void {
    const { orb, display } = this;
    const dropPoint = displayToGlobal(point, display.bounds);
    const isOnThisDisplay = containsPoint(display.bounds, dropPoint);
    // Off this display the orb settles where it is, while the drop point is still sent.
    orb.motion.endDrag(isOnThisDisplay ? keepClearOfEdges(point, display) : orb.motion.position);
    this.send({ type: 'orbDropped', globalX: dropPoint.x, globalY: dropPoint.y });
  }
}

function orbCenterUnder(pointer: DisplayPoint, press: OrbPress): DisplayPoint {
  // Pressed at x 110 with the centre at 100, the offset is 10; a pointer at 150 then puts the
  // centre at 140.
  return translate(pointer, -press.grabOffsetX, -press.grabOffsetY);
}
