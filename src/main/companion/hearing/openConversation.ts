import { EventEmitter } from 'node:events';
import { displayKeyFor } from '@common/geometry/displayKey';
import { type GlobalRect, globalToDisplay } from '@common/geometry/spaces';
import { clamp } from '@common/numbers';
import type { PortalState } from '@common/overlay/portalState';
import type { PortalCharge, PortalCircle } from '@main/screen/gestures/portalGestureDetector';
import { Timer } from '@main/shell/timing';
import { isWhisperOn } from '../availability';
import type { CompanionParts } from '../companionParts';
import { displayBoundsAt } from '../overlay/displayAt';
import { transientFadeDelayMs } from '../speech/windDown';

const portalMinimumRadius = 90;
const portalMaximumRadius = 260;
const portalRadiusFactor = 1.1;
const openingMs = 700;
const greetingDelayMs = 1100;
const closingMs = 600;
const portalGreetings = ["i'm here.", 'yes?', "i'm listening."] as const;

/** The portal that a circle of the pointer opens, and through which Pavu listens without the shortcut. */
export class OpenConversation extends EventEmitter<{ opened: []; closed: [] }> {
  /** Each phase of the portal cuts short the one before it. */
  private readonly phaseTimer = new Timer();
  private readonly greetingTimer = new Timer();

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'portalGestureDetector'
      | 'lassoTracker'
      | 'overlayWindowManager'
      | 'account'
      | 'absence'
      | 'activity'
      | 'handsFree'
      | 'interruptions'
      | 'speaker'
      | 'windDown'
      | 'drawings'
      | 'overlay'
      | 'orbHome'
      | 'tourManager'
    >,
  ) {
    super();
  }

  get isOpen(): boolean {
    return this.parts.store.getState().isInOpenConversation;
  }

  stop(): void {
    this.phaseTimer.stop();
    this.greetingTimer.stop();
  }

  /** A circle drawn while the shortcut is held is a lasso. */
  syncPortalGestureDetector(): void {
    const { store, portalGestureDetector, lassoTracker } = this.parts;
    const { hasCompletedOnboarding, account, isPortalGestureEnabled, cloud } = store.getState();
    const isAllowed = hasCompletedOnboarding && account.isSignedIn && cloud.featureFlags.portalSummon;
    if (isAllowed && isPortalGestureEnabled && !lassoTracker.isTracking) portalGestureDetector.start();
    else portalGestureDetector.stop();
    if (!cloud.featureFlags.portalSummon) this.exitOpenConversation();
  }

  handlePortalCharging({ center, recentPoints, progress }: PortalCharge): void {
    const { store, account, overlay, overlayWindowManager } = this.parts;
    if (!store.getState().hasCompletedOnboarding || !account.isSignedIn || this.isOpen || this.isBarred) return;
    const display = displayBoundsAt(center);
    const { x: centerX, y: centerY } = globalToDisplay(center, display);
    const points = recentPoints.map((point) => globalToDisplay(point, display));
    const displayKey = displayKeyFor(display);
    overlay.showForInteraction();
    overlayWindowManager.sendEvent({ type: 'portalCharging', displayKey, points, centerX, centerY, progress });
  }

  /** An overlay that came up only for the sparks of a circle never finished has to go again. */
  handlePortalChargingCancelled(): void {
    const { overlayWindowManager, overlay, windDown } = this.parts;
    overlayWindowManager.sendEvent({ type: 'portalChargingCancelled' });
    if (overlay.isOverlayTransient && !this.isOpen) windDown.scheduleWindDown();
  }

  enterOpenConversation(circle: PortalCircle): void {
    const { store, account } = this.parts;
    const { hasCompletedOnboarding, cloud } = store.getState();
    if (!hasCompletedOnboarding || this.isOpen) return;
    if (!account.isSignedIn) account.showSignedOutHint();
    else if (this.isBarred) this.handlePortalChargingCancelled();
    else if (cloud.featureFlags.portalSummon) this.openPortal(circle);
  }

  exitOpenConversation(): void {
    const { store, handsFree, activity } = this.parts;
    if (!this.isOpen) return;
    console.log('🌀 Portal closed');
    this.greetingTimer.stop();
    const { portal } = store.getState();
    store.updateState({ isInOpenConversation: false, portal: portal && { ...portal, phase: 'closing' } });
    handsFree.stop();
    activity.recomputeVoiceState();
    this.emit('closed');
    this.phaseTimer.start(closingMs, () => this.removePortal());
  }

  /** What is said on a call, or in front of a locked screen, must not become turns that can act. */
  private get isBarred(): boolean {
    return isWhisperOn(this.parts.store.getState()) || this.parts.absence.isScreenLocked;
  }

  private openPortal(circle: PortalCircle): void {
    const { store, interruptions, windDown, speaker, drawings, overlay, overlayWindowManager, orbHome } = this.parts;
    console.log('🌀 Portal summoned');
    interruptions.stopEverything('new-question');
    // The wind-down is done at once, or the orb would enter the portal still pointing, with its label and caption.
    windDown.cancelWindDownTimers();
    overlayWindowManager.sendEvent({ type: 'returnHome' });
    speaker.clearCaption();
    drawings.clearDrawings();

    const portal = portalFor(circle, displayBoundsAt(circle.center));
    overlay.showForInteraction();
    orbHome.setHomeDisplay(portal.displayBounds);
    store.updateState({ isInOpenConversation: true, portal });
    this.phaseTimer.start(openingMs, () => store.updateState({ portal: { ...portal, phase: 'open' } }));
    this.greetingTimer.start(greetingDelayMs, () => this.greet());
    this.emit('opened');
  }

  private greet(): void {
    const greeting = portalGreetings[Math.floor(Math.random() * portalGreetings.length)];
    const { handsFree, tourManager, speaker } = this.parts;
    handsFree.start();
    // The tour has a welcome of its own, which is sounding by now.
    if (tourManager.isAwaitingPortalClose) handsFree.syncOpenConversationListening();
    else speaker.speakStandalone(greeting ?? portalGreetings[0]);
  }

  private removePortal(): void {
    const { store, overlayWindowManager, overlay, activity } = this.parts;
    store.updateState({ portal: null });
    overlayWindowManager.sendEvent({ type: 'returnHome' });
    if (!overlay.isOverlayTransient || activity.isAnswering) return;
    this.phaseTimer.start(transientFadeDelayMs, () => {
      // The press that closed the portal may still be held, or already being answered.
      if (!activity.isDictating && !activity.isAnswering) overlay.hideTransientOverlay();
    });
  }
}

/** A little larger than the gesture, and moved so that all of it is on the display. */
function portalFor(circle: PortalCircle, displayBounds: GlobalRect): PortalState {
  const radius = clamp(circle.radius * portalRadiusFactor, portalMinimumRadius, portalMaximumRadius);
  const { x, y } = globalToDisplay(circle.center, displayBounds);
  return {
    displayBounds,
    centerX: clamp(x, radius, displayBounds.width - radius),
    centerY: clamp(y, radius, displayBounds.height - radius),
    radius,
    phase: 'opening',
  };
}
