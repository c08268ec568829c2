/*
 * Runs the real controller, animation and orb on fake timers, with a picture that only records the
 * frames it is asked to render. `startBox` wires them up and hands each test the events to send, a
 * `run` that plays the frame loop, and the recorded frames, actions and view state. The durations
 * in the tests follow from the controller's thresholds and delays and the choreography's lengths,
 * so changing those moves the expected moments.
 */
import type { OverlayAction } from '@common/actions/overlayAction';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import { distance } from '@common/geometry/point';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openControlCenterAt } from '../controlCenter/pendingRoute';
import { OverlayOrb } from '../orb/overlayOrb';
import { overlayDisplayFor } from '../page/overlayDisplay';
import { createOverlayView } from '../page/overlayView';
import type { CellDivisionFrame } from './division/frames';
import { SettingsBoxController } from './settingsBoxController';

const frameMs = 10;
const bounds = { x: 0, y: 0, width: 1440, height: 900 };
const home = { x: 1394, y: 594 };
const boxCenter = { x: 882, y: 574 };
/**
 * The stubbed `matchMedia` returns this same object each time, so a test can switch reduced motion
 * on before it opens the box.
 */
const reducedMotion = { matches: false };

function startBox({ isAvailable = true } = {}) {
  const sent: OverlayAction['type'][] = [];
  vi.stubGlobal('pavu', { sendOverlayAction: ({ type }: OverlayAction) => sent.push(type) });
  const display = overlayDisplayFor({ displayBounds: bounds, workArea: bounds, isFirstAppearance: false });
  const view = createOverlayView({ isHome: true, homePosition: home, portal: null });
  const orb = new OverlayOrb(view);
  const frames: CellDivisionFrame[] = [];
  const box = new SettingsBoxController({ display, view, orb }, () => ({
    isAvailable,
    render: (frame) => void frames.push(frame),
    setRegion() {},
    clear() {},
    dispose() {},
  }));

  return {
    box,
    orb,
    frames,
    sent,
    shown: () => ({ ...view.getState(), ...box.view.getState() }),
    open: (route?: ControlCenterRoute) => box.handleEvent({ type: 'openSettingsBox', displayKey: display.key, route }),
    close: () => box.handleEvent({ type: 'closeSettingsBox' }),
    run(durationMs: number, stepMs = frameMs) {
      for (let elapsedMs = 0; elapsedMs < durationMs; elapsedMs += stepMs) {
        // Timers fire before the step, so a fold whose delay ends now already advances in the same
        // round.
        vi.advanceTimersByTime(stepMs);
        box.step(performance.now());
      }
    },
  };
}

/** The most that the daughter's centre or size changes from one frame to the next. */
function largestLeap(frames: CellDivisionFrame[]): number {
  return Math.max(
    ...frames.map((frame, index) => {
      const previous = frames[index - 1] ?? frame;
      return Math.max(
        distance(frame.daughterCenter, previous.daughterCenter),
        distance(frame.daughterHalfSize, previous.daughterHalfSize),
      );
    }),
  );
}

beforeEach(() => {
  vi.useFakeTimers();
  reducedMotion.matches = false;
  vi.stubGlobal('matchMedia', () => reducedMotion);
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', { getItem: stored.get.bind(stored), setItem: stored.set.bind(stored) });
});

afterEach(() => vi.useRealTimers());

describe('the settings box', () => {
  it('divides out of the orb, settles exactly on its rectangle and then stops drawing', () => {
    const { open, run, shown, frames, sent } = startBox();
    open();
    // 2630 of 2700 ms is a progress of 0.974, past the background's 0.965 but short of the
    // content's 0.985.
    run(2630);
    expect(shown()).toMatchObject({ isBackgroundVisible: true, isContentVisible: false });
    run(100);
    expect(shown()).toMatchObject({ isContentVisible: true, isSettingsBoxSettled: false });
    expect(frames.at(-1)).toMatchObject({
      daughterCenter: { x: expect.closeTo(boxCenter.x), y: expect.closeTo(boxCenter.y) },
      daughterHalfSize: { x: expect.closeTo(460), y: expect.closeTo(310) },
      daughterCorner: 22,
      glass: 1,
      wall: 0,
      motherPresence: 0,
      orbOpacity: 1,
    });

    frames.length = 0;
    // The settle timer has been running since the box came to rest, so its full 520 ms are enough
    // here, and a resting box renders nothing.
    run(520);
    expect([sent, frames]).toEqual([['settingsBoxSettled'], []]);
  });

  it('lets go of the mouse at once when closed, and never leaves the orb out of the picture', () => {
    const { box, orb, open, close, run, shown, frames, sent } = startBox();
    open();
    expect(box.hitTest(boxCenter)).toBe(true);
    run(2800);
    close();
    expect(box.hitTest(boxCenter)).toBe(false);
    // The content fades for 160 ms, then the fold takes 1360 ms. Closing at 2800 ms also cancels
    // the settle timer, so the closed action is the only one sent.
    run(160 + 1360);

    expect(sent).toEqual(['settingsBoxClosed']);
    expect([shown().isSettingsBoxShown, orb.orbOpacity]).toEqual([false, 1]);
    expect(frames.filter((frame) => frame.orbOpacity < 1 && frame.motherPresence < 1)).toEqual([]);
  });

  // Even the latest case, 2620 ms or a progress of 0.970, comes before the content shows, so
  // closing folds at once without the 160 ms delay.
  it.each([300, 1300, 2000, 2100, 2300, 2620])('turns around twice without a jump, %i ms into the opening', (atMs) => {
    const { open, close, run, shown, frames } = startBox();
    open();
    run(atMs);
    close();
    run(150);
    open();
    run(2710);

    expect(largestLeap(frames)).toBeLessThan(45);
    expect(frames.every(({ daughterHalfSize: { x, y }, glass }) => x > 0 && y > 0 && glass >= 0 && glass <= 1)).toBe(
      true,
    );
    expect(shown().isContentVisible).toBe(true);
  });

  it('stays open when it is asked for again while its content fades', () => {
    const { open, close, run, shown, sent } = startBox();
    open();
    run(2800);
    close();
    // Shorter than the 160 ms fade, so the fold has not begun and the second request only has to
    // cancel it and show the content again.
    run(100);
    open();
    run(2000);
    expect(shown()).toMatchObject({ isSettingsBoxShown: true, isContentVisible: true });
    expect(sent).toEqual(['settingsBoxSettled']);
  });

  it('goes on from where it was after a stall', () => {
    const { open, run, frames } = startBox();
    open();
    // The single step is cut to 64 ms, a progress of about 0.024. The halves start to part at
    // 0.04, so the daughter is still at the orb's centre.
    run(5000, 5000);
    expect(frames.at(-1)?.daughterCenter).toEqual(home);
  });

  it('takes a parked route once, ahead of the one that comes with the request', () => {
    const { box, open, close, shown } = startBox();
    openControlCenterAt({ view: 'whisper', sessionId: 'w_1' });
    // A request for another display must leave the parked route where it is.
    box.handleEvent({ type: 'openSettingsBox', displayKey: 'another display' });
    open({ view: 'map' });
    // Without a route and with the box already open, this must neither clear the route nor raise
    // the nonce.
    open();
    expect(shown()).toMatchObject({ route: { view: 'whisper' }, routeNonce: 1 });

    close();
    box.handleEvent({ type: 'navigateControlCenter', route: { view: 'desk' } });
    open({ view: 'map' });
    expect(shown()).toMatchObject({ route: { view: 'map' }, routeNonce: 2 });
  });

  it('only fades under reduced motion, and leaves the orb alone', () => {
    reducedMotion.matches = true;
    const { open, close, run, shown, frames } = startBox();
    open();
    run(190);
    expect(shown().isContentVisible).toBe(true);
    close();
    run(160 + 180);
    expect(shown().isSettingsBoxShown).toBe(false);
    expect(frames.every(({ orbOpacity, glass }) => orbOpacity === 1 && glass === 1)).toBe(true);
  });

  it('keeps the orb on screen when there is no shader to draw the mother', () => {
    const { orb, open, run, shown } = startBox({ isAvailable: false });
    open();
    run(1000);
    // By 1000 ms the frames themselves have the orb at opacity 0, so the 1 comes from the
    // controller.
    expect([orb.orbOpacity, shown().hasDivision]).toEqual([1, false]);
  });

  // Valid JSON that is no point, a point with a coordinate of the wrong type and broken JSON all
  // have to lead to the default place.
  it.each(['null', '{"x":"left","y":0}', '{'])('opens beside the orb when the stored place is %s', (stored) => {
    vi.stubGlobal('localStorage', { getItem: () => stored });
    const { open, shown } = startBox();
    open();
    expect(shown().boxRect).toMatchObject({ x: 422, y: 264 });
  });
});
