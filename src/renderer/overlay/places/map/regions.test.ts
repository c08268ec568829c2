/*
 * Checks the map's pure functions without rendering: repeatable hashes and constellations, the
 * layout of regions, hit testing and the sharing of label room. Several expectations are exact
 * numbers that follow from the constants in those modules, so tuning a constant there means
 * working out the numbers here again.
 */
import { listedPlace } from '@dev/testing/samples/listedPlace';
import { expect, test } from 'vitest';
import { shapeFor } from './constellation';
import { shareLabelRoom } from './labelRoom';
import { coreOf, layoutRegions, regionAt } from './regions';
import { hash } from './seededRandom';

const size = { width: 920, height: 560 };
const manyPlaces = (count: number) => Array.from({ length: count }, (_, index) => listedPlace(`Place ${index}`));

test('a place has the same constellation everywhere, and keeps its points as it grows', () => {
  // Positions and shapes derive from these numbers, so a changed hash would rearrange every user's
  // map. Salt 3 is the one used for angles and 7 the one for shapes.
  expect([hash('abc'), hash('abc', 3), hash('abc', 7), hash('')]).toEqual([0.20331, 0.74866, 0.14438, 0.36261]);

  // Weight 90 is capped at full, which gives 24 nodes against 6 for weight 0. Both draw from the
  // same seeded sequence, so the first six agree.
  const [small, large] = [0, 90].map((weight) => shapeFor({ id: 'abc', weight }).nodes);
  expect([small?.length, large?.length]).toEqual([6, 24]);
  expect(large?.slice(0, 6)).toEqual(small);
});

test('places lie clockwise by age, whatever their order in the list', () => {
  // Four places are a quarter turn apart, and the jitter is too small to push one out of its
  // quadrant.
  const places = ['1', '2', '3', '4'].map((year) => listedPlace(year, { createdAt: `202${year}` }));
  const core = coreOf(size);
  const quadrants = layoutRegions(places.toReversed(), size).map(({ place, x, y }) => [
    place.name,
    x > core.x,
    y > core.y,
  ]);
  expect(quadrants).toEqual([
    ['1', true, false],
    ['2', true, true],
    ['3', false, true],
    ['4', false, false],
  ]);
});

test('regions shrink with a small map, but do not grow with a large one', () => {
  // A full place has radius 26 + 40 = 66. A side of 280 is half of 560 and halves it; a side of
  // 2000 is held at scale 1.
  const radii = [280, 560, 2000].map(
    (side) => layoutRegions([listedPlace('Full', { weight: 40 })], { width: side, height: side })[0]?.r,
  );
  expect(radii).toEqual([33, 66, 66]);
});

test('a point hits the nearest region within reach', () => {
  const regions = [0, 20].map((x) => ({ place: listedPlace(`at ${x}`), x, y: 0, r: 10 }));
  // Reach is 1.4 × 10 = 14, exclusive. At 11 both regions are within reach and the one at 20 is
  // nearer; 33 is 13 away from it and hits, 34 is exactly 14 away and misses.
  expect([9, 11, 33, 34].map((x) => regionAt(regions, { x, y: 0 })?.x)).toEqual([0, 20, 20, undefined]);
});

test('on a crowded map labels give way, to the one pointed at first of all', () => {
  const roomsOf = (count: number, hoveredId: string | null = null) =>
    shareLabelRoom(layoutRegions(manyPlaces(count), size), [hoveredId], Date.now());
  expect(new Set(roomsOf(8).values())).toEqual(new Set(['whole']));

  // Takes a place that got no room among 40, then points at it: a focused place is granted its
  // name and status before the others claim any.
  const hiddenId = [...roomsOf(40)].find(([, room]) => room === 'none')?.[0] ?? '';
  expect(roomsOf(40, hiddenId).get(hiddenId)).toBe('whole');
});
