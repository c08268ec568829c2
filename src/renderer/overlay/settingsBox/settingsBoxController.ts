/*
 * Carries the settings box from a request to open until it has folded away again. Events set the
 * target and start or turn an animation, which `step` advances and draws, while the view store
 * tells the page which parts of the box to show. The orb's opacity comes from the same frame as
 * the picture, so that the drawn mother and the real orb change places together. Timers cover the
 * two waits outside the animation: the content's fade before a fold and the settling after an
 * opening.
 */
import type { ControlCenterRoute } from '@common/controlCenter/route';
import { containsPoint } from '@common/geometry/rect';
import type { DisplayPoint, DisplayRect } from '@common/geometry/spaces';
import { clamp } from '@common/numbers';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import { prefersReducedMotion } from '@renderer/shared/hooks/useReducedMotion';
import { sendOverlayAction } from '@renderer/shared/pavuBridge';
import { createStore } from 'zustand/vanilla';
import { takePendingControlCenterRoute } from '../controlCenter/pendingRoute';
import type { OverlayPage } from '../page/overlayPage';
import { axisToward, planSettingsBox } from './boxPlacement';
import type { CellDivisionRenderer } from './division/cellDivisionRenderer';
import { divisionRegionFor } from './division/frames';
import { orbLookOf } from './orbLook';
import { loadRememberedOffset, saveRememberedOffset } from './rememberedOffset';
import { SettingsBoxAnimation } from './settingsBoxAnimation';

/**
 * The drawn daughter is fully glass from a progress of 0.96, so the page's own background takes
 * over just after that.
 */
const backgroundRevealProgress = 0.965;
const contentRevealProgress = 0.985;
const contentFadeOutMs = 160;
const contentSettleMs = 520;
/** After a stall the animation goes on from where it was. */
const maximumFrameStepMs = 64;

export type DivisionPicture = Pick<CellDivisionRenderer, 'isAvailable' | 'setRegion' | 'render' | 'clear' | 'dispose'>;

interface SettingsBoxView {
  /** Null until the first opening. */
  boxRect: DisplayRect | null;
  scale: number;
  hasDivision: boolean;
  isBackgroundVisible: boolean;
  isContentVisible: boolean;
  route: ControlCenterRoute | undefined;
  /**
   * Rises with each request, so that asking for the same route again still counts as a change.
   */
  routeNonce: number;
}

/** Opens and folds the box as the main process asks, and decides what of it shows when. */
export class SettingsBoxController {
  readonly view = createStore<SettingsBoxView>(() => ({
    boxRect: null,
    scale: 1,
    hasDivision: true,
    isBackgroundVisible: false,
    isContentVisible: false,
    route: undefined,
    routeNonce: 0,
  }));
  /** Set by the request to open and cleared by the request to close, however far the animation has come. */
  isTargetOpen = false;
  private animation: SettingsBoxAnimation | null = null;
  private picture: DivisionPicture | null = null;
  private lastFrameMs = 0;
  private foldTimer: ReturnType<typeof setTimeout> | undefined;
  private settleTimer: ReturnType<typeof setTimeout> | undefined;

  /** The picture is made at the first opening, so that an overlay that appears for one answer builds no shader. */
  constructor(
    private readonly page: Pick<OverlayPage, 'display' | 'view' | 'orb'>,
    private readonly createPicture: () => DivisionPicture | null,
  ) {}

  /** Where the window takes the mouse, from the request to open until the request to close. */
  private get interactiveRect(): DisplayRect | null {
    return this.isTargetOpen && this.animation ? this.animation.plan.boxRect : null;
  }

  /** Where the box stands once it is fully open and may be dragged. */
  get restingRect(): DisplayRect | null {
    // The phase is still `open` while the content fades out for a close, but the target is cleared
    // by then, so this is null too.
    return this.animation?.phase === 'open' ? this.interactiveRect : null;
  }

  hitTest(point: DisplayPoint): boolean {
    return this.interactiveRect !== null && containsPoint(this.interactiveRect, point);
  }

  handleEvent(event: OverlayEvent): void {
    if (event.type === 'openSettingsBox' && event.displayKey === this.page.display.key) {
      // Taken only once the display matches, so that a request for another display does not use up
      // the parked route.
      const route = takePendingControlCenterRoute() ?? event.route;
      // A repeated request without a route leaves an open box on its route, whereas a fresh
      // opening without one resets it to undefined.
      if (route || !this.isTargetOpen) this.requestRoute(route);
      this.openBox();
    } else if (event.type === 'navigateControlCenter' && this.isTargetOpen) {
      this.requestRoute(event.route);
    } else if (event.type === 'closeSettingsBox' && this.isTargetOpen) {
      this.closeBox();
    }
  }

  step(frameTimeMs: number): void {
    const { animation } = this;
    const stepMs = clamp(frameTimeMs - this.lastFrameMs, 0, maximumFrameStepMs);
    // Updated even at rest, so that the first step of a new movement covers one frame and not the
    // whole pause.
    this.lastFrameMs = frameTimeMs;
    if (!animation?.isMoving) return;

    // Read before advancing, because the step that reaches `open` still has to reveal the content
    // and start the settle timer. Later steps that only finish a hand-over must not start that
    // timer again.
    const wasOpening = animation.phase === 'opening';
    animation.advance(stepMs);
    if (animation.phase === 'closed') {
      this.finishFold();
      return;
    }
    // The opening can run on while the content already fades for a close, say from 0.99, and must
    // not bring the content back.
    if (wasOpening && this.isTargetOpen) this.reveal(animation);
    this.draw(animation, stepMs);
  }

  /** Where the user has dropped the box. */
  moveTo(boxRect: DisplayRect): void {
    const { animation } = this;
    if (!animation) return;
    const orb = this.page.orb.motion.position;
    animation.plan = { ...animation.plan, boxRect };
    // With the orb at 1394, 594, a box dropped at 422, 264 is remembered as -972, -330, so the
    // place follows the orb.
    saveRememberedOffset({ x: boxRect.x - orb.x, y: boxRect.y - orb.y });
    this.view.setState({ boxRect });
    this.aimAndDraw(animation);
  }

  dispose(): void {
    clearTimeout(this.foldTimer);
    clearTimeout(this.settleTimer);
    this.picture?.dispose();
    this.picture = null;
  }

  private requestRoute(route: ControlCenterRoute | undefined): void {
    this.view.setState(({ routeNonce }) => ({ route, routeNonce: routeNonce + 1 }));
  }

  private openBox(): void {
    this.isTargetOpen = true;
    clearTimeout(this.foldTimer);
    this.animation ??= this.beginCycle();
    if (this.animation.phase === 'closing') this.animation.reopen();
    // Still open means that the request came before any fold began, so no opening step will follow
    // to bring the content and the settle timer back.
    if (this.animation.phase === 'open') this.reveal(this.animation);
    this.aimAndDraw(this.animation);
  }

  private beginCycle(): SettingsBoxAnimation {
    const { orb, display, view } = this.page;
    const plan = planSettingsBox(orb.motion.position, display.workArea, loadRememberedOffset());
    this.picture ??= this.createPicture();
    this.view.setState({ boxRect: plan.boxRect, scale: plan.scale, hasDivision: this.picture?.isAvailable ?? false });
    view.setState({ isSettingsBoxShown: true });
    return new SettingsBoxAnimation(plan, prefersReducedMotion());
  }

  private reveal({ openProgress, phase }: SettingsBoxAnimation): void {
    const { isBackgroundVisible, isContentVisible } = this.view.getState();
    if (!isBackgroundVisible && openProgress >= backgroundRevealProgress) {
      this.view.setState({ isBackgroundVisible: true });
    }
    if (!isContentVisible && openProgress >= contentRevealProgress) this.view.setState({ isContentVisible: true });
    if (phase !== 'open') return;

    clearTimeout(this.settleTimer);
    this.settleTimer = setTimeout(() => {
      this.page.view.setState({ isSettingsBoxSettled: true });
      sendOverlayAction({ type: 'settingsBoxSettled' });
    }, contentSettleMs);
  }

  private closeBox(): void {
    // Read before it is cleared below, since it decides whether there is a fade to wait for.
    const { isContentVisible } = this.view.getState();
    this.isTargetOpen = false;
    clearTimeout(this.settleTimer);
    this.page.view.setState({ isSettingsBoxSettled: false });
    this.view.setState({ isContentVisible: false });
    if (isContentVisible) this.foldTimer = setTimeout(() => this.fold(), contentFadeOutMs);
    else this.fold();
  }

  private fold(): void {
    if (!this.animation) return;
    this.view.setState({ isBackgroundVisible: false });
    this.animation.fold();
    // Draws the first frame of the fold right away, so that the canvas shows the box as the page's
    // background goes.
    this.aimAndDraw(this.animation);
  }

  private finishFold(): void {
    this.animation = null;
    this.picture?.clear();
    // The step that ends the fold draws no frame, and the one before it may have left the orb
    // partly transparent.
    this.page.orb.orbOpacity = 1;
    this.page.view.setState({ isSettingsBoxShown: false });
    sendOverlayAction({ type: 'settingsBoxClosed' });
  }

  /** The orb may have moved since the box was planned. */
  private aimAndDraw(animation: SettingsBoxAnimation): void {
    const orb = this.page.orb.motion.position;
    animation.plan = { ...animation.plan, axis: axisToward(animation.plan.boxRect, orb) };
    this.picture?.setRegion(divisionRegionFor(animation.plan, orb));
    // With a step of 0 this redraw stays out of the motion that a reversal carries on from.
    this.draw(animation, 0);
  }

  private draw(animation: SettingsBoxAnimation, stepMs: number): void {
    const { orb } = this.page;
    const frame = animation.frameNow(orbLookOf(orb), stepMs);
    this.picture?.render(frame, orb.look);
    // With no mother to stand in for it, the orb has to stay.
    orb.orbOpacity = this.picture?.isAvailable ? frame.orbOpacity : 1;
  }
}
