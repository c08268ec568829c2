import type { DisplayPoint } from '@common/geometry/spaces';
import { isPrimaryButton } from '@renderer/shared/dom/inputEvents';
import type { OrbGrip } from '../orb/orbGrip';

const pointerOffScreen: DisplayPoint = { x: Number.NEGATIVE_INFINITY, y: Number.NEGATIVE_INFINITY };

/** Where the pointer is on this display, and its presses on the orb. */
export class OverlayPointer {
  position = pointerOffScreen;

  constructor(private readonly grip: OrbGrip) {}

  /** Moves arrive even while the window is click-through; presses only while it takes the mouse. */
  listen(signal: AbortSignal): void {
    const root = document.documentElement;
    window.addEventListener('pointermove', (event) => this.grip.move(this.track(event)), { signal });
    window.addEventListener('pointerdown', (event) => this.handlePress(event), { signal });
    window.addEventListener('pointerup', (event) => this.handleRelease(event), { signal });
    window.addEventListener('pointercancel', () => this.grip.cancel(), { signal });
    root.addEventListener('pointerleave', () => this.moveUnlessDragging(pointerOffScreen), { signal });

    // Forwarded moves can fail to arrive, so the main process samples the pointer as well.
    const stopSampling = pavu.onCursorPosition((point) => this.moveUnlessDragging(point));
    signal.addEventListener('abort', stopSampling);
  }

  private handlePress(event: PointerEvent): void {
    const point = this.track(event);
    this.grip.cancel();
    const isOrbCovered = event.target instanceof Element && event.target.closest('[data-covers-orb]') !== null;
    if (isPrimaryButton(event) && !isOrbCovered && this.grip.press(point)) {
      document.documentElement.setPointerCapture(event.pointerId);
    }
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
