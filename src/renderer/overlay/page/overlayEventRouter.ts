/*
 * Translates overlay events into calls on the orb, the canvas marks, the fire portal and the mouse
 * claims. The returned function first checks that an event concerns this display and then
 * dispatches it by type. Nothing is stored here: the targets keep their own state, and the signal
 * is handed on to the tour demo.
 */
import { dispatch, type Handlers } from '@common/handlers';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import type { CanvasMarks } from '../canvas/canvasMarks';
import type { OverlayOrb } from '../orb/overlayOrb';
import { playTourDemo } from '../orb/tourDemo';
import type { FirePortalRenderer } from '../portal/firePortalRenderer';
import type { MouseClaims } from './mouseClaims';
import type { OverlayDisplay } from './overlayDisplay';

const telegraphFlightMs = 280;
const telegraphRippleDelayMs = 120;

interface EventTargets {
  display: OverlayDisplay;
  orb: OverlayOrb;
  marks: CanvasMarks;
  firePortal: FirePortalRenderer;
  mouseClaims: MouseClaims;
}

/** The settings box and the drawing layer subscribe to their events themselves. */
const leaveToSurface = () => {};

export function createOverlayEventRouter(targets: EventTargets, signal: AbortSignal): (event: OverlayEvent) => void {
  const { display, orb, marks, firePortal, mouseClaims } = targets;
  const handlers: Handlers<OverlayEvent> = {
    flyTo: ({ x, y, label }) => {
      orb.pointAt({ x, y }, { label });
      marks.addRipple({ x, y });
    },
    telegraphAction: ({ x, y }) => {
      orb.pointAt({ x, y }, { durationMs: telegraphFlightMs });
      // The ripple is held back 120 ms, so it starts while the 280 ms flight begun a line earlier
      // is still under way.
      marks.addRipple({ x, y }, telegraphRippleDelayMs);
    },
    returnHome: () => orb.returnHome(),
    tourDemo: (demo) => playTourDemo(demo, { display, orb, marks, signal }),
    lassoTrail: ({ points }) => marks.traceLasso(points),
    lassoClosed: () => marks.closeLasso(),
    lassoCancelled: () => marks.cancelLasso(),
    clearDrawings: () => marks.fadeOutInk(),
    portalCharging: ({ points, centerX, centerY, progress }) =>
      firePortal.emitChargingTrail(points, { x: centerX, y: centerY }, progress),
    portalChargingCancelled: () => {
      // The sparks burn out by themselves.
    },
    // The page decides about the mouse on every frame, so the next frame sends its answer again
    // even if it is the same.
    pointerInteractivityReset: () => mouseClaims.forgetDecision(),
    drawPlan: leaveToSurface,
    drawReveal: leaveToSurface,
    drawDrop: leaveToSurface,
    drawHurry: leaveToSurface,
    openSettingsBox: leaveToSurface,
    navigateControlCenter: leaveToSurface,
    closeSettingsBox: leaveToSurface,
  };

  return (event) => {
    // An event without a display key concerns every page and passes. One with a key passes only on
    // the display whose bounds gave that key.
    if (!('displayKey' in event) || event.displayKey === display.key) dispatch(handlers, event);
  };
}
