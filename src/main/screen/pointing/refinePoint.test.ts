/*
 * Runs the zoom refinement against a fake Windows desktop, a fake clock and a scripted model
 * answer. A helper drives a single refinement from start to finish and hands back both the
 * resulting point and the request that the model got. The tests use it to check the coordinate
 * arithmetic, the refused answers and the pause after overruns.
 */
import { fakeDisplay, installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { textBlock } from '@main/brain/messages';
import type { ModelClient } from '@main/brain/modelClient';
import { sleep } from '@main/shell/timing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { refinePointWithZoom, shouldRefine } from './refinePoint';

const display = { x: -500, y: 100, width: 500, height: 300 };

beforeEach(() => {
  vi.useFakeTimers();
  installFakeDesktop({ os: 'win32', displays: [fakeDisplay(1, display, 2)] });
});
afterEach(() => vi.useRealTimers());

async function refine(answer: string, answerAfterMs = 0) {
  const streamMessage = vi.fn<ModelClient['streamMessage']>(async ({ signal }) => {
    await sleep(answerAfterMs, signal);
    return { content: [textBlock(answer)], stopReason: 'end_turn' };
  });
  const modelClient: ModelClient = { brainId: 'cloud', label: 'test', streamMessage };
  const point = refinePointWithZoom({ globalPoint: { x: -490, y: 200 }, label: 'gear', display, modelClient });
  // The clock is faked, so the timers must be run before the point is awaited, or the model's
  // sleep would never end.
  await vi.runAllTimersAsync();
  return { point: await point, request: streamMessage.mock.lastCall?.[0] };
}

// The display is only 300 points high, so the crop is 320x300 points from (-500, 100), or 640x600
// pixels at scale 2. Pixel (40, 600) is then -500 + 20 and 100 + 300, and its y lies exactly on
// the crop's edge, which still counts as inside.
it('asks about a crop inside the display and answers in global points', async () => {
  const { point, request } = await refine('It is at {"x":40,"y":600}.');
  expect(point).toEqual({ x: -480, y: 400 });
  expect(request).toMatchObject({ tier: 'fast', maxTokens: 40 });
  expect(request?.messages[0]?.content).toMatchObject([
    { type: 'image' },
    { text: expect.stringContaining('This crop is 640x600 pixels. Return the exact center pixel of "gear"') },
  ]);
});

// In turn: x beyond the 640 pixels, a refusal that still carries coordinates, a string for a
// number, braces that are not JSON, and no braces.
it.each(['{"x":700,"y":20}', '{"notFound":true,"x":1,"y":1}', '{"x":"1","y":1}', '{x:1}', 'no idea'])(
  'keeps the rough point on the answer %s',
  async (answer) => expect((await refine(answer)).point).toBeNull(),
);

// The answer in time between the first two overruns resets the count, so the third overrun is only
// the first in a row and the fourth starts the pause.
it('pauses for ten minutes after two overruns in a row', async () => {
  await refine('', 1201);
  await refine('{"notFound":true}');
  await refine('', 1201);
  expect(shouldRefine('gear')).toBe(true);
  await refine('', 1201);
  expect(shouldRefine('gear')).toBe(false);
  vi.advanceTimersByTime(600_000);
  expect(shouldRefine('gear')).toBe(true);
});

it('passes over large targets and empty labels', () => {
  expect(['the Side Bar', 'Mail window', ' x ', null, 'apple logo'].filter(shouldRefine)).toEqual(['apple logo']);
});
