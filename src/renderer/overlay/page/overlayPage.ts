import type { OverlayInitInfo } from '@common/overlay/overlayEvent';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { onEveryFrame } from '@renderer/shared/dom/animationFrames';
import { sendOverlayAction } from '@renderer/shared/pavuBridge';
import { CanvasMarks } from '../canvas/canvasMarks';
import { OrbGrip } from '../orb/orbGrip';
import { OverlayOrb } from '../orb/overlayOrb';
import { playWelcome } from '../orb/welcome';
import { FirePortalRenderer } from '../portal/firePortalRenderer';
import { MouseClaims } from './mouseClaims';
import { type OverlayDisplay, overlayDisplayFor } from './overlayDisplay';
import { createOverlayEventRouter } from './overlayEventRouter';
import { OverlayPointer } from './overlayPointer';
import { createOverlayView, isFadingOut, type OverlayViewStore, orbPlacementOn, updatePlacement } from './overlayView';

type FrameListener = (frameTimeMs: number) => void;

const currentState = () => useCompanionStore.getState().companionState;

/** All that lives as long as one display's overlay and changes too fast for React, and the frame loop that moves it. */
export class OverlayPage {
  readonly display: OverlayDisplay;
  readonly view: OverlayViewStore;
  readonly orb: OverlayOrb;
  readonly pointer: OverlayPointer;
  readonly marks = new CanvasMarks();
  readonly firePortal = new FirePortalRenderer();
  readonly mouseClaims = new MouseClaims((isInteractive) =>
    sendOverlayAction({ type: 'setMouseInteractive', isInteractive }),
  );
  private readonly grip: OrbGrip;
  private readonly hasWelcome: boolean;
  private readonly frameListeners = new Set<FrameListener>();

  constructor(initInfo: OverlayInitInfo) {
    this.display = overlayDisplayFor(initInfo);
    this.view = createOverlayView(orbPlacementOn(this.display, currentState()));
    this.orb = new OverlayOrb(this.view);
    this.grip = new OrbGrip(this.orb, this.display, sendOverlayAction);
    this.pointer = new OverlayPointer(this.grip);

    // Only the orb that will grow in starts out of sight; on the other displays it must be whole when it moves there.
    this.hasWelcome = initInfo.isFirstAppearance && this.view.getState().isHome;
    if (this.hasWelcome) this.orb.look.scale = 0;
  }

  /** Call once the surfaces have subscribed to their events. Returns the function that stops the page. */
  start(): () => void {
    const running = new AbortController();
    const { signal } = running;
    const releases = [
      useCompanionStore.subscribe(() => this.followState()),
      pavu.onOverlayEvent(createOverlayEventRouter(this, signal)),
      pavu.onOverlayFadeOut((fadeOutDurationMs) => this.view.setState({ fadeOutDurationMs })),
      this.mouseClaims.add({
        hitTest: (point) => this.orb.isPointOverOrb(point),
        yieldsWhileActing: true,
        hasHandCursor: true,
      }),
      // Unlike hovering, a press goes on while Pavu acts, and when a quick drag has outrun the orb.
      this.mouseClaims.add({ hitTest: () => false, isDragging: () => this.grip.isPressed }),
      onEveryFrame((frameTimeMs) => this.frame(frameTimeMs)),
    ];
    this.pointer.listen(signal);
    this.followState();
    sendOverlayAction({ type: 'overlayReady' });
    if (this.hasWelcome) void this.welcome(signal);

    return () => {
      running.abort();
      for (const release of releases) release();
      this.orb.dispose();
    };
  }

  /** The listener runs on every frame, after the orb has moved. Returns the function that removes it. */
  onFrame(listener: FrameListener): () => void {
    this.frameListeners.add(listener);
    return () => this.frameListeners.delete(listener);
  }

  private followState(): void {
    const state = currentState();
    if (!state) return;
    const placement = orbPlacementOn(this.display, state);
    updatePlacement(this.view, placement);
    this.firePortal.setPortal(placement.portal);
    this.orb.follow(state);
  }

  private async welcome(signal: AbortSignal): Promise<void> {
    await playWelcome(this.orb, this.view, signal);
    sendOverlayAction({ type: 'welcomeAnimationFinished' });
  }

  private frame(frameTimeMs: number): void {
    const state = currentState();
    const isActing = state?.voiceState === 'acting';
    const pointer = this.pointer.position;
    const isHovered = this.grip.isDragging || (!isActing && this.orb.isPointOverOrb(pointer));
    this.orb.step(frameTimeMs, state, isHovered);

    const { hasHandCursor } = this.mouseClaims.decide({
      pointer,
      isActing,
      isFadingOut: isFadingOut(this.view.getState()),
    });
    if (this.grip.isDragging) setCursor('grabbing');
    else setCursor(hasHandCursor ? 'pointer' : 'default');

    for (const listener of this.frameListeners) listener(frameTimeMs);
  }
}

function setCursor(cursor: 'grabbing' | 'pointer' | 'default'): void {
  const { style } = document.documentElement;
  if (style.cursor !== cursor) style.cursor = cursor;
}
