/*
 * Drives the overlay manager on a fake desktop with two displays and fake timers, so that fades,
 * pointer samples and focus lookups are stepped by hand. Page requests are imitated by calling
 * handleRendererAction with a window's webContents, and results are read from the messages and
 * state of the fake windows. The tests start from showOverlays, which leaves out overlayReady:
 * until a test sends it, drawings to that page are held back.
 */
import { operations } from '@bridge/operations';
import { displayKeyFor } from '@common/geometry/displayKey';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import { fakeDisplay, installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import type { FakeWindow } from '@dev/testing/fakes/fakeWindow';
import type { WindowPage } from '@platform/api/windows';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { OverlayWindowManager } from './overlayWindowManager';

const left = { x: 0, y: 0, width: 1440, height: 900 };
/**
 * Touches the left display at x = 1440 but starts 100 points higher, so global and display points
 * differ on both axes.
 */
const right = { x: 1440, y: -100, width: 1920, height: 1080 };
const reset = { type: 'pointerInteractivityReset' };

const eventsOf = (window: FakeWindow) => window.sentOn(operations.onOverlayEvent.channel);
const cursorsOf = (window: FakeWindow) => window.sentOn(operations.onCursorPosition.channel);

function showOverlays(os: 'darwin' | 'win32' = 'darwin') {
  const fake = installFakeDesktop({ os, displays: [fakeDisplay(1, left), fakeDisplay(2, right)] });
  const userWindow = { title: async () => 'Mail', focus: vi.fn(async () => {}) };
  // This is the window that the manager remembers as the user's, and to which focus should return.
  fake.synthesis.activeWindow.mockResolvedValue(userWindow);
  const manager = new OverlayWindowManager();
  manager.showOverlay();
  const [first, second] = fake.windows.created;
  if (!first || !second) throw new Error('Each display should have an overlay.');
  first.finishLoading();
  second.finishLoading();
  const askForMouse = (window: FakeWindow, isInteractive: boolean) =>
    manager.handleRendererAction(window.webContents, { type: 'setMouseInteractive', isInteractive });
  return { fake, manager, first, second, userWindow, askForMouse };
}

// The fake clock has to be in place before showOverlays, which starts the pointer sampling.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('showing', () => {
  it('covers each display with a click-through window, and welcomes only the first time', async () => {
    const { fake, manager, first, second } = showOverlays();
    expect(second).toMatchObject({ bounds: right, state: 'shown', isClickThrough: true, level: 'screen-saver' });
    const initInfoOf = (page: WindowPage) => fake.messaging.invoke(page, operations.getOverlayInitInfo.channel);
    expect(await initInfoOf(second.webContents)).toMatchObject({ displayBounds: right, isFirstAppearance: true });

    manager.showOverlay();
    expect(first.isDestroyed()).toBe(true);
    // The old page is no longer among the live overlays, so its request finds no init info.
    expect(await initInfoOf(first.webContents)).toBeUndefined();
    expect(await Promise.all(manager.allWebContents.map(initInfoOf))).toMatchObject([
      { isFirstAppearance: false },
      { isFirstAppearance: false },
    ]);
  });

  it('keeps what is drawn while a page loads until that page listens, and hands it over once', () => {
    const { manager, first } = showOverlays();
    const plan: OverlayEvent = { type: 'drawPlan', displayKey: displayKeyFor(left), items: [] };
    const reveal: OverlayEvent = { type: 'drawReveal', itemIds: [], speakingMs: 0 };
    manager.sendEvent(plan);
    expect(eventsOf(first)).toEqual([]);
    manager.handleRendererAction(first.webContents, { type: 'overlayReady' });
    manager.sendEvent(reveal);
    // A second report finds the queue already handed over, so the plan must not be sent twice.
    manager.handleRendererAction(first.webContents, { type: 'overlayReady' });
    expect(eventsOf(first)).toEqual([plan, reveal]);
  });

  it('takes the mouse from a page that has crashed, and does not welcome again when it is loaded anew', async () => {
    const { fake, first, askForMouse } = showOverlays();
    askForMouse(first, true);
    // The crash handler changes the existing init info in place, which is why the same page reads
    // a different answer below.
    first.events.emit('crashed', 'oom');
    expect(first.isClickThrough).toBe(true);
    const initInfo = await fake.messaging.invoke(first.webContents, operations.getOverlayInitInfo.channel);
    expect(initInfo).toMatchObject({ isFirstAppearance: false });
  });

  it('lets old windows fade beside a new showing', () => {
    const { manager, first } = showOverlays();
    manager.fadeOutAndHideOverlay();
    manager.showOverlay();
    expect(first.sentOn(operations.onOverlayFadeOut.channel)).toEqual([400]);
    // The fade of 400 ms and the grace of 50 ms end at 450 ms, so the window must still exist at
    // 449.
    vi.advanceTimersByTime(449);
    expect(first.isDestroyed()).toBe(false);
    vi.advanceTimersByTime(1);
    expect(first.isDestroyed()).toBe(true);
    // Only the fresh pair counts: fading windows leave the manager's list as soon as the fade
    // begins.
    expect(manager.allWebContents).toHaveLength(2);
  });

  it.each(['hideOverlay', 'fadeOutAndHideOverlay'] as const)('%s leaves no window holding the mouse', (hide) => {
    const { manager, first, askForMouse } = showOverlays();
    askForMouse(first, true);
    expect(manager.isPointerOnPavu).toBe(true);
    manager[hide]();
    // A late request from a retired page finds no overlay and is dropped, so it cannot undo the
    // release.
    askForMouse(first, true);
    expect(manager.isPointerOnPavu).toBe(false);
    expect(first.isDestroyed() || first.isClickThrough).toBe(true);
  });
});

describe('synthetic input', () => {
  it('refuses the mouse meanwhile, and has a refused page ask again afterwards', async () => {
    const { manager, first, second, askForMouse } = showOverlays();
    askForMouse(first, true);
    await manager.prepareForSyntheticInput();
    // This request is refused but noted, which marks the first page for a reset at the end.
    askForMouse(first, true);
    expect(first.isClickThrough).toBe(true);
    expect(manager.isPointerOnPavu).toBe(false);

    manager.endSyntheticInput();
    // The first page gets one reset from the preparation and one from the end. The second page
    // asked for nothing in between, so it gets only the first of them.
    expect(eventsOf(first)).toEqual([reset, reset]);
    expect(eventsOf(second)).toEqual([reset]);
    askForMouse(first, true);
    expect(first.isClickThrough).toBe(false);
  });

  it("waits until the user's app has the keyboard back", async () => {
    const { manager, userWindow } = showOverlays();
    manager.openSettingsBox(left);
    // Advancing by zero lets pending promises settle, so the user's window is remembered and the
    // box has the keyboard before the slow refocus is set up.
    await vi.advanceTimersByTimeAsync(0);
    const refocus = Promise.withResolvers<void>();
    userWindow.focus.mockReturnValue(refocus.promise);

    const prepared = vi.fn();
    void manager.prepareForSyntheticInput().then(prepared);
    // The box counts as closed at once, but the preparation has no timeout of its own and goes on
    // waiting for the refocus.
    await vi.advanceTimersByTimeAsync(1000);
    expect(manager.isSettingsBoxOpen).toBe(false);
    expect(prepared).not.toHaveBeenCalled();
    refocus.resolve();
    await vi.advanceTimersByTimeAsync(0);
    expect(prepared).toHaveBeenCalled();
  });
});

describe('the settings box', () => {
  it.each([
    { hasUserLeft: false, refocusCount: 1 },
    { hasUserLeft: true, refocusCount: 0 },
  ])('gives focus back only if it still has it: %o', async ({ hasUserLeft, refocusCount }) => {
    const { manager, second, userWindow } = showOverlays();
    manager.toggleSettingsBox(right);
    await vi.advanceTimersByTimeAsync(0);
    expect(second.isFocused()).toBe(true);
    // Shown without focus stands for a user who has gone to another window, where focus must then
    // stay.
    if (hasUserLeft) second.state = 'shown';

    manager.toggleSettingsBox(right);
    expect(second.isFocusable).toBe(false);
    expect(userWindow.focus).toHaveBeenCalledTimes(refocusCount);
  });

  it('takes no focus when it is closed while the front window is being looked up', async () => {
    const { fake, manager, first } = showOverlays();
    // A lookup that does not answer leaves only the 150 ms timeout to end the wait, and the box is
    // closed before that.
    fake.synthesis.activeWindow.mockReturnValue(new Promise(() => {}));
    manager.openSettingsBox(left);
    manager.closeSettingsBox({ shouldRestoreFocus: true });
    await vi.advanceTimersByTimeAsync(150);
    expect(first.isFocusable).toBe(false);
  });

  it('navigates where it is open, opens again for a page that was loading, and moves between displays', () => {
    const { manager, first, second } = showOverlays();
    const route = { view: 'tasks' } as const;
    // No overlay has these bounds, so the manager falls back to the one on the primary display or
    // else the first, here the left one.
    manager.openSettingsBox({ x: 9000, y: 0, width: 10, height: 10 });
    manager.openSettingsBox(left, route);
    // The page may have missed the opening while it loaded, so the box is announced again, now
    // with the route that was chosen since. The right page, which has no box, is told nothing.
    manager.handleRendererAction(first.webContents, { type: 'overlayReady' });
    manager.handleRendererAction(second.webContents, { type: 'overlayReady' });
    manager.openSettingsBox(right);

    expect(eventsOf(first)).toEqual([
      { type: 'openSettingsBox', displayKey: displayKeyFor(left) },
      { type: 'navigateControlCenter', route },
      { type: 'openSettingsBox', displayKey: displayKeyFor(left), route },
      { type: 'closeSettingsBox' },
    ]);
    expect(eventsOf(second)).toEqual([{ type: 'openSettingsBox', displayKey: displayKeyFor(right) }]);
  });

  it('reports the end of its folding unless it was opened again', () => {
    const { manager, first } = showOverlays();
    const onClosed = vi.fn();
    manager.on('settingsBoxClosed', onClosed);
    manager.openSettingsBox(left);
    // The box is open at this point, so the report belongs to an earlier folding and is swallowed.
    manager.handleRendererAction(first.webContents, { type: 'settingsBoxClosed' });
    expect(onClosed).not.toHaveBeenCalled();
    manager.closeSettingsBox({ shouldRestoreFocus: false });
    manager.handleRendererAction(first.webContents, { type: 'settingsBoxClosed' });
    expect(onClosed).toHaveBeenCalledOnce();
  });
});

describe('the pointer', () => {
  it('is sent when it moves, in the points of its display, and the display that it left is told', () => {
    const { fake, first, second } = showOverlays();
    Object.assign(fake.pointer, { x: 10, y: 20 });
    // About six samples of 33 ms fit in here, yet one message is expected, because the pointer
    // stands still after the first.
    vi.advanceTimersByTime(200);
    // The left display ends before x = 1440, so this point is on the right one: minus its origin
    // (1440, -100) it becomes (0, 100).
    Object.assign(fake.pointer, { x: 1440, y: 0 });
    vi.advanceTimersByTime(200);
    expect(cursorsOf(first)).toEqual([
      { x: 10, y: 20 },
      { x: Number.NEGATIVE_INFINITY, y: Number.NEGATIVE_INFINITY },
    ]);
    expect(cursorsOf(second)).toEqual([{ x: 0, y: 100 }]);
  });

  it('is sent again after sleep, when only the box keeps the mouse', () => {
    const { manager, first, second, askForMouse } = showOverlays('win32');
    manager.openSettingsBox(right);
    askForMouse(first, true);
    askForMouse(second, true);
    vi.advanceTimersByTime(33);
    manager.recoverAfterSleep();
    vi.advanceTimersByTime(33);
    // The pointer has not moved, so the second message comes only because the recovery forgot the
    // last position.
    expect(cursorsOf(first)).toHaveLength(2);
    expect([first.isClickThrough, second.isClickThrough]).toEqual([true, false]);
    expect(eventsOf(first)).toEqual([reset]);
  });
});

describe('the keyboard, lent to a text field', () => {
  async function lendKeyboard() {
    // On Windows the front window is looked up without the accessibility permission that macOS
    // needs.
    const overlays = showOverlays('win32');
    const want = async (isWanted: boolean) => {
      overlays.manager.handleRendererAction(overlays.first.webContents, { type: 'setKeyboardWanted', isWanted });
      await vi.advanceTimersByTimeAsync(0);
    };
    await want(true);
    expect(overlays.manager.isKeyboardLent).toBe(true);
    return { ...overlays, want };
  }

  it("goes back to the user's window", async () => {
    const { first, userWindow, want } = await lendKeyboard();
    await want(false);
    expect(first.isFocusable).toBe(false);
    expect(userWindow.focus).toHaveBeenCalledOnce();
  });

  it('stays with the settings box that opened in the place of the field', async () => {
    const { manager, first, want } = await lendKeyboard();
    // Opening the box makes the loan forget its borrower, so the field's release just below has no
    // window left to make unfocusable.
    manager.openSettingsBox(left);
    await want(false);
    expect([first.isFocusable, first.isFocused()]).toEqual([true, true]);
  });
});
