/*
 * Runs a whole OverlayPage without a browser: window, document and animation frames are stubs, and
 * time moves only when a test advances it. A test feeds the page through three inputs, namely the
 * companion store, the pushed events and pointer events on the stubbed window. It then reads the
 * result from the orb, the view store or the list of sent actions. Decisions about the mouse are
 * made in the frame loop, so a test must let frames run before it expects them.
 */
import type { OverlayAction } from '@common/actions/overlayAction';
import { type CompanionState, emptyCompanionState } from '@common/companion/companionState';
import { displayKeyFor } from '@common/geometry/displayKey';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import type { PortalState } from '@common/overlay/portalState';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { OverlayPage } from './overlayPage';

const here = { x: 1000, y: 0, width: 1440, height: 900 };
const elsewhere = { x: 0, y: 0, width: 1000, height: 800 };
const displayKey = displayKeyFor(here);
/**
 * Where the orb rests on this display while the state stores no home for it, in the page's own
 * coordinates.
 */
const home = { x: 1394, y: 594 };
const frameMs = 16;

function setState(changes: Partial<CompanionState>): void {
  // The clone gives every state new objects, as when it arrives from the main process, so nothing
  // can pass by comparing references.
  useCompanionStore.setState(({ companionState }) => ({
    companionState: structuredClone({ ...(companionState ?? emptyCompanionState), ...changes }),
  }));
}

function portalIn(phase: PortalState['phase']): PortalState {
  return { displayBounds: here, centerX: 600, centerY: 400, radius: 120, phase };
}

/**
 * The order matters: the bridge is stubbed before start subscribes to it, and the state is set
 * before the constructor, which reads from it whether this display is the orb's home. The store
 * outlives a test, so it is emptied first.
 */
function startPage({ isFirstAppearance = false, homeDisplayBounds = here } = {}) {
  const sent: OverlayAction[] = [];
  const pushes = { event: (_event: OverlayEvent) => {}, fadeOut: (_durationMs: number) => {} };
  const subscription =
    <Name extends keyof typeof pushes>(name: Name) =>
    (listener: (typeof pushes)[Name]) => {
      // Puts the page's own listener in place of the empty one, so that a test calling
      // pushes.event speaks to the page.
      pushes[name] = listener;
      return () => {};
    };
  vi.stubGlobal('pavu', {
    sendOverlayAction: (action: OverlayAction) => sent.push(action),
    onOverlayEvent: subscription('event'),
    onOverlayFadeOut: subscription('fadeOut'),
    // No sampled position ever comes in, which leaves the pointer events as the only source.
    onCursorPosition: () => () => {},
  });

  useCompanionStore.setState({ companionState: null });
  setState({ homeDisplayBounds, isShapeshiftEnabled: false });
  const page = new OverlayPage({ displayBounds: here, workArea: here, isFirstAppearance });
  onTestFinished(page.start());
  // Ready is sent during start itself, before any frame. Taking it out here leaves the tests with
  // only what follows.
  expect(sent.splice(0)).toEqual([{ type: 'overlayReady' }]);
  return { page, orb: page.orb, sent, pushes };
}

function pointer(type: 'move' | 'down' | 'up', { x, y }: { x: number; y: number }, buttons = 1): void {
  // The event's target is the stubbed window, which is no Element, so a press never counts as
  // covered. A move with buttons at 0 cancels a press, hence the default of 1.
  window.dispatchEvent(Object.assign(new Event(`pointer${type}`), { clientX: x, clientY: y, button: 0, buttons }));
}

/**
 * The async variant also lets promises settle between timers, which the chained waits of the
 * welcome need.
 */
const run = (durationMs = 3 * frameMs) => vi.advanceTimersByTimeAsync(durationMs);
const wantsMouse = (isInteractive: boolean) => ({ type: 'setMouseInteractive', isInteractive });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('Element', class extends EventTarget {});
  const documentElement = Object.assign(new EventTarget(), { style: {}, setPointerCapture() {} });
  vi.stubGlobal('document', { documentElement });
  vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) =>
    setTimeout(() => frame(performance.now()), frameMs),
  );
  // Captured at this moment, so the fake timers must already be on; the real clearTimeout could
  // not cancel a fake frame.
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
});
afterEach(() => void vi.useRealTimers());

describe('the mouse', () => {
  it('is asked for once over the orb, again after a reset, and given back while Pavu acts', async () => {
    const { sent, pushes } = startPage();
    pointer('move', { x: home.x - 29, y: home.y });
    await run();
    // At 29 points the pointer misses the orb, at 27 it hits. A miss sends nothing, as the page
    // starts out with the mouse not taken.
    expect(sent).toEqual([]);

    pointer('move', { x: home.x - 27, y: home.y });
    await run();
    pushes.event({ type: 'pointerInteractivityReset' });
    await run();
    setState({ voiceState: 'acting' });
    await run();
    expect(sent).toEqual([wantsMouse(true), wantsMouse(true), wantsMouse(false)]);
  });

  it('stays with a surface that is being dragged, but with none under the pointer once the page fades', async () => {
    const { page, sent, pushes } = startPage();
    let isDragging = true;
    page.mouseClaims.add({ hitTest: () => true, isDragging: () => isDragging });
    pushes.fadeOut(400);
    await run();
    // The fade rules out the hit test, so the drag alone holds the mouse, and several frames send
    // it just once.
    expect(sent).toEqual([wantsMouse(true)]);
    isDragging = false;
    await run();
    expect(sent.at(-1)).toEqual(wantsMouse(false));
  });
});

describe('a press on the orb', () => {
  // The rows lie on both sides of the limits: 6 points still make a click and 7 a drag, while a
  // still press counts as a click at 600 ms but no longer at 800.
  it.each([
    { heldMs: 600, moved: 6, actions: ['toggleSettingsBox'] },
    { heldMs: 800, moved: 0, actions: [] },
    { heldMs: 100, moved: 7, actions: ['orbDropped'] },
  ])('held $heldMs ms and moved $moved points sends $actions', async ({ heldMs, moved, actions }) => {
    const { sent } = startPage();
    pointer('down', home);
    pointer('move', { x: home.x - moved, y: home.y });
    await run(heldMs);
    pointer('up', { x: home.x - moved, y: home.y });
    expect(sent.map(({ type }) => type).filter((type) => type !== 'setMouseInteractive')).toEqual(actions);
  });

  it('ends when the pointer moves on with no button down, and gives the mouse back', async () => {
    const { orb, sent } = startPage();
    pointer('down', home);
    await run();
    pointer('move', { x: 300, y: 300 }, 0);
    await run(1000);
    expect(orb.motion.position).toEqual(home);
    expect(sent).toEqual([wantsMouse(true), wantsMouse(false)]);
  });

  it.each([
    { where: 'beside the edge', dropX: 1435, storedX: 1435 },
    { where: 'past the edge, where no other display lies', dropX: 1470, storedX: 1439 },
  ])('dropped $where rests clear of it', async ({ dropX, storedX }) => {
    const { orb, sent } = startPage();
    // Gripped 10 points right of its centre, the orb stays 10 points left of the pointer, so it is
    // dropped at dropX.
    pointer('down', { x: home.x + 10, y: home.y });
    pointer('move', { x: dropX + 10, y: 300 });
    await run(1000);
    pointer('up', { x: dropX + 10, y: 300 });
    expect(sent.at(-1)).toEqual({ type: 'orbDropped', globalX: here.x + dropX, globalY: 300 });

    // The test plays the side that stores the drop. Both stored positions are too close to the
    // edge, and the orb settles at 1440 - 24 = 1416.
    setState({ orbHomeByDisplay: { [displayKey]: { x: storedX, y: 300 } } });
    await run(2000);
    expect(orb.motion.position).toEqual({ x: 1416, y: 300 });
  });
});

describe('pointing', () => {
  it('answers only its own display, and shows the label on arrival', async () => {
    const { page, orb, pushes } = startPage();
    pushes.event({ type: 'flyTo', displayKey: displayKeyFor(elsewhere), x: 5, y: 5, label: 'theirs' });
    expect(orb.motion.isFlying).toBe(false);

    pushes.event({ type: 'flyTo', displayKey, x: 300, y: 300, label: 'send' });
    await run(500);
    expect(page.view.getState().pointLabel).toBeNull();
    await run(1000);
    // The orb stops beside its target, 34 points to the right and 34 above.
    expect(orb.motion.position).toEqual({ x: 334, y: 266 });
    expect(page.view.getState().pointLabel).toBe('send');
  });

  it('follows the pen, but not one that moves on just after the orb was called home', async () => {
    const { orb, pushes } = startPage();
    orb.followPen({ x: 300, y: 300 });
    await run(1000);
    expect(orb.motion.position.x).toBeCloseTo(334);

    pushes.event({ type: 'returnHome' });
    // The orb is still on its way when the late pen position comes in.
    await run(280);
    orb.followPen({ x: 300, y: 300 });
    await run(2000);
    expect(orb.motion.position).toEqual(home);
  });
});

describe('a first appearance', () => {
  it('grows the orb, types the greeting and reports its end', async () => {
    const { page, orb, sent } = startPage({ isFirstAppearance: true });
    // Still inside the 400 ms delay. At 1890 ms the text is complete, since 1300 + 13 × 38 = 1794,
    // and the end at 3194 ms falls within the last run.
    await run(390);
    expect(orb.look.scale).toBe(0);
    expect(orb.isPointOverOrb(home)).toBe(false);
    await run(1500);
    expect(orb.look.scale).toBe(1);
    expect(page.view.getState().welcomeCaption).toBe("hey, i'm pavu");
    expect(sent).toEqual([]);
    await run(1400);
    expect(sent).toEqual([{ type: 'welcomeAnimationFinished' }]);
  });

  it('leaves the orb whole on a display that becomes its home later', async () => {
    const { orb, sent } = startPage({ isFirstAppearance: true, homeDisplayBounds: elsewhere });
    await run(5000);
    setState({ homeDisplayBounds: here });
    expect(orb.look.scale).toBe(1);
    expect(orb.isPointOverOrb(home)).toBe(true);
    expect(sent).toEqual([]);
  });
});

it('sits out of reach in a portal, shrinks with it even when it closes early, and comes back home', async () => {
  const { orb } = startPage();
  setState({ portal: portalIn('opening') });
  await run(900);
  expect(orb.motion.position).toEqual({ x: 600, y: 400 });
  expect(orb.isPointOverOrb(orb.motion.position)).toBe(false);

  // Closing follows straight on opening, with no open phase between them.
  setState({ portal: portalIn('closing') });
  await run(600);
  expect(orb.look.scale).toBe(0);
  setState({ portal: null });
  await run(800);
  expect(orb.isPointOverOrb(home)).toBe(true);
});

it('does not disturb the view for a state that changes nothing on this display', () => {
  const { page } = startPage();
  // Set before subscribing, so only the later change of the audio level could notify the listener.
  setState({ portal: portalIn('open') });
  const onViewChange = vi.fn();
  page.view.subscribe(onViewChange);
  setState({ currentAudioPowerLevel: 0.4 });
  expect(onViewChange).not.toHaveBeenCalled();
});
