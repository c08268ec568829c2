/*
 * Plays the tour's two demonstrations on the display where the orb is home. Pointing flies the orb
 * to a target, circles it in ink and flies back; circling draws the portal gesture beside the orb
 * while it leans that way. With reduced motion both leave out the flights and add just the ink.
 */
import { translate } from '@common/geometry/point';
import type { DisplayPoint } from '@common/geometry/spaces';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import { prefersReducedMotion } from '@renderer/shared/hooks/useReducedMotion';
import type { CanvasMarks } from '../canvas/canvasMarks';
import { buildGestureLoopStroke, buildInkStrokes } from '../ink/buildInkStrokes';
import type { OverlayDisplay } from '../page/overlayDisplay';
import { wait } from '../page/wait';
import type { OverlayOrb } from './overlayOrb';

const pointing = { radius: 22, orbOffset: 34, stayMs: 3200 };
const circling = { radius: 46, delayMs: 150, durationMs: 1900, lingerMs: 1600, stillLingerMs: 1800 };
const leaning = { distance: 12, outMs: 520, backMs: 620 };
/** Long enough ago for a stroke to be complete. */
const alreadyDrawnMs = 1000;

interface DemoStage {
  display: OverlayDisplay;
  orb: OverlayOrb;
  marks: CanvasMarks;
  signal: AbortSignal;
}

/** Acts out what the tour is talking about. */
export function playTourDemo({ demo, x, y, radius }: Extract<OverlayEvent, { type: 'tourDemo' }>, stage: DemoStage) {
  if (!stage.orb.isHome) return;
  stage.orb.pulse();
  // Compared with undefined because 0 is a valid coordinate.
  if (demo === 'point' && x !== undefined && y !== undefined) void point({ x, y }, radius ?? pointing.radius, stage);
  if (demo === 'circle') circle(stage);
}

async function point(target: DisplayPoint, radius: number, { orb, marks, signal }: DemoStage): Promise<void> {
  const inkCircle = () => marks.addInk(buildInkStrokes([{ kind: 'circle', ...target, radius }], performance.now()));
  if (prefersReducedMotion()) return inkCircle();

  orb.showLabel(null);
  orb.motion.flyTo(translate(target, pointing.orbOffset, pointing.orbOffset), { onArrive: inkCircle });
  marks.addRipple(target);
  // Counted from take-off, not arrival: a flight of the maximum 1150 ms leaves 2050 ms beside the
  // target.
  await wait(pointing.stayMs, signal);
  // Also leaves alone an orb that was let go and is still settling.
  if (!orb.motion.isBeingDragged) orb.motion.flyTo(orb.restingPoint);
}

/** Shows the portal gesture beside the orb, on the side that has room, while the orb leans toward it. */
function circle({ display, orb, marks, signal }: DemoStage): void {
  const now = performance.now();
  const home = orb.restingPoint;
  const side = home.x > 260 ? -1 : 1;
  const hasRoomBelow = home.y + 200 < display.height;
  // A home at (100, 100) on a display 900 high puts the centre at (230, 220). The circle then
  // reaches down to 120 + 46 = 166 points below the home, within the 200 checked for.
  const center = translate(home, side * 130, hasRoomBelow ? 120 : -150);
  const { radius, delayMs, durationMs } = circling;

  if (prefersReducedMotion()) {
    const strokes = buildInkStrokes([{ kind: 'circle', ...center, radius }], now - alreadyDrawnMs);
    marks.addInk(strokes, now + circling.stillLingerMs);
    return;
  }

  const loop = buildGestureLoopStroke(center, radius, now + delayMs, { durationMs });
  // 150 + 1900 + 1600 = 3650 ms from now.
  marks.addInk([loop], now + delayMs + durationMs + circling.lingerMs);
  // The loop is drawn either way; only the lean is skipped, as it would replace the running
  // movement.
  if (orb.motion.isFlying || orb.motion.isBeingDragged) return;
  orb.motion.flyTo(translate(home, side * leaning.distance, 0), {
    durationMs: leaning.outMs,
    onArrive: async () => {
      // The lean ends at 520 ms, so the orb turns back at about 2420 ms, after the loop is
      // complete at 2050.
      await wait(durationMs, signal);
      // Read again rather than taken from `home`, which may have changed during the wait.
      orb.motion.flyTo(orb.restingPoint, { durationMs: leaning.backMs });
    },
  });
}
