import { EventEmitter } from 'node:events';
import { distance } from '@common/geometry/point';
import { boundsOfPoints } from '@common/geometry/rect';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import { minimumMove, samplingIntervalMs } from './pointerSampling';

const minimumPathLength = 80;
const minimumPointCount = 8;
const minimumBoxSide = 20;
const trailIntervalMs = 33;

export interface LassoPath {
  points: GlobalPoint[];
  /** The smallest box around the points. */
  bounds: GlobalRect;
  /** The display on which the lasso began. */
  displayBounds: GlobalRect;
}

/** Follows the pointer while the shortcut is held, to see whether the user circles what they are asking about. */
export class LassoTracker extends EventEmitter<{ trail: [points: GlobalPoint[], displayBounds: GlobalRect] }> {
  private points: GlobalPoint[] = [];
  private pathLength = 0;
  private displayBounds: GlobalRect | null = null;
  private readonly samplingTimer = new Timer();
  private lastTrailAt = 0;

  get isTracking(): boolean {
    return this.samplingTimer.isRunning;
  }

  start(): void {
    if (this.isTracking) return;
    this.points = [];
    this.pathLength = 0;
    this.displayBounds = null;
    this.samplingTimer.repeat(samplingIntervalMs, () => this.sample());
  }

  /** The stroke need not be closed; null when it is too short or too flat to be a lasso. */
  stop(): LassoPath | null {
    this.samplingTimer.stop();
    const { points, displayBounds } = this;
    if (!displayBounds || points.length < minimumPointCount || this.pathLength < minimumPathLength) return null;
    const bounds = boundsOfPoints(points);
    return Math.min(bounds.width, bounds.height) < minimumBoxSide ? null : { points, bounds, displayBounds };
  }

  private sample(): void {
    const { displays } = desktop();
    const point = displays.cursorPoint();
    this.displayBounds ??= displays.nearestPoint(point).bounds;

    const last = this.points.at(-1);
    const step = distance(last ?? point, point);
    if (last && step < minimumMove) return;
    this.pathLength += step;
    this.points.push(point);

    if (this.pathLength < minimumPathLength || Date.now() - this.lastTrailAt < trailIntervalMs) return;
    this.lastTrailAt = Date.now();
    this.emit('trail', [...this.points], this.displayBounds);
  }
}
