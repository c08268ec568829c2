import type { DisplayPoint } from '@common/geometry/spaces';
import { clamp01 } from '@common/numbers';
import type { InkStroke } from '../ink/inkStroke';
import { type Ripple, rippleDurationMs } from './trails';

const inkFadeDurationMs = 450;
/** About when the orb arrives. */
const flightRippleDelayMs = 650;

interface Fading {
  /** May lie ahead; null while no fade is planned. */
  fadeStartTimeMs: number | null;
}

export interface LassoMark extends Fading {
  points: readonly DisplayPoint[];
  isClosed: boolean;
}

interface InkBatch extends Fading {
  strokes: InkStroke[];
}

export function opacityAt({ fadeStartTimeMs }: Fading, frameTimeMs: number): number {
  return fadeStartTimeMs === null ? 1 : clamp01(1 - (frameTimeMs - fadeStartTimeMs) / inkFadeDurationMs);
}

/** The short-lived marks on the page's canvas: the user's lasso, the tour's ink and the ripples at targets. */
export class CanvasMarks {
  lasso: LassoMark | null = null;
  inkBatches: InkBatch[] = [];
  ripples: Ripple[] = [];

  addRipple({ x, y }: DisplayPoint, delayMs = flightRippleDelayMs): void {
    this.ripples.push({ x, y, startTimeMs: performance.now() + delayMs });
  }

  addInk(strokes: InkStroke[], fadeStartTimeMs: number | null = null): void {
    this.inkBatches.push({ strokes, fadeStartTimeMs });
  }

  /** `points` is the whole path so far. */
  traceLasso(points: readonly DisplayPoint[]): void {
    this.lasso = { points, isClosed: false, fadeStartTimeMs: null };
  }

  /** A closed lasso stays until the drawings are cleared. */
  closeLasso(): void {
    if (this.lasso) this.lasso.isClosed = true;
  }

  cancelLasso(): void {
    if (this.lasso && !this.lasso.isClosed) startFade(this.lasso);
  }

  fadeOutInk(): void {
    if (this.lasso) startFade(this.lasso);
    this.inkBatches.forEach(startFade);
  }

  dropExpired(frameTimeMs: number): void {
    if (this.lasso && opacityAt(this.lasso, frameTimeMs) === 0) this.lasso = null;
    this.inkBatches = this.inkBatches.filter((batch) => opacityAt(batch, frameTimeMs) > 0);
    this.ripples = this.ripples.filter((ripple) => frameTimeMs - ripple.startTimeMs < rippleDurationMs);
  }
}

function startFade(mark: Fading): void {
  mark.fadeStartTimeMs = Math.min(mark.fadeStartTimeMs ?? Number.POSITIVE_INFINITY, performance.now());
}
