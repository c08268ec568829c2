/*
 * Checks pointing, looking, zooming and the screen handed to a drawing, against two fake displays.
 * The main one shows 800x600 points in a 400x300 screenshot, so its pixels count double; the left
 * one has its origin at (-500, -100) and a scale of one. Expected positions follow from these
 * figures, and many cases begin a turn with a screen map to resolve refs against.
 */
import { leftScreen, mainScreen, toolkitUnderTest } from '@dev/testing/underTest/toolkitUnderTest';
import type { ScreenMap } from '@main/screen/map/screenMap';
import { expect, it } from 'vitest';

/**
 * The centre is (120, 60) in screenshot pixels, which is (240, 120) on the display.
 */
const saveButton = { x: 100, y: 50, width: 40, height: 20 };
const screenMap: ScreenMap = {
  capture: mainScreen,
  items: [
    { id: 7, text: 'Save', role: 'button', screenshot: saveButton, local: { x: 200, y: 100, width: 80, height: 40 } },
  ],
  readMs: 1,
};

it.each(['7', '#7', ' # 007'])(
  'lands unrefined on item %j of the map that was shown, also after a fresh look',
  async (ref) => {
    const { toolkit, host, run } = toolkitUnderTest();
    toolkit.beginTurn({ frontmostAppName: null, screenMap });
    // A fresh look in the middle of the turn must not make the ref lose its map.
    await run('look_at_screen');
    // The coordinates (1, 1) are passed as well, to show that the ref wins over them.
    expect(await run('point_at', { ref, x: 1, y: 1, label: 'save' })).toEqual({
      text: 'Pavu is pointing at (120, 60).',
    });
    expect(host.emitOverlayEvent).toHaveBeenCalledWith({
      type: 'flyTo',
      displayKey: '0,0,800,600',
      x: 240,
      y: 120,
      label: 'save',
    });
    // An item's place is already exact, so no refinement is asked for.
    expect(host.refineTarget).not.toHaveBeenCalled();
  },
);

it.each([undefined, 1, 2])('finds the item on its own display, once screen 1 and now 2, given %s', async (screen) => {
  const { toolkit, host, run } = toolkitUnderTest();
  toolkit.beginTurn({ frontmostAppName: null, screenMap });
  // The displays have swapped numbers since the map was made. The item must be found with its old
  // number, its new one or none.
  host.getLatestScreenCaptures.mockReturnValue([
    { ...leftScreen, screenNumber: 1, isCursorScreen: true },
    { ...mainScreen, screenNumber: 2, isCursorScreen: false },
  ]);
  await run('point_at', { ref: '#7', x: 1, y: 1, screen });
  expect(host.emitOverlayEvent.mock.calls).toMatchObject([[{ displayKey: '0,0,800,600', x: 240, y: 120 }]]);
});

// With no coordinates to fall back on, an unmatched ref becomes an error. The last row has a valid
// ref but names a screen that the map does not show.
it.each([{ ref: '00007' }, { ref: '7a' }, { ref: '' }, { ref: '#8' }, { ref: '#7', screen: 3 }])(
  'finds no item for %j',
  async (input) => {
    const { toolkit, run } = toolkitUnderTest();
    toolkit.beginTurn({ frontmostAppName: null, screenMap });
    expect(await run('point_at', input)).toEqual({
      text: 'point_at needs x and y, or a ref from the screen map',
      isError: true,
    });
  },
);

it('refines coordinates on the screen of that label, and keeps the rough point when that fails', async () => {
  const { host, run } = toolkitUnderTest();
  // The first answer refines the point and the second attempt fails. (-490, -80) lies 10 right and
  // 20 below the left display's origin, hence the first flight to (10, 20).
  host.refineTarget.mockResolvedValueOnce({ x: -490, y: -80 }).mockRejectedValueOnce(new Error('no brain'));
  // The answer repeats the coordinates as given, not the refined ones.
  expect((await run('point_at', { x: 12, y: 24, screen: 3, label: 'gear' })).text).toContain('(12, 24)');
  expect(host.refineTarget.mock.lastCall?.[0]).toMatchObject({ roughGlobalPoint: { x: -488, y: -76 }, label: 'gear' });
  expect(host.setHomeDisplay).toHaveBeenCalledWith(leftScreen.displayBounds);

  // There is no screen 2, so the main display is used, and the point is clamped to its edges: x to
  // 0 and y to 600.
  await run('point_at', { x: -5, y: 9000, screen: 2 });
  expect(host.emitOverlayEvent.mock.calls).toMatchObject([
    [{ displayKey: '-500,-100,500,400', x: 10, y: 20 }],
    [{ displayKey: '0,0,800,600', x: 0, y: 600, label: null }],
  ]);
});

it('still points after a no to acting, but not after Escape', async () => {
  const { gate, host, run, decline } = toolkitUnderTest({ shouldAskBeforeActing: true });
  await run('click', { x: 1, y: 2 }, decline);
  expect(await run('point_at', { x: 1, y: 2 })).toEqual({ text: 'Pavu is pointing at (1, 2).' });

  // Beginning a new turn during refinement cancels the one that the pointing call started in, as a
  // stop by the user would.
  host.refineTarget.mockImplementationOnce(async ({ roughGlobalPoint }) => {
    gate.beginTurn();
    return roughGlobalPoint;
  });
  expect((await run('point_at', { x: 3, y: 4 })).text).toContain('The user stopped Pavu.');
  // The single event belongs to the first pointing; the stopped one must not move the orb.
  expect(host.emitOverlayEvent).toHaveBeenCalledOnce();
});

it('shows one screen and lists the others by the numbers of their labels', async () => {
  const { host, run } = toolkitUnderTest();
  expect((await run('look_at_screen', { screen: 2 })).text).toBe(
    "there is no screen 2; showing screen 1. screen 1: user's screen (cursor is here) (image dimensions: 400x300 pixels)\n" +
      'also connected but not shown: screen 3 (500x400). pass screen to look at one of them.',
  );
  // The first refresh finds only the left display, so no others are listed; the second finds none
  // at all.
  host.refreshScreenCaptures.mockResolvedValueOnce([leftScreen]).mockResolvedValueOnce([]);
  expect(await run('look_at_screen', { screen: 3 })).toMatchObject({
    text: 'screen 3: screen 3 of 3 — secondary screen (image dimensions: 500x400 pixels)',
    images: [{ mimeType: 'image/jpeg' }],
  });
  expect(await run('look_at_screen')).toEqual({ text: 'No display could be captured.', isError: true });
});

// Two pixels become 4 points, which are raised to the minimum of 8. In the second row the right
// edge of 550 is clamped to 400, leaving 50 by 30 pixels, or 100 by 60 points.
it.each([
  [{ x: 10, y: 10, width: 2, height: 2 }, '(8x8)'],
  [{ x: 350, y: 0, width: 200, height: 30 }, '(100x60)'],
])('zooms into %j at %s', async (region, size) => {
  expect((await toolkitUnderTest().run('zoom', region)).text).toContain(`full resolution ${size}`);
});

it("gives a drawing the map's items only on the map's own display, and nothing before a screenshot", () => {
  const { toolkit, host } = toolkitUnderTest();
  toolkit.beginTurn({ frontmostAppName: null, screenMap });
  expect(toolkit.drawingScreen().items).toEqual([{ id: 7, text: 'Save', role: 'button', x: 100, y: 50, w: 40, h: 20 }]);
  // The two queued values serve one call each: the left display has no map items, and the empty
  // list makes `beginDrawing` throw.
  host.getLatestScreenCaptures.mockReturnValueOnce([leftScreen]).mockReturnValueOnce([]);
  expect(toolkit.drawingScreen()).toMatchObject({ displayKey: '-500,-100,500,400', items: [] });
  expect(() => toolkit.beginDrawing({ turnKey: 'q_1', callKey: 'q_1-0-0' })).toThrow('No screenshot available yet.');
});
