/*
 * Runs the row of small orbs on the overlay page. Changes in the companion store feed
 * `row.follow`, and each page frame steps the row, finds what is under the pointer and draws. The
 * result reaches React through the `view` store, and a click is sent out as an overlay action.
 * `start` connects all of this, and the function it returns undoes it.
 */
import type { DisplayPoint } from '@common/geometry/spaces';
import { lerp } from '@common/numbers';
import type { AgentSummary } from '@common/sparks/agentsState';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { prefersReducedMotion } from '@renderer/shared/hooks/useReducedMotion';
import { sendOverlayAction } from '@renderer/shared/pavuBridge';
import { shallow } from 'zustand/shallow';
import { createStore } from 'zustand/vanilla';
import type { OverlayPage } from '../page/overlayPage';
import { reachesOrbs } from '../page/overlayPointer';
import { hasRoomAroundOrb } from '../page/overlayView';
import { DaughterOrbRenderer } from './daughterOrbRenderer';
import { DaughterRow, type DaughterTarget } from './daughterRow';

const motherCoreRadius = 20;
/** A fusion's neck ends a little inside the orb's own edge, where the orb hides it. */
const neckEndRadius = 0.8 * motherCoreRadius;
const opacityEasing = 0.18;
/**
 * Easing only approaches 0, so this cutoff ends the fade. At 0.18 a frame, a fall from 1 passes it
 * after 28 frames.
 */
const leastOpacity = 0.004;

const currentSummaries = (): AgentSummary[] => useCompanionStore.getState().companionState?.agents.summaries ?? [];

interface DaughterView {
  /** How many daughters the pill stands for; 0 without a pill. */
  pillCount: number;
  isHovered: boolean;
  /** It outlasts the hover, so that the tooltip keeps its words while it fades. */
  lastHovered: DaughterTarget | null;
}

/** Ties the row of daughters to the page: its state, its frames, its pointer and a canvas. */
export class DaughterLayer {
  readonly view = createStore<DaughterView>(() => ({ pillCount: 0, isHovered: false, lastHovered: null }));
  readonly row: DaughterRow;
  private renderer: DaughterOrbRenderer | null = null;
  private opacity: number;
  /**
   * What the last pointerdown hit, held until the pointer is released.
   */
  private pressed: DaughterTarget | null = null;

  constructor(private readonly page: OverlayPage) {
    this.row = new DaughterRow(currentSummaries(), page.view.getState().homePosition, performance.now());
    // Starting at the target value avoids a fade when the layer is created.
    this.opacity = Number(this.isVisible);
  }

  private get isVisible(): boolean {
    return hasRoomAroundOrb(this.page.view.getState());
  }

  /** Returns the function that stops the layer. */
  start(canvas: HTMLCanvasElement): () => void {
    const { page, row } = this;
    // One abort removes both window listeners.
    const running = new AbortController();
    const { signal } = running;
    window.addEventListener('pointerdown', (event) => this.handlePress(event), { signal });
    window.addEventListener('pointerup', (event) => this.handleRelease(event), { signal });
    // Each entry is a release function, and stopping the layer calls them all.
    const releases = [
      useCompanionStore.subscribe(() => row.follow(currentSummaries(), page.orb.motion.position, performance.now())),
      page.onFrame((nowMs) => this.frame(nowMs, canvas)),
      page.mouseClaims.add({
        // While the row is hidden, `hitTest` gives null, so no point is claimed for it even though
        // the daughters still have positions.
        hitTest: (point) => this.hitTest(point) !== null,
        yieldsWhileActing: true,
        hasHandCursor: true,
      }),
    ];

    return () => {
      running.abort();
      for (const release of releases) release();
      // Frames no longer update the pulse after the stop, so a swell in progress would stay on the
      // orb.
      page.orb.mergePulse = 0;
      this.renderer?.dispose();
      this.renderer = null;
    };
  }

  private hitTest(point: DisplayPoint): DaughterTarget | null {
    return this.isVisible ? this.row.hitTest(point) : null;
  }

  private handlePress(event: PointerEvent): void {
    this.pressed = reachesOrbs(event) ? this.hitTest({ x: event.clientX, y: event.clientY }) : null;
  }

  private handleRelease({ clientX, clientY }: PointerEvent): void {
    const { pressed } = this;
    this.pressed = null;
    // Press and release must hit the same target, compared by identity. Sliding from one daughter
    // to another, or off the row, therefore does nothing.
    if (!pressed || pressed !== this.hitTest({ x: clientX, y: clientY })) return;
    sendOverlayAction(
      pressed === 'more' ? { type: 'toggleSettingsBox' } : { type: 'openAgent', agentId: pressed.spark.id },
    );
  }

  private frame(nowMs: number, canvas: HTMLCanvasElement): void {
    const { row } = this;
    const { orb, display, pointer, view } = this.page;
    const { homePosition } = view.getState();
    const surroundings = { nowMs, mother: orb.motion.position, isReducedMotion: prefersReducedMotion() };
    // The row steps first, so that the pulse, the hit test and the drawing below use this frame's
    // positions.
    row.step(surroundings, homePosition, display);
    orb.mergePulse = row.mergePulse;
    this.opacity = lerp(this.opacity, Number(this.isVisible), opacityEasing);

    // Hover is tested each frame rather than on pointer moves, because a daughter can glide under
    // a resting pointer.
    const hovered = this.hitTest(pointer.position);
    this.publish(hovered);

    const drawn = this.opacity < leastOpacity ? [] : row.daughters.filter(({ isDrawn }) => isDrawn);
    // The renderer is made for the first frame that has something to draw. From then on `render`
    // also gets empty lists, which it needs in order to clear the canvas.
    if (drawn.length > 0) this.renderer ??= new DaughterOrbRenderer(canvas);
    this.renderer?.render(
      drawn.map((daughter, order) => daughter.drawing(surroundings, order, this.opacity, daughter === hovered)),
      { ...orb.motion.position, radius: neckEndRadius * orb.motion.flightScale * orb.look.scale },
      homePosition,
    );
  }

  private publish(hovered: DaughterTarget | null): void {
    const current = this.view.getState();
    const next = {
      pillCount: this.row.pill?.count ?? 0,
      isHovered: hovered !== null,
      lastHovered: hovered ?? current.lastHovered,
    };
    // `next` is a new object each frame. Without the comparison, every frame would notify the
    // store's subscribers and render the React tree again.
    if (!shallow(current, next)) this.view.setState(next);
  }
}
