import { arch } from '@common/easing';
import { distance, lerpPoint, type Point } from '@common/geometry/point';
import { clamp, clamp01, lerp } from '@common/numbers';
import { type FlightOptions, flightPositionAt, type OrbFlight, planFlight } from './orbFlight';

/** Where the sphere parks, relative to a point that it shows. */
export const orbOffsetFromTarget: Point = { x: 34, y: -34 };

/** A shorter flight arrives at once. */
const minimumFlightDistance = 2;

const trailLength = 26;
const flightDip = 0.18;
const scaleEasing = 0.2;
const guideTimeConstantMs = 55;
const maximumStepMs = 50;

// The drag spring works in points per frame.
const dragPull = 0.16;
const dragVelocityRetention = 0.74;
const heldSwell = 1.08;
const fastDragSpeed = 3;
const settledSpeed = 0.15;
const settledDistance = 0.5;

/** Where the orb is on its display, and how it gets elsewhere. One of pen, drag and flight drives it at a time. */
export class OrbMotion {
  position: Point;
  /** The latest positions, oldest first, from which the comet tail is drawn. */
  readonly trail: Point[] = [];
  /** Below 1 in flight, above 1 while held. */
  flightScale = 1;
  /** The user has the orb under the pointer; nothing else may move it. */
  isHeld = false;
  private activeFlight: OrbFlight | null = null;
  private guideTarget: Point | null = null;
  private dragTarget: Point | null = null;
  private dragVelocity: Point = { x: 0, y: 0 };
  private lastStepTimeMs = 0;

  constructor(position: Point) {
    this.position = { ...position };
  }

  get isFlying(): boolean {
    return this.activeFlight !== null;
  }

  /** True from the start of a drag until the released orb has settled. */
  get isBeingDragged(): boolean {
    return this.dragTarget !== null;
  }

  get isGuided(): boolean {
    return this.guideTarget !== null;
  }

  /** Whether the orb has been let go and is coming to rest on `point`. */
  isSettlingAt(point: Point): boolean {
    return !this.isHeld && this.dragTarget !== null && distance(this.dragTarget, point) < minimumFlightDistance;
  }

  /** Replaces a running flight, whose `onArrive` is then never called. */
  flyTo(destination: Point, options: FlightOptions = {}): void {
    if (this.isHeld) return;
    this.halt();
    if (distance(this.position, destination) < minimumFlightDistance) options.onArrive?.();
    else this.activeFlight = planFlight(this.position, destination, performance.now(), options);
  }

  jumpTo(position: Point): void {
    if (this.isHeld) return;
    this.halt();
    this.position = { ...position };
    this.trail.length = 0;
  }

  /** Follows a moving target closely; may be called on every frame. */
  guideTo(target: Point): void {
    if (this.isHeld) return;
    this.halt();
    this.guideTarget = { ...target };
  }

  beginDrag(): void {
    this.halt();
    this.isHeld = true;
    this.dragTarget = { ...this.position };
    this.dragVelocity = { x: 0, y: 0 };
  }

  dragTo(point: Point): void {
    if (this.isHeld) this.dragTarget = { ...point };
  }

  endDrag(dropPoint: Point): void {
    this.isHeld = false;
    this.dragTarget = { ...dropPoint };
  }

  step(frameTimeMs: number): void {
    const elapsedMs = this.lastStepTimeMs === 0 ? 0 : clamp(frameTimeMs - this.lastStepTimeMs, 0, maximumStepMs);
    this.lastStepTimeMs = frameTimeMs;

    if (this.guideTarget) this.stepGuide(this.guideTarget, elapsedMs);
    else if (this.dragTarget) this.stepDrag(this.dragTarget);
    else if (this.activeFlight) this.stepFlight(this.activeFlight, frameTimeMs);
    else this.relax();
  }

  private stepGuide(target: Point, elapsedMs: number): void {
    const share = 1 - Math.exp(-elapsedMs / guideTimeConstantMs);
    this.position = lerpPoint(this.position, target, share);
    this.relax();
  }

  private stepDrag(target: Point): void {
    const { position, dragVelocity: velocity } = this;
    velocity.x = velocity.x * dragVelocityRetention + (target.x - position.x) * dragPull;
    velocity.y = velocity.y * dragVelocityRetention + (target.y - position.y) * dragPull;
    this.position = { x: position.x + velocity.x, y: position.y + velocity.y };
    this.flightScale = lerp(this.flightScale, this.isHeld ? heldSwell : 1, scaleEasing);

    const speed = Math.hypot(velocity.x, velocity.y);
    if (speed > fastDragSpeed) this.extendTrail(trailLength / 2);
    else this.trail.shift();

    if (!this.isHeld && speed < settledSpeed && distance(this.position, target) < settledDistance) {
      this.position = target;
      this.dragTarget = null;
    }
  }

  private stepFlight(flight: OrbFlight, frameTimeMs: number): void {
    const progress = clamp01((frameTimeMs - flight.startTimeMs) / flight.durationMs);
    this.position = flightPositionAt(flight, progress);
    this.flightScale = 1 - flightDip * arch(progress);
    this.extendTrail(trailLength);
    if (progress < 1) return;
    this.activeFlight = null;
    flight.onArrive?.();
  }

  private relax(): void {
    this.trail.shift();
    this.flightScale = lerp(this.flightScale, 1, scaleEasing);
  }

  private extendTrail(maximumLength: number): void {
    this.trail.push(this.position);
    if (this.trail.length > maximumLength) this.trail.shift();
  }

  private halt(): void {
    this.activeFlight = null;
    this.guideTarget = null;
    this.dragTarget = null;
  }
}
