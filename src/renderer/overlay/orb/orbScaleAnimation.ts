import { arch } from '@common/easing';
import { clamp01, lerp } from '@common/numbers';

export interface ScaleChange {
  to: number;
  durationMs: number;
  delayMs?: number;
  /** How far a growing orb swells past its path on the way. */
  overshoot?: number;
}

const defaultOvershoot = 0.18;

/** Grows the orb in or shrinks it away. */
export class OrbScaleAnimation {
  private readonly startTimeMs: number;

  constructor(
    private readonly from: number,
    private readonly change: ScaleChange,
  ) {
    this.startTimeMs = performance.now() + (change.delayMs ?? 0);
  }

  scaleAt(frameTimeMs: number): number {
    const { to, durationMs, overshoot = defaultOvershoot } = this.change;
    const progress = clamp01((frameTimeMs - this.startTimeMs) / durationMs);
    const swell = to > this.from ? overshoot * arch(progress) : 0;
    return progress === 1 ? to : lerp(this.from, to, progress) * (1 + swell);
  }
}
