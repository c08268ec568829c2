/*
 * Turns elapsed time into the frames of one cycle of the box, either as a cell division or, under
 * reduced motion, as a plain fade. `advance` moves the clock and the phase, and `frameNow` asks
 * the chosen choreography for the frame at that clock. The last frames drawn are kept, so that
 * `reopen` and `fold` can blend from what is on screen instead of jumping into the other
 * direction.
 */
import type { SettingsBoxPlan } from './boxPlacement';
import {
  type CellDivisionFrame,
  closingFrameAt,
  divisionFrameAt,
  type OrbLook,
  reducedMotionFrameAt,
} from './division/frames';
import { blendHandOver, type FrameMotion, isHandOverDone } from './division/handOver';
import {
  closingDurationMs,
  closingMsForOpeningProgress,
  openDurationMs,
  openingProgressForClosingMs,
} from './division/poses';

const reducedMotionDurationMs = 180;

interface Choreography {
  openingMs: number;
  closingMs: number;
  openingFrame: typeof divisionFrameAt;
  closingFrame: typeof closingFrameAt;
  closingMsAt(progress: number): number;
  progressAt(closingMs: number): number;
}

const division: Choreography = {
  openingMs: openDurationMs,
  closingMs: closingDurationMs,
  openingFrame: divisionFrameAt,
  closingFrame: closingFrameAt,
  closingMsAt: closingMsForOpeningProgress,
  progressAt: openingProgressForClosingMs,
};

const fade: Choreography = {
  openingMs: reducedMotionDurationMs,
  closingMs: reducedMotionDurationMs,
  openingFrame: reducedMotionFrameAt,
  closingFrame: (closingMs, plan, orbLook) => reducedMotionFrameAt(fade.progressAt(closingMs), plan, orbLook),
  // A box a quarter open, at 0.25, folds from 135 of the 180 ms, and `progressAt(135)` gives 0.25
  // back, so a reversal keeps the opacity.
  closingMsAt: (progress) => (1 - progress) * reducedMotionDurationMs,
  progressAt: (closingMs) => Math.max(0, 1 - closingMs / reducedMotionDurationMs),
};

/** The clock of one cycle of the box, from its first opening frame until it has folded away. */
export class SettingsBoxAnimation {
  phase: 'opening' | 'open' | 'closing' | 'closed' = 'opening';
  openProgress = 0;
  private closingMs = 0;
  private readonly choreography: Choreography;
  private motion: FrameMotion | null = null;
  private handOver: { from: FrameMotion; elapsedMs: number } | null = null;

  constructor(
    public plan: SettingsBoxPlan,
    isReducedMotion: boolean,
  ) {
    this.choreography = isReducedMotion ? fade : division;
  }

  /**
   * A hand-over can outlast the opening: reopened at 0.95, the division has 135 ms to go but the
   * blend takes 380 ms, so an open box may still need stepping.
   */
  get isMoving(): boolean {
    return this.phase !== 'open' || this.handOver !== null;
  }

  /** Turns a closing around at the matching moment of the opening. */
  reopen(): void {
    this.openProgress = this.choreography.progressAt(this.closingMs);
    this.phase = 'opening';
    this.startHandOver();
  }

  fold(): void {
    this.closingMs = this.choreography.closingMsAt(this.openProgress);
    // Has to be asked before the phase becomes `closing`, which itself counts as moving. A box at
    // rest has no motion to carry on.
    if (this.isMoving) this.startHandOver();
    this.phase = 'closing';
  }

  advance(stepMs: number): void {
    if (this.phase === 'opening') {
      this.openProgress = Math.min(1, this.openProgress + stepMs / this.choreography.openingMs);
      if (this.openProgress === 1) this.phase = 'open';
    } else if (this.phase === 'closing') {
      this.closingMs += stepMs;
      if (this.closingMs >= this.choreography.closingMs) this.phase = 'closed';
    }
    if (!this.handOver) return;
    this.handOver.elapsedMs += stepMs;
    if (isHandOverDone(this.handOver.elapsedMs)) this.handOver = null;
  }

  /** The frame to draw; `stepMs` is how far the clock has advanced since the last one. */
  frameNow(orbLook: OrbLook, stepMs: number): CellDivisionFrame {
    const { choreography, plan, handOver, motion } = this;
    const target =
      this.phase === 'closing'
        ? choreography.closingFrame(this.closingMs, plan, orbLook)
        : choreography.openingFrame(this.openProgress, plan, orbLook);
    const frame = handOver ? blendHandOver(target, handOver.from, handOver.elapsedMs) : target;
    // Records the blended frame, so that a second reversal starts from what was really drawn. A
    // redraw with no time passed is left out, because `blendHandOver` divides by `stepMs`.
    if (stepMs > 0) this.motion = { frame, previous: motion?.frame ?? frame, stepMs };
    return frame;
  }

  private startHandOver(): void {
    // Stays null when no timed frame has been drawn yet; the new direction then shows unblended.
    this.handOver = this.motion && { from: this.motion, elapsedMs: 0 };
  }
}
