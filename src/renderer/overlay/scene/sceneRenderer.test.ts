/*
 * Runs `SceneRenderer` against a mocked painter, a bare event target as its canvas and a fake
 * clock, and checks how many frames it reports and at which pixel ratios. `mount` builds the
 * renderer and returns a counter of the frames reported while the clock moves on. The mock records
 * the applied ratios in `gpu.ratios`. Within a test the clock only runs forward, so each count
 * depends on the spans advanced before it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FrameInfo } from './frameInfo';
import type { PartItem } from './model/partView';
import { ratioFor } from './painting/pixelRatio';
import { emptyEffects } from './sceneEffects';
import { SceneRenderer } from './sceneRenderer';

/**
 * Shared with the hoisted mock below, whose functions read it at each call. It is therefore
 * refilled in place before each test.
 */
const gpu = vi.hoisted(() => ({ isPresent: true, ratios: [] as number[] }));

vi.mock('./painting/scenePainter', () => {
  const applyRatio = (_: unknown, ratio: number) => gpu.ratios.push(ratio);
  const painter = { shadow: { placeUnder() {} }, show() {}, render() {}, dispose() {}, applyRatio };
  return { ScenePainter: { create: () => (gpu.isPresent ? painter : null) } };
});

const body: PartItem = {
  type: 'part',
  id: 'body',
  sceneId: 'scene',
  part: {
    shape: 'box',
    size: [],
    position: [0, 0.5, 0],
    rotation: [0, 0, 0],
    color: 'red',
    material: 'matte',
    label: 'body',
  },
};

function mount(isRevealed = true) {
  const frames: FrameInfo[] = [];
  // The real `OrbitControls` attach to this object, so it offers the style, owner document and
  // root node that they use.
  const canvas = Object.assign(new EventTarget(), {
    style: {},
    ownerDocument: new EventTarget(),
    getRootNode: () => canvas,
  });
  const renderer = new SceneRenderer(canvas as unknown as HTMLCanvasElement, {
    isOnPaper: true,
    isReducedMotion: false,
    marginsFor: () => ({ beside: 0, above: 0 }),
    onInteraction() {},
    onFrame: (info) => frames.push(info),
  });
  const reveals = new Map(isRevealed ? [['body', { startMs: performance.now() + 100, durationMs: 0 }]] : []);
  renderer.resize(600, 400, 2);
  renderer.update([body], reveals, new Map(), emptyEffects);
  const framesIn = (durationMs: number) => {
    const before = frames.length;
    vi.advanceTimersByTime(durationMs);
    return frames.length - before;
  };
  return { renderer, frames, framesIn };
}

beforeEach(() => {
  Object.assign(gpu, { isPresent: true, ratios: [] });
  // The fake timers go in first: the last stub takes hold of `clearTimeout` at once, and must get
  // the fake one to cancel fake frames.
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', (step: () => void) => setTimeout(step, 16));
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
});
afterEach(() => void vi.useRealTimers());

test('a built model rests on a sharp frame, starts its turntable by itself, and then halves its frame rate, all within steady bounds', () => {
  const { renderer, frames, framesIn } = mount();
  framesIn(600);
  expect(frames.some(({ activePoint }) => activePoint)).toBe(true);
  // The moving ratio and then the still one, each applied only once although many frames were
  // drawn.
  expect(gpu.ratios).toEqual([1.5, 2]);
  expect(framesIn(1500)).toBe(0);
  expect(framesIn(1100)).toBeGreaterThan(55);
  framesIn(1500);
  // Frames still tick every 16 ms, but a settled model is drawn at most every 32 ms: 960 / 32 =
  // 30.
  expect(framesIn(960)).toBe(30);
  const tops = frames.flatMap(({ bounds }) => bounds?.top ?? []);
  expect(Math.max(...tops) - Math.min(...tops)).toBeLessThan(0.5);
  renderer.dispose();
  expect(vi.getTimerCount()).toBe(0);
});

test('a model that is only planned reports nothing and does not turn', () => {
  const { frames, framesIn } = mount(false);
  framesIn(100);
  expect(frames.at(-1)).toEqual({ bounds: null, anchors: [], activePoint: null });
  expect(framesIn(10_000)).toBe(0);
});

test('without a graphics processor the labels are still placed, and the loop rests', () => {
  gpu.isPresent = false;
  const { renderer, frames, framesIn } = mount();
  framesIn(600);
  expect(renderer.canDraw).toBe(false);
  expect(frames.at(-1)?.anchors).toMatchObject([{ label: 'body', x: expect.closeTo(300), y: expect.closeTo(200) }]);
  expect(framesIn(10_000)).toBe(0);
});

test.each([1920, 10_000])('a stage %i points wide keeps to the pixel budget', (width) => {
  const size = { width, height: (width * 9) / 16 };
  // At 1920 by 1080 the budget allows a ratio of about 1.47, and at 10,000 by 5,625 about 0.28,
  // which is below the usual least ratio of 0.5.
  expect(size.width * size.height * ratioFor(size, 2, false) ** 2).toBeCloseTo(4_500_000);
});

test('a model of hundreds of layers is drawn with fewer pixels', () => {
  const { renderer, framesIn } = mount();
  const shells = Array.from({ length: 300 }, (_, index) => ({ ...body, id: `shell${index}` }));
  renderer.update(shells, new Map(), new Map(), emptyEffects);
  framesIn(100);
  // An excess of 8 brings the moving ratio of 1.5 to 0.53, and one of 16 brings the still ratio of
  // 2 to 0.5.
  expect(gpu.ratios.at(-1)).toBeLessThan(0.6);
});
