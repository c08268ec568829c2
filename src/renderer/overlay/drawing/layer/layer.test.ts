/*
 * Checks how planned drawings are grouped, where they take the mouse, which pen is followed and
 * how store updates are batched. The items are samples keyed by their id. The pen and batch tests
 * run on fake timers, so their expected values follow from exact times.
 */
import type { DrawingItem } from '@common/drawing/drawingItem';
import { planned } from '@dev/testing/samples/drawingItems';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { DrawingStore } from '../store/drawingStore';
import { Arrangement } from './arrangement';
import { groupDrawings, sceneEffectsOf } from './drawingGroups';
import { PenFollower, penRoutesOf } from './penFollower';
import { subscribeInBatches } from './useDrawingSnapshot';

const byId = (items: DrawingItem[]) => new Map(items.map((item) => [item.id, item]));
/**
 * Every id starts at 40 ms and takes no time; the first test expects that same startMs.
 */
const revealed = (...ids: string[]) => new Map(ids.map((id) => [id, { startMs: 40, durationMs: 0 }]));

// Fake timers and stubbed frames would otherwise leak into the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('gives each change to the card or the model that it is aimed at, and frees a model whose card is gone', () => {
  const { cards, freeStages } = groupDrawings(
    byId([
      planned.paper('card'),
      planned.node('node', 'card'),
      planned.scene('scene', 'gone'),
      planned.part('arm', 'scene'),
      { type: 'recolor', id: 'x1', target: 'node', color: 'red' },
      { type: 'recolor', id: 'x2', target: 'arm', color: 'blue' },
      { type: 'label', id: 'x3', target: 'arm', text: 'not yet said' },
    ]),
  );
  expect(cards).toMatchObject([{ effects: [{ id: 'x1' }], stages: [] }]);
  // x1 is revealed but aimed at the card's node, and x3 belongs to the model but has no reveal, so
  // only x2 comes through.
  const effects = sceneEffectsOf(freeStages[0]?.changes ?? [], revealed('x1', 'x2'));
  expect(effects).toMatchObject({ recolors: [{ color: 'blue', startMs: 40 }], labels: [] });
});

describe('the arrangement', () => {
  const groups = groupDrawings(byId([planned.paper('card'), planned.followups('pills', 'card')]));

  it('takes the mouse where a dragged, grown card and its pills are drawn', () => {
    const arrangement = new Arrangement({ width: 1000, height: 1000 });
    arrangement.setGrowth('card', 50);
    arrangement.startDrag('card', { x: 0, y: 0 });
    arrangement.dragTo({ x: 200, y: 0 });
    const isHit = (x: number, y: number, reveals = revealed('card', 'pills')) =>
      arrangement.hitTest({ x, y }, groups, reveals);

    // The card is drawn 200 to the right, so x 299 stands for the planned x 99, outside it. Grown
    // by 50, it still answers at y 450; 460 falls in the gap below it and 510 on the pills.
    expect([isHit(299, 200), isHit(800, 450), isHit(800, 460), isHit(800, 510)]).toEqual([false, true, false, true]);
    expect(isHit(400, 200, revealed())).toBe(false);
  });

  it('reports the whole offset, within reach of the display, and remembers a turn', () => {
    const arrangement = new Arrangement({ width: 1000, height: 500 });
    arrangement.startTurn('scene');
    expect(arrangement.isDragging).toBe(true);
    arrangement.endTurn('scene');
    // The second drag starts from the first one's offset: 100 and 100 make 200, while -300 and
    // -300 make -600, held to -400, which is 0.8 of the height of 500.
    for (const _ of [1, 2]) {
      arrangement.startDrag('scene', { x: 10, y: 300 });
      arrangement.dragTo({ x: 110, y: 0 });
      arrangement.endDrag();
    }
    expect(arrangement.moveOf('scene')).toEqual({ id: 'scene', dx: 200, dy: -400, isTurned: true });
    expect(arrangement.isDragging).toBe(false);
  });
});

it('follows the pen that began last unless it is fading, lets go at the end and then takes no more frames', () => {
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => setTimeout(frame, 100));
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
  const marks = [0, 50].map((y) => planned.mark(`k${y}`, { kind: 'underline', x: 0, y, w: 100 }));
  const reveals = new Map([
    ['k0', { startMs: 0, durationMs: 500 }],
    ['k50', { startMs: 150, durationMs: 100 }],
  ]);
  const [onPen, onPenRest] = [vi.fn(), vi.fn()];
  const pen = new PenFollower({ onPen, onPenRest });
  // The latest start of all, yet passed over because this card is fading.
  pen.penRef.current.set('paper:closed', { x: 1, y: 1, atMs: 999 });
  pen.follow(penRoutesOf(marks), { items: byId(marks), reveals, fadingSince: new Map([['closed', 0]]) });

  // Frames at 100, 200 and 300 ms find k0 at 20%, k50 halfway, then k0 again at 60%, since k50
  // ended at 250.
  vi.advanceTimersByTime(300);
  pen.penRef.current.set('paper:card', { x: 7, y: 7, atMs: 350 });
  // The marks' deadline is 500 + 200 = 700 ms, but the card's entry is still there at 1000 and
  // holds off the rest.
  vi.advanceTimersByTime(700);
  expect(onPenRest).not.toHaveBeenCalled();
  pen.penRef.current.clear();
  vi.advanceTimersByTime(100);
  expect(onPen.mock.calls.flat()).toEqual([{ x: 20, y: 0 }, { x: 50, y: 50 }, { x: 60, y: 0 }, { x: 7, y: 7 }, null]);
  expect(onPenRest).toHaveBeenCalledOnce();
  expect(vi.getTimerCount()).toBe(0);
});

it('renders once for a hundred things that are erased together', () => {
  vi.useFakeTimers();
  const store = new DrawingStore();
  const nodes = Array.from({ length: 100 }, (_, index) => planned.node(`node${index}`, 'card'));
  // The plan goes in before anyone subscribes, so it cannot add a render.
  store.handle({ type: 'drawPlan', displayKey: 'main', items: [planned.paper('card'), ...nodes] }, 'main');
  const render = vi.fn();
  subscribeInBatches(store, render);
  for (const { id } of nodes) store.close(id);
  // All the closes share the timer that the first one set, so a single tick delivers them.
  vi.advanceTimersByTime(1);
  expect(render).toHaveBeenCalledOnce();
});
