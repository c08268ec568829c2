/*
 * Covers taking screenshots of whole displays, cropping a region out of one, and hiding the app's
 * own windows meanwhile. The desktop and its displays are fakes, so sizes and pictures are set by
 * each test. The three displays below differ in position, shape and scale, which lets a mix-up
 * between screen points and picture pixels show.
 */
import { existsSync } from 'node:fs';
import { dirname } from 'node:path';
import { eventually } from '@dev/testing/eventually';
import { fakeDisplay, installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { plainImage } from '@dev/testing/fakes/fakeImages';
import { installFakeMac } from '@dev/testing/fakes/fakeMac';
import { FakeWindow } from '@dev/testing/fakes/fakeWindow';
import { setSetting } from '@main/shell/settingsStore';
import { applyContentProtection, followStealthMode, withPavuHiddenFromCapture } from '@main/shell/windows/stealth';
import { describe, expect, it, vi } from 'vitest';
import { captureRegionAsJPEG } from './regionCapture';
import { captureAllScreensAsJPEG } from './screenshots';

const main = fakeDisplay(1, { x: 0, y: 0, width: 1920, height: 1080 });
/**
 * Lies left of and above the main display, so its coordinates are negative, and it has two pixels
 * to a point.
 */
const left = fakeDisplay(2, { x: -800, y: -100, width: 800, height: 400 }, 2);
const right = fakeDisplay(3, { x: 1920, y: 0, width: 1080, height: 1920 });

describe('screenshots', () => {
  it("put the pointer's display first and fit each to its shape", async () => {
    // One point left of the main display's edge, so the pointer is on the second display, which
    // then has to come first.
    installFakeDesktop({ displays: [main, left] }).pointer.x = -1;
    expect(await captureAllScreensAsJPEG()).toMatchObject([
      {
        label: 'screen 1 of 2 — cursor is on this screen (primary focus)',
        displayBounds: left.bounds,
        screenshotWidthInPixels: 1568,
      },
      {
        label: 'screen 2 of 2 — secondary screen',
        isCursorScreen: false,
        screenshotWidthInPixels: 1280,
        screenshotHeightInPixels: 720,
      },
    ]);
  });

  it('leave a gap in the numbers for a display that gave no picture', async () => {
    const { displays } = installFakeDesktop({ displays: [main, left, right] });
    const image = plainImage({ width: 16, height: 9 });
    // The pictures come in another order than the displays, and display 2 has none. The numbers
    // follow the displays, so the third keeps its 3 and doesn't move up to 2.
    displays.capture.mockResolvedValue([
      { displayId: 3, image },
      { displayId: 1, image },
    ]);
    expect((await captureAllScreensAsJPEG()).map(({ screenNumber }) => screenNumber)).toEqual([1, 3]);

    displays.capture.mockResolvedValue([]);
    await expect(captureAllScreensAsJPEG()).rejects.toThrow('Failed to capture any screen.');
  });

  it('take the only picture for the only display, and encode it once, on demand', async () => {
    const image = plainImage({ width: 16, height: 9 });
    const toJPEG = vi.spyOn(image, 'toJPEG');
    // The picture names no display, which is no obstacle while there is only one it can belong to.
    installFakeDesktop().displays.capture.mockResolvedValue([{ displayId: null, image }]);
    const [capture] = await captureAllScreensAsJPEG();
    expect(capture?.label).toBe("user's screen (cursor is here)");
    expect(toJPEG).not.toHaveBeenCalled();
    // Reading imageData twice gives the same object, so the JPEG is made at the first reading and
    // then kept.
    expect(capture?.imageData).toBe(capture?.imageData);
    expect(toJPEG).toHaveBeenCalledOnce();
  });

  it('fall back to the command on macOS and leave no file behind', async () => {
    const { displays, processes } = installFakeMac();
    // The display is listed but its picture is missing, which is what sends macOS to the command.
    // The region is given in the display's own 1440 by 900, and the result keeps that shape at
    // 1280 by 800.
    displays.capture.mockResolvedValue([{ displayId: 1, image: null }]);
    expect(await captureAllScreensAsJPEG()).toMatchObject([
      { screenshotWidthInPixels: 1280, screenshotHeightInPixels: 800 },
    ]);
    const [, , region, path = ''] = processes.run.mock.lastCall?.[1] ?? [];
    expect(region).toBe('0,0,1440,900');
    // The file's whole folder has to go, but the removal may finish a little after the capture
    // returns.
    await eventually(() => expect(existsSync(dirname(path))).toBe(false));
  });
});

// The left display starts at -800, -100 with scale 2, so x -700 becomes (-700 + 800) × 2 = 200.
// Over the edge, y 280 becomes 760, and of the 100 rows wanted only 40 remain before 800. Below
// the display, y 400 would give 1000; it is held at the last row, 799, with a height of 1, so the
// crop is never empty.
it.each([
  ['inside', { x: -700, y: 0, width: 100, height: 50 }, { x: 200, y: 200, width: 200, height: 100 }],
  ['over the edge', { x: -790, y: 280, width: 100, height: 50 }, { x: 20, y: 760, width: 200, height: 40 }],
  ['below the display', { x: -790, y: 400, width: 10, height: 10 }, { x: 20, y: 799, width: 20, height: 1 }],
])('crops a region %s at native resolution', async (_, region, crop) => {
  const { displays } = installFakeDesktop({ os: 'win32', displays: [main, left] });
  const image = plainImage({ width: 1600, height: 800 });
  const cropped = vi.spyOn(image, 'crop');
  displays.capture.mockResolvedValue([
    { displayId: 1, image: null },
    { displayId: 2, image },
  ]);
  expect(await captureRegionAsJPEG(region)).toMatchObject({ width: crop.width, height: crop.height });
  // Asked for at 1600 by 800, the left display's 800 by 400 times its scale, so no detail is lost
  // before cropping.
  expect(displays.capture).toHaveBeenCalledWith({ width: 1600, height: 800 });
  expect(cropped).toHaveBeenCalledWith(crop);
});

it('hides every window until the last of its own captures has ended, whatever stealth mode says', async () => {
  installFakeDesktop();
  const followedWindow = () => {
    const window = new FakeWindow({ width: 1, height: 1 });
    followStealthMode(window);
    return window;
  };
  const early = followedWindow();
  expect(early.isProtected).toBe(true);

  const slow = Promise.withResolvers<void>();
  // Held open until slow is settled, so that everything in between happens during a capture.
  const slowCapture = withPavuHiddenFromCapture(() => slow.promise);
  setSetting('isStealthModeEnabled', false);
  applyContentProtection(false);
  // A window that appears in the middle of a capture has to be hidden as well, though stealth mode
  // is off by now.
  const late = followedWindow();
  // A second capture begins and ends inside the slow one. Its end must not show the windows, so a
  // simple on-off flag would not do.
  await captureAllScreensAsJPEG();
  expect([early.isProtected, late.isProtected]).toEqual([true, true]);

  // A capture that fails also counts as ended; otherwise the windows would stay hidden for good.
  // Only then does the setting that was switched off take effect.
  slow.reject(new Error('denied'));
  await expect(slowCapture).rejects.toThrow('denied');
  expect([early.isProtected, late.isProtected]).toEqual([false, false]);
});

it('gives Windows a frame to hide the windows that stealth mode had left visible', async () => {
  installFakeDesktop({ os: 'win32' });
  const capture = vi.fn(async () => {});
  setSetting('isStealthModeEnabled', false);
  const captured = withPavuHiddenFromCapture(capture);
  // Not yet called, because on Windows the capture has to wait after the windows are hidden, or
  // they could still be in the picture.
  expect(capture).not.toHaveBeenCalled();
  await captured;
  expect(capture).toHaveBeenCalledOnce();
});
