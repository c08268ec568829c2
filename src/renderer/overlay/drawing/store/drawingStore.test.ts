/*
 * Drives a DrawingStore through its messages and reads the results from its snapshot, with the
 * clock faked so that times are exact. Most cases plan and reveal items with draw, move the clock,
 * and compare either the ids still held or the start and duration of each reveal. Reveals queue up
 * one after another, and what is taken away fades first and is dropped later.
 */
import type { DrawingItem } from '@common/drawing/drawingItem';
import { planned } from '@dev/testing/samples/drawingItems';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DrawingStore } from './drawingStore';

const here = '0,0,1440,900';
const diagram = [planned.paper('card'), planned.node('node', 'card'), planned.arrow('arrow', 'card')];
const parts = (count: number) => Array.from({ length: count }, (_, index) => planned.part(`m${index}`, 'scene'));

let store: DrawingStore;
beforeEach(() => {
  // The clock is faked before the store is made, so that any time or timer its constructor takes
  // is already a fake one.
  vi.useFakeTimers();
  store = new DrawingStore();
});
afterEach(() => void vi.useRealTimers());

/**
 * The plan has to come first, as the reveal names its items only by id. The display key varies in
 * the plan alone; the second argument stays the same in both calls.
 */
function draw(items: DrawingItem[], speakingMs = 3000, displayKey = here) {
  store.handle({ type: 'drawPlan', displayKey, items }, here);
  store.handle({ type: 'drawReveal', itemIds: items.map(({ id }) => id), speakingMs }, here);
}

const ids = (table: 'items' | 'fadingSince') => [...store.getSnapshot()[table].keys()];
/**
 * Squeezed reveals can fall on fractions of a millisecond, so both numbers are rounded before they
 * are compared.
 */
const timings = () =>
  [...store.getSnapshot().reveals.values()].map(({ startMs, durationMs }) => [startMs, durationMs].map(Math.round));

it('drops what the voice will never reach, so that nothing reveals it later', () => {
  draw([planned.paper('seen')]);
  const itemIds = diagram.map(({ id }) => id);
  store.handle({ type: 'drawPlan', displayKey: here, items: diagram }, here);
  store.handle({ type: 'drawDrop', itemIds }, here);
  store.handle({ type: 'drawReveal', itemIds, speakingMs: 1000 }, here);
  // The one timing left belongs to 'seen': revealing the dropped ids afterwards adds nothing.
  expect([ids('items'), timings().length]).toEqual([['seen'], 1]);
});

describe('lining a beat up', () => {
  // Squeezing scales each duration by 0.45: 420 becomes 189, 720 becomes 324 and 640 becomes 288.
  // The last number is where the next beat starts, a gap after the third item ends: 2110 follows
  // 2000, and 900 follows 868.
  it.each([
    [
      'at its own pace',
      3000,
      [
        [0, 420],
        [530, 720],
        [1360, 640],
      ],
      2110,
    ],
    [
      'squeezed into a short line',
      1000,
      [
        [0, 189],
        [226, 324],
        [580, 288],
      ],
      900,
    ],
  ])('draws %s, and the next beat waits for it', (_, speakingMs, expected, endMs) => {
    draw(diagram, speakingMs);
    draw([planned.scene('scene')]);
    expect(timings()).toEqual([...expected, [endMs, 260]]);
  });

  // The eleventh part has index 10, so the average stride is 63 ms for 20 parts and 41.4 ms for
  // 100. Five times as many parts do not make the stride five times shorter.
  it.each([
    [20, 630],
    [100, 414],
  ])('of %i parts, starts the eleventh after %i ms', (count, startMs) => {
    draw(parts(count), 1400);
    expect(timings()[10]?.[0]).toBe(startMs);
  });

  it('ignores another display, and a second reveal', () => {
    draw(diagram, 3000, '1440,0,800,600');
    expect(store.getSnapshot().revision).toBe(0);
    draw(diagram);
    const { reveals } = store.getSnapshot();
    draw(diagram, 500);
    // The comparison is by identity, so a repeated reveal must leave the very same map in place,
    // not an equal copy.
    expect(store.getSnapshot().reveals).toBe(reveals);
  });

  // At 800 ms the second item is under way and is cut to end at 1060, which is 530 after its
  // start. The third has not begun, so it is moved up to 800 and also ends at 1060.
  it.each([
    [
      'leaves a beat that has just begun',
      200,
      [
        [0, 420],
        [530, 720],
        [1360, 640],
      ],
    ],
    [
      'ends an older one within 260 ms',
      800,
      [
        [0, 420],
        [530, 530],
        [800, 260],
      ],
    ],
  ])('a hurry %s', (_, afterMs, expected) => {
    draw(diagram);
    vi.advanceTimersByTime(afterMs);
    store.handle({ type: 'drawHurry' }, here);
    expect(timings()).toEqual(expected);
  });

  it('tells its readers when a recolour falls due', () => {
    // The recolour stands fourth in line, so it falls due at 2110, where a fourth item would
    // start.
    draw([...diagram, { type: 'recolor', id: 'x1', target: 'node', color: 'red' }]);
    const listener = vi.fn();
    // Subscribing after the draw keeps the draw's own notifications out of the count.
    store.subscribe(listener);
    vi.advanceTimersByTime(2110);
    expect(listener).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(listener).toHaveBeenCalledOnce();
  });
});

describe('taking away', () => {
  it('fades a closed card with all that stands on it, then drops them and what was aimed at them', () => {
    const model = [planned.scene('scene', 'card'), planned.part('arm', 'scene'), planned.followups('pills', 'card')];
    draw([...diagram, ...model, planned.paper('other'), { type: 'label', id: 'x1', target: 'arm', text: 'arm' }]);
    store.close('card');
    // The label 'x1' is not among the fading, yet it is gone at the end because its target went.
    // Sorting leaves the order of the map out of the test.
    expect(ids('fadingSince').sort()).toEqual(['arm', 'arrow', 'card', 'node', 'pills', 'scene']);
    vi.advanceTimersByTime(410);
    expect([ids('items'), ids('fadingSince')]).toEqual([['other'], []]);
  });

  it('erases a part and its children when the line-up gets there', () => {
    const limbs = [planned.part('arm', 'scene'), planned.part('hand', 'scene', 'arm'), planned.part('leg', 'scene')];
    draw([...limbs, { type: 'erase', id: 'x1', target: 'arm' }]);
    // Three parts at 345 ms each put the erase at 1035, so the clock stops one millisecond short
    // of it and then steps onto it. The leg is no child of the arm and stays.
    vi.advanceTimersByTime(3 * 345 - 1);
    expect(ids('fadingSince')).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(ids('fadingSince')).toEqual(['arm', 'hand']);
  });

  it('starts over without touching its own turn, or what is planned after it', () => {
    // Here 'd3.m1' has the kept prefix although its scene does not, while 'x1' lacks it but is
    // planned with 'd3.p2'. Both outlast the clear, and only 'd1.s1' goes.
    const before = [planned.scene('d1.s1'), planned.part('d3.m1', 'd1.s1'), planned.node('x1', 'd3.p2')];
    draw([...before, { type: 'clear', id: 'x2', keepPrefix: 'd3.' }, planned.paper('x3')]);
    vi.runAllTimers();
    expect(ids('items')).toEqual(['d3.m1', 'x1', 'x2', 'x3']);
  });

  it('spares what arrives while a clear fades, and starts at once after one that left nothing', () => {
    draw(diagram);
    store.clear();
    draw([planned.paper('late')]);
    vi.advanceTimersByTime(410);
    // The clear removes only what was there when it was called, so the card drawn during the fade
    // remains.
    expect(ids('items')).toEqual(['late']);

    // Two fades of 410 ms have put the clock at 820, and the next reveal starts exactly there,
    // without waiting for anything queued before the clear.
    store.clear();
    vi.advanceTimersByTime(410);
    draw([planned.paper('next')]);
    expect(timings()).toEqual([[820, 420]]);
  });
});
