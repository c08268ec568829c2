/*
 * Samples the pointer on a timer, keeps the moves of the last 1.8 seconds and has their shape
 * judged after each new one. A round enough path first charges, with growing progress, and then
 * summons; a pause, a mouse button or a lost shape cancels the charge. Listeners thus see charging
 * end in either summoned or chargingCancelled. The button state comes from the input hook's
 * events, which are followed from construction on, whether or not sampling runs.
 */
import { EventEmitter } from 'node:events';
import { distance } from '@common/geometry/point';
import type { GlobalPoint } from '@common/geometry/spaces';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import { analyzePortalGesture } from './analyzePortalGesture';
import { minimumMove, samplingIntervalMs } from './pointerSampling';

const gestureWindowMs = 1800;
const pauseResetMs = 260;
const cooldownAfterSummonMs = 1500;
const chargingSweepRadians = 0.9 * Math.PI;
/**
 * One and three quarter turns, which have to fit in the gesture window: anything slower than about
 * one turn a second loses its oldest samples before it gets there.
 */
const completionSweepRadians = 3.5 * Math.PI;
const minimumSampleCount = 8;
const recentPointCount = 6;
/** So that a new circle can begin where the failed one ended. */
const samplesKeptAfterCancel = 4;

export interface PortalCircle {
  center: GlobalPoint;
  radius: number;
}

export interface PortalCharge extends PortalCircle {
  recentPoints: GlobalPoint[];
  /** From 0, when the charge first shows, to 1. */
  progress: number;
}

interface Sample extends GlobalPoint {
  timeMs: number;
}

/** Watches for quick circles drawn with no button held, which summon Pavu into open conversation. */
export class PortalGestureDetector extends EventEmitter<{
  charging: [PortalCharge];
  chargingCancelled: [];
  summoned: [PortalCircle];
}> {
  private samples: Sample[] = [];
  private readonly samplingTimer = new Timer();
  private isMouseButtonHeld = false;
  private isCharging = false;
  private cooldownUntilMs = 0;

  constructor() {
    super();
    const { events } = desktop().inputHook;
    events.on('mousedown', () => {
      this.isMouseButtonHeld = true;
      this.reset();
    });
    events.on('mouseup', () => {
      this.isMouseButtonHeld = false;
    });
  }

  start(): void {
    if (!this.samplingTimer.isRunning) this.samplingTimer.repeat(samplingIntervalMs, () => this.sample());
  }

  stop(): void {
    this.samplingTimer.stop();
    this.reset();
  }

  private sample(): void {
    const now = Date.now();
    if (now < this.cooldownUntilMs || this.isMouseButtonHeld) return;

    const point = desktop().displays.cursorPoint();
    const last = this.samples.at(-1);
    // A resting pointer adds no sample, so the last one keeps its time and the pause is measured
    // from the last real move.
    if (last && distance(last, point) <= minimumMove) {
      if (now - last.timeMs > pauseResetMs) this.reset();
      return;
    }
    this.samples = [...this.samples.filter(({ timeMs }) => now - timeMs <= gestureWindowMs), { ...point, timeMs: now }];
    if (this.samples.length >= minimumSampleCount) this.judge(now);
  }

  private judge(now: number): void {
    const { center, meanRadius: radius, sweepRadians, isCircleShaped } = analyzePortalGesture(this.samples);
    if (!isCircleShaped || sweepRadians < chargingSweepRadians) {
      // Without a charge the samples stay and simply age out of the window, so a path that is not
      // round yet can still become so.
      if (this.isCharging) this.reset(this.samples.slice(-samplesKeptAfterCancel));
    } else if (sweepRadians >= completionSweepRadians) {
      // Cleared by hand and not through reset, which would announce a cancelled charge just before
      // the summons.
      this.isCharging = false;
      this.samples = [];
      this.cooldownUntilMs = now + cooldownAfterSummonMs;
      this.emit('summoned', { center, radius });
    } else {
      this.isCharging = true;
      const recentPoints = this.samples.slice(-recentPointCount).map(({ x, y }) => ({ x, y }));
      // Half-way is 2.2π: (2.2 - 0.9) / (3.5 - 0.9) = 0.5. The completion check above keeps it
      // below 1.
      const progress = (sweepRadians - chargingSweepRadians) / (completionSweepRadians - chargingSweepRadians);
      this.emit('charging', { recentPoints, center, radius, progress });
    }
  }

  private reset(keptSamples: Sample[] = []): void {
    this.samples = keptSamples;
    // Resets are frequent while nothing is charging, and listeners should not hear of those.
    if (!this.isCharging) return;
    this.isCharging = false;
    this.emit('chargingCancelled');
  }
}
