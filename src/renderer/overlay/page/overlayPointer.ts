import type { DisplayPoint } from '@common/geometry/spaces';
import { isPrimaryButton } from '@renderer/shared/dom/inputEvents';
import type { OrbGrip } from '../orb/orbGrip';

const pointerOffScreen: DisplayPoint = { x: Number.NEGATIVE_INFINITY, y: Number.NEGATIVE_INFINITY };

/** The orbs are painted and have no element to be pressed, so they hear of every press, also on what lies over them. */
export function reachesOrbs(press: PointerEvent): boolean {
  const isCovered = press.target instanceof Element && press.target.closest('[data-covers-orb]') !== null;
  return isPrimaryButton(press) && !isCovered;
}

/** Where the pointer is on this display, and its presses on the orb. */
export class OverlayPointer {
  position = pointerOffScreen;

  constructor(private readonly grip: OrbGrip) {}

  /** Moves arrive even while the window is click-through; presses only while it takes the mouse. */
  listen(signal: AbortSignal): void {
    const root = document.documentElement;
    window.addEventListener('pointermove', (event) => this.handleMove(event), { signal });
    window.addEventListener('pointerdown', (event) => this.handlePress(event), { signal });
    window.addEventListener('pointerup', (event) => this.handleRelease(event), { signal });
    window.addEventListener('pointercancel', () => this.grip.cancel(), { signal });
    root.addEventListener('pointerleave', () => this.moveUnlessDragging(pointerOffScreen), { signal });

    // Forwarded moves can fail to arrive, so the main process samples the pointer as well.
    const stopSampling = pavu.onCursorPosition((point) => this.moveUnlessDragging(point));
    signal.addEventListener('abort', stopSampling);
  }

  private handleMove(event: PointerEvent): void {
    const point = this.track(event);
    // The release is never heard when the window has turned click-through since the press.
    if (event.buttons === 0) this.grip.cancel();
    else this.grip.move(point);
  }

  private handlePress(event: PointerEvent): void {
    const point = this.track(event);
    this.grip.cancel();
    if (reachesOrbs(event) && this.grip.press(point)) document.documentElement.setPointerCapture(event.pointerId);
  }

  private handleRelease(event: PointerEvent): void {
    if (isPrimaryButton(event)) this.grip.release(this.track(event));
  }

  private track(event: PointerEvent): DisplayPoint {
    this.position = { x: event.clientX, y: event.clientY };
    return this.position;
  }

  private moveUnlessDragging(point: DisplayPoint): void {
    if (!this.grip.isDragging) this.position = point;
  }
}
