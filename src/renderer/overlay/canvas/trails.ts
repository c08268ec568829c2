import { cssColor, type Rgb } from '@common/color';
import type { Point } from '@common/geometry/point';
import { boundsOfPoints, inflateRect, type Rect } from '@common/geometry/rect';

export interface Ripple extends Point {
  /** May lie ahead, in which case the ripple waits. */
  startTimeMs: number;
}

export const rippleDurationMs = 520;

/** Room for the widest line and its glow. */
const areaMargin = 48;

/** A wide soft glow under a narrower core. */
const trailPasses = [
  { widthFactor: 2.6, alphaFactor: 0.16 },
  { widthFactor: 1, alphaFactor: 0.55 },
];

/** Faint and thin at its old end, bright and thick at the orb. */
export function drawCometTrail(context: CanvasRenderingContext2D, trail: readonly Point[], color: Rgb): void {
  if (trail.length < 2) return;
  context.save();
  context.lineCap = 'round';
  context.strokeStyle = cssColor(color);
  for (const { widthFactor, alphaFactor } of trailPasses) {
    trail.forEach((to, index) => {
      const from = trail[index - 1];
      if (!from) return;
      const progress = index / trail.length;
      context.globalAlpha = progress * alphaFactor;
      context.lineWidth = (2 + 12 * progress) * widthFactor;
      context.beginPath();
      context.moveTo(from.x, from.y);
      context.lineTo(to.x, to.y);
      context.stroke();
    });
  }
  context.restore();
}

export function drawRipple(context: CanvasRenderingContext2D, ripple: Ripple, frameTimeMs: number, color: string) {
  const progress = (frameTimeMs - ripple.startTimeMs) / rippleDurationMs;
  if (progress < 0) return;
  context.save();
  context.strokeStyle = color;
  context.fillStyle = color;
  context.shadowColor = color;
  context.shadowBlur = 14;

  context.globalAlpha = 1 - progress;
  context.lineWidth = 2.5;
  context.beginPath();
  context.arc(ripple.x, ripple.y, 6 + 30 * progress, 0, 2 * Math.PI);
  context.stroke();

  context.globalAlpha = 0.9 * (1 - progress);
  context.beginPath();
  context.arc(ripple.x, ripple.y, 3.5, 0, 2 * Math.PI);
  context.fill();
  context.restore();
}

/** All that the trail and the ripples under way can touch. */
export function areaOf(trail: readonly Point[], ripples: readonly Ripple[], frameTimeMs: number): Rect | null {
  const points = [...trail, ...ripples.filter((ripple) => ripple.startTimeMs <= frameTimeMs)];
  return points.length > 0 ? inflateRect(boundsOfPoints(points), areaMargin) : null;
}
