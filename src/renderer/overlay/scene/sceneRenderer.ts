/*
 * Runs the frame loop that joins the model, the camera and the painter. `resize`, `update`, a
 * double click and the camera's own events change state and call `wake`, which starts the loop if
 * it is at rest. Each `tick` steps the model and then the camera, decides from both whether
 * another frame is due, and draws and reports. When nothing moves, the loop stops after one last
 * sharp frame, and a timer may wake it later for the turntable.
 */
import { secondMs } from '@common/durations';
import type { Size } from '@common/geometry/rect';
import type { FadeTimes, Reveals } from '../drawing/timeline';
import { type FrameInfo, frameInfo } from './frameInfo';
import type { ModelExtent } from './model/modelExtent';
import { layersOf } from './model/overdraw';
import type { PartItem, PartView } from './model/partView';
import { SceneModel } from './model/sceneModel';
import { ratioFor } from './painting/pixelRatio';
import { ScenePainter } from './painting/scenePainter';
import { type InteractionPhase, SceneCamera, type StageMargins } from './sceneCamera';
import type { SceneEffects } from './sceneEffects';

interface RendererOptions {
  onFrame(info: FrameInfo): void;
  onInteraction(phase: InteractionPhase): void;
  marginsFor(labels: string[]): StageMargins;
  isReducedMotion: boolean;
  /** The model stands on a light backdrop: a card, or a light part of the screen. */
  isOnPaper: boolean;
}

const turntableDelayMs = 1800;
const ambientFrameMs = 32;
const ambientAfterBuildMs = 4000;
const maximumStepMs = 50;
const bobShare = 0.012;
const bobMsPerRadian = 900;

/**
 * Draws one scene on one canvas, only while something in it changes. Without a graphics processor it draws nothing
 * and holds still, but goes on reporting where the labels belong.
 */
export class SceneRenderer {
  private readonly painter: ScenePainter | null;
  private readonly model: SceneModel;
  private readonly view: SceneCamera;
  /**
   * Set for reduced motion or a missing painter. It also keeps the turntable from ever starting.
   */
  private readonly isStill: boolean;
  private extent: ModelExtent | null = null;
  private size: Size = { width: 1, height: 1 };
  private layers = 1;
  private deviceRatio = 1;
  /**
   * The ratio last applied. `ratioFor` gives a positive number, so 0 makes the next render apply
   * its ratio whatever it is.
   */
  private renderRatio = 0;
  private lastRenderMs = 0;
  private lastTimeMs = 0;
  /** The pending or running frame step; 0 while the loop is stopped. */
  private frame = 0;
  private turntableTimer: ReturnType<typeof setTimeout> | undefined;
  private isDisposed = false;

  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly options: RendererOptions,
  ) {
    const { isOnPaper, isReducedMotion, onInteraction } = options;
    this.painter = ScenePainter.create(canvas, isOnPaper);
    this.isStill = isReducedMotion || !this.painter;
    this.model = new SceneModel({ environment: this.painter?.environment ?? null, isOnPaper }, this.isStill);
    this.painter?.show(this.model);
    this.view = new SceneCamera(canvas, { onInteraction, onChange: () => this.wake() });
    // `resetView` is a field holding an arrow function, so `dispose` can remove the very same
    // listener.
    canvas.addEventListener('dblclick', this.resetView);
  }

  get canDraw(): boolean {
    return this.painter !== null;
  }

  resize(width: number, height: number, pixelRatio: number): void {
    // At least one point each way, as the camera's aspect and the pixel budget both divide by
    // these.
    this.size = { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) };
    this.deviceRatio = pixelRatio;
    // The size can change while the ratio stays the same, and the drawing buffer must still be set
    // anew.
    this.renderRatio = 0;
    this.view.resize(this.size);
    this.wake();
  }

  update(parts: readonly PartItem[], reveals: Reveals, fadingSince: FadeTimes, effects: SceneEffects): void {
    this.model.update(parts, reveals, fadingSince, effects);
    this.measureAndFrame();
    this.wake();
  }

  wake(): void {
    // During a tick `frame` still holds the running step, so a camera change raised by that step
    // does not request a second frame.
    if (this.frame !== 0 || this.isDisposed) return;
    // Time spent at rest must not count as elapsed in the first step.
    this.lastTimeMs = performance.now();
    this.frame = requestAnimationFrame(this.tick);
  }

  dispose(): void {
    // Set first, so that a late `wake` cannot start the loop again.
    this.isDisposed = true;
    cancelAnimationFrame(this.frame);
    clearTimeout(this.turntableTimer);
    this.canvas.removeEventListener('dblclick', this.resetView);
    this.view.dispose();
    this.model.dispose();
    this.painter?.dispose();
  }

  /**
   * This also clears `hasUserMoved`, so the turntable may turn again, at once if its start time
   * has passed.
   */
  private readonly resetView = (): void => {
    this.view.resetView();
    this.wake();
  };

  private measureAndFrame(): void {
    const extent = this.model.measure();
    // With nothing to measure, the last framing, layer count and shadow stay as they were.
    if (!extent) return;
    this.view.frame(extent, this.options.marginsFor(this.model.labels));
    // Before the first parts there was nothing to look at, and so nothing to ease away from.
    if (!this.extent) this.view.jumpToGoal();
    this.extent = extent;
    this.layers = layersOf(this.model.views, extent.radius);
    this.painter?.shadow.placeUnder(extent.frameBox);
  }

  /** `null` when the model will not turn by itself. */
  private get turntableStartMs(): number | null {
    const { buildEndMs } = this.model;
    return buildEndMs === 0 || this.isStill || this.view.hasUserMoved ? null : buildEndMs + turntableDelayMs;
  }

  private readonly tick = (): void => {
    const now = performance.now();
    // After a long gap the camera moves on by 50 ms at most, so it does not leap: a 400 ms stall
    // counts as 0.05 s.
    const elapsedSeconds = Math.min(maximumStepMs, now - this.lastTimeMs) / secondMs;
    this.lastTimeMs = now;

    const { framingRadius } = this.view;
    const step = this.model.step(now, framingRadius);
    const isTurntableOn = now >= (this.turntableStartMs ?? Number.POSITIVE_INFINITY);
    // A slow bob, with a full cycle of about 5.7 s. For a framing radius of 1.6 it reaches about
    // 0.019 up and down.
    if (isTurntableOn) this.model.setHeight(Math.sin(now / bobMsPerRadian) * framingRadius * bobShare);
    const isCameraMoving = this.view.step(elapsedSeconds, isTurntableOn);

    const isEssential = step.isMoving || isCameraMoving || this.view.isUserControlling;
    const isLive = isEssential || step.isAmbient || isTurntableOn;
    // Only ambient motion or the turntable is left, and the build ended over 4 s ago. Such a model
    // is drawn at the still ratio but less often, while before that each frame is drawn at the
    // lower moving ratio.
    const isSettled = isLive && !isEssential && now > this.model.buildEndMs + ambientAfterBuildMs;
    // The loop is marked as stopped before the frame is reported, so that a wake in answer to it is not lost.
    this.frame = isLive ? requestAnimationFrame(this.tick) : 0;
    // When the loop is about to stop, `isSettled` is false, so the last frame is never skipped and
    // gets the still ratio.
    if (!isSettled || now - this.lastRenderMs >= ambientFrameMs) this.render(now, isLive && !isSettled, step.active);
    if (!isLive) this.wakeForTurntable(now);
  };

  private wakeForTurntable(now: number): void {
    clearTimeout(this.turntableTimer);
    const startMs = this.turntableStartMs;
    // A model built at 1000 ms that comes to rest at 1400 ms is woken after another 1400 ms, at
    // 2800 ms.
    if (startMs !== null) this.turntableTimer = setTimeout(() => this.wake(), startMs - now);
  }

  private render(now: number, isMoving: boolean, active: PartView | null): void {
    const { model, extent, size } = this;
    const { camera } = this.view;
    const ratio = ratioFor(size, this.deviceRatio, isMoving, this.layers);
    // Setting the buffer size empties the canvas, so it is done only on a change and right before
    // drawing.
    if (ratio !== this.renderRatio) this.painter?.applyRatio(size, ratio);
    this.renderRatio = ratio;
    this.lastRenderMs = now;
    // Drawing brings the model's world matrices up to date. Without a painter that is done by
    // hand, before `frameInfo` works from the model.
    if (this.painter) this.painter.render(camera);
    else model.updateMatrices();
    this.options.onFrame(frameInfo({ model, extent, active, camera, size, now }));
  }
}
