/*
 * Checks the screen capture for agents against a fake desktop: which screenshot is chosen, and
 * what is left when the screen cannot be read.
 */
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, test } from 'vitest';
import { captureAgentScreenContext } from './agentScreenContext';

test("of a turn's screenshots the pointer's is taken, and no new one is made", async () => {
  const { displays } = installFakeDesktop();
  const existingCaptures = [fakeCapture({ isCursorScreen: false }), fakeCapture({ isCursorScreen: true })];
  const { screenshot } = await captureAgentScreenContext({ existingCaptures, includeBrowserTab: true });
  // Identity is compared, so a copy of the second capture would fail too.
  expect(screenshot).toBe(existingCaptures[1]);
  expect(displays.capture).not.toHaveBeenCalled();
});

test('a screen that cannot be read leaves the context empty', async () => {
  // The rejection must be swallowed by the capture function, or the awaited call would throw here.
  installFakeDesktop().displays.capture.mockRejectedValue(new Error('not allowed'));
  expect(await captureAgentScreenContext({ includeBrowserTab: true })).toMatchObject({
    screenshot: null,
    context: { screenshotThumbnail: null, browserTab: null },
  });
});
