/*
 * Tests the sheet store against a stubbed `pavu` bridge: reads that cross an edit, a failed edit,
 * and a refused spark. Each test opens a sheet that has already read one place with one list, then
 * changes how the bridge answers where it needs to.
 */
import type { BridgeCallResult } from '@bridge/operationKinds';
import type { PlaceDetail } from '@common/places/place';
import { listedPlace } from '@dev/testing/samples/listedPlace';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PlaceSheetStore } from './placeSheetStore';

const milk = { id: 'milk', text: 'milk', done: false };

/**
 * `getPlace` keeps answering with milk unticked, whatever was written, so a read that is wrongly
 * let through shows up as a lost tick.
 */
function answerWith(done: boolean): BridgeCallResult<PlaceDetail> {
  const body = { items: [{ ...milk, done }] };
  const things: PlaceDetail['things'] = [{ id: 'shop', kind: 'list', title: 'Shop', summary: '', body }];
  return { ok: true, value: { ...listedPlace('Home'), things, loops: [], trail: [] } };
}

/**
 * The global is stubbed before the first read, since the store reaches for `pavu` when its methods
 * run. `shownList` is a function so that it looks at the state anew on each call.
 */
async function openSheet() {
  const bridge = {
    getPlace: vi.fn(async () => answerWith(false)),
    changePlaceList: vi.fn(async (): Promise<BridgeCallResult> => ({ ok: true, value: null })),
    spawnAgent: vi.fn(async () => null),
  };
  vi.stubGlobal('pavu', bridge);
  const sheet = new PlaceSheetStore('pl_Home');
  await sheet.read();
  return { bridge, sheet, shownList: () => sheet.state.getState().detail?.things[0]?.body };
}

// The earlier read is dropped because the tick raised the generation after it began. The later one
// holds the newest generation, but the write is still pending, so it is dropped as well. A
// successful edit starts no read of its own, and the tick stands.
test('a read that began before a tick, or crosses it, does not take the tick back', async () => {
  const { bridge, sheet, shownList } = await openSheet();
  const slowWrite = Promise.withResolvers<BridgeCallResult>();
  bridge.changePlaceList.mockReturnValue(slowWrite.promise);

  const earlierRead = sheet.read();
  const ticking = sheet.toggleItem('shop', milk);
  await Promise.all([earlierRead, sheet.read()]);
  slowWrite.resolve({ ok: true, value: null });
  await ticking;

  expect(bridge.changePlaceList).toHaveBeenCalledWith('shop', { check: ['milk'] });
  expect(shownList()).toEqual({ items: [{ ...milk, done: true }] });
});

test('a failed change is undone, and its problem stays long enough to be read', async () => {
  const { bridge, sheet, shownList } = await openSheet();
  bridge.changePlaceList.mockResolvedValue({ ok: false, error: 'Back soon' });

  const removing = sheet.removeItem('shop', milk);
  expect(shownList()).toEqual({ items: [] });
  await removing;
  expect([shownList(), sheet.state.getState().problem]).toEqual([{ items: [milk] }, 'Back soon']);

  onTestFinished(() => void vi.useRealTimers());
  // Moves the date alone, without faking timers, so promises still settle. Five seconds is past
  // the four for which a problem is kept, and the next good read clears it.
  vi.setSystemTime(Date.now() + 5000);
  await sheet.read();
  expect(sheet.state.getState().problem).toBeNull();
});

test('a task goes to a spark of this place without the screen, and a refusal is shown', async () => {
  const { bridge, sheet } = await openSheet();
  // The stub's null in place of a spark id is what the store turns into a refusal.
  expect(await sheet.sendSpark('find a sofa')).toBe(false);
  expect(bridge.spawnAgent).toHaveBeenCalledWith('find a sofa', false, 'pl_Home');
  expect(sheet.state.getState()).toMatchObject({ isBusy: false, problem: expect.stringContaining('sparks turned on') });
});
