/*
 * Paints one frame of the overlay's canvas from the scene it is given. Each paint drops expired
 * marks, clears what was or will be touched, and then draws from the bottom up: portal, trail,
 * lasso, ink, ripples. Between frames the painter remembers the last frame's time, which gives the
 * step for the portal, and its area, which the next frame has to wipe. Coordinates are display
 * points, so the context must already be scaled.
 */
import type { Rgb } from '@common/color';
import { secondMs } from '@common/durations';
import type { Point } from '@common/geometry/point';
import { type Rect, type Size, unionOfRects } from '@common/geometry/rect';
import { clamp } from '@common/numbers';
import { actingAccentColor, drawingInkColor } from '@renderer/shared/orb/orbPalette';
import { buildPolylinePath } from '../ink/inkPaths';
import { renderInkStrokes } from '../ink/renderInkStrokes';
import type { FirePortalRenderer } from '../portal/firePortalRenderer';
import { type CanvasMarks, type LassoMark, opacityAt } from './canvasMarks';
import { areaOf, drawCometTrail, drawRipple } from './trails';

/** A stalled frame must not make the sparks jump. */
const maximumStepSeconds = 0.05;

interface CanvasScene {
  firePortal: FirePortalRenderer;
  marks: CanvasMarks;
  trail: readonly Point[];
  trailColor: Rgb;
  isActing: boolean;
}

/** Paints the canvas that covers the display, clearing no more of it than was touched. */
export class CanvasPainter {
  private readonly wholeCanvas: Rect;
  private previousArea: Rect | null;
  private previousFrameTimeMs = performance.now();

  constructor(
    private readonly context: CanvasRenderingContext2D,
    { width, height }: Size,
  ) {
    this.wholeCanvas = { x: 0, y: 0, width, height };
    // Makes the first paint clear everything, even with an empty scene.
    this.previousArea = this.wholeCanvas;
  }

  paint(scene: CanvasScene, frameTimeMs: number): void {
    const { context } = this;
    const { firePortal, marks } = scene;
    // After a stall of 200 ms the step is still 0.05 s, and a frame time earlier than the previous
    // one gives 0 instead of a negative step.
    const elapsedSeconds = clamp((frameTimeMs - this.previousFrameTimeMs) / secondMs, 0, maximumStepSeconds);
    this.previousFrameTimeMs = frameTimeMs;
    // Must come before clearing. Marks that have just run out then no longer count towards the new
    // area, while the previous area still covers their last pixels.
    marks.dropExpired(frameTimeMs);
    this.clear(scene, frameTimeMs);

    if (!firePortal.isIdle) {
      firePortal.update(elapsedSeconds);
      firePortal.render(context);
    }
    drawCometTrail(context, scene.trail, scene.trailColor);
    if (marks.lasso) drawLasso(context, marks.lasso, frameTimeMs);
    for (const batch of marks.inkBatches) {
      renderInkStrokes(context, batch.strokes, frameTimeMs, drawingInkColor, opacityAt(batch, frameTimeMs));
    }
    for (const ripple of marks.ripples) {
      drawRipple(context, ripple, frameTimeMs, scene.isActing ? actingAccentColor : drawingInkColor);
    }
  }

  private clear({ firePortal, marks, trail }: CanvasScene, frameTimeMs: number): void {
    const isWholeCanvasInUse = !firePortal.isIdle || marks.lasso !== null || marks.inkBatches.length > 0;
    // The portal, lasso and ink are not measured, so any of them claims the whole canvas. Only the
    // trail and the ripples have bounds worked out.
    const area = isWholeCanvasInUse ? this.wholeCanvas : areaOf(trail, marks.ripples, frameTimeMs);
    // The previous area removes old pixels and the new one gives translucent strokes a clean
    // ground. Both are null after two empty frames in a row, and nothing is cleared.
    const dirty = unionOf(this.previousArea, area);
    if (dirty) this.context.clearRect(dirty.x, dirty.y, dirty.width, dirty.height);
    this.previousArea = area;
  }
}

function unionOf(first: Rect | null, second: Rect | null): Rect | null {
  return first && second ? unionOfRects([first, second]) : (first ?? second);
}

function drawLasso(context: CanvasRenderingContext2D, lasso: LassoMark, frameTimeMs: number): void {
  const line = buildPolylinePath(lasso.points);
  if (lasso.isClosed) line.path.closePath();
  // With a start of 0, a duration of 1 and an infinite time below, the stroke counts as long
  // finished and is not animated. The real frame time is used only for the opacity.
  const stroke = { ...line, startTimeMs: 0, durationMs: 1 };
  renderInkStrokes(context, [stroke], Number.POSITIVE_INFINITY, drawingInkColor, opacityAt(lasso, frameTimeMs));
}
