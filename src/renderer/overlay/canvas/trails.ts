import { cssColor, type Rgb } from '@common/color';
import type { Point } from '@common/geometry/point';
import { boundsOfPoints, inflateRect, type Rect } from '@common/geometry/rect';
import { fullTurn } from '@common/numbers';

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

/**
 * Faint and thin at its old end, bright and thick at the orb. Each segment starts a faint layer that runs on to the orb:
 * the layers add up to a smooth tail, where translucent segments on their own would show a bead at every joint.
 */
export function drawCometTrail(context: CanvasRenderingContext2D, trail: readonly Point[], color: Rgb): void {
  if (trail.length < 2) return;
  context.save();
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.strokeStyle = cssColor(color);
  for (const { widthFactor, alphaFactor } of trailPasses) {
    for (let segment = 1; segment < trail.length; segment++) {
      const alphaBelow = (alphaFactor * (segment - 1)) / trail.length;
      context.globalAlpha = alphaFactor / trail.length / (1 - alphaBelow);
      context.lineWidth = (2 + (12 * segment) / trail.length) * widthFactor;
      context.beginPath();
      for (const { x, y } of trail.slice(segment - 1)) context.lineTo(x, y);
      context.stroke();
    }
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
  context.arc(ripple.x, ripple.y, 6 + 30 * progress, 0, fullTurn);
  context.stroke();

  context.globalAlpha = 0.9 * (1 - progress);
  context.beginPath();
  context.arc(ripple.x, ripple.y, 3.5, 0, fullTurn);
  context.fill();
  context.restore();
}

/** All that the trail and the ripples under way can touch. */
export function areaOf(trail: readonly Point[], ripples: readonly Ripple[], frameTimeMs: number): Rect | null {
  const points = [...trail, ...ripples.filter((ripple) => ripple.startTimeMs <= frameTimeMs)];
  return points.length > 0 ? inflateRect(boundsOfPoints(points), areaMargin) : null;
}
