import { distance, type Point } from '@common/geometry/point';
import type { Size } from '@common/geometry/rect';
import { fullTurn } from '@common/numbers';
import type { Place } from '@common/places/place';
import { fullnessOf } from './constellation';
import { hash } from './seededRandom';

const firstAngle = -Math.PI / 2 + 0.35;
const angleJitter = 0.35;
const angleSalt = 3;
const distanceSalt = 5;
const fullScaleSide = 560;
const hitRadii = 1.4;

/** Where a place lies on the map, in the canvas's CSS pixels. */
export interface Region extends Point {
  place: Place;
  r: number;
}

/** A little above the middle, since labels hang below their regions. */
export function coreOf({ width, height }: Size): Point {
  return { x: width / 2, y: height * 0.47 };
}

/** Clockwise on an ellipse, oldest first, so that working in a place never moves it past its neighbours. */
export function layoutRegions(places: readonly Place[], { width, height }: Size): Region[] {
  const core = coreOf({ width, height });
  const reach = { x: Math.min(width * 0.38, height * 0.55), y: height * 0.32 };
  const scale = Math.min(1, Math.min(width, height) / fullScaleSide);
  const step = fullTurn / places.length;

  return places
    .toSorted((first, second) => compareTexts(first.createdAt, second.createdAt) || compareTexts(first.id, second.id))
    .map((place, index) => {
      const angle = firstAngle + (index + (hash(place.id, angleSalt) - 0.5) * angleJitter) * step;
      const dimness = place.isDark ? 1 : 1 - place.brightness;
      const outwards = 0.74 + hash(place.id, distanceSalt) * 0.12 + dimness * 0.06;
      return {
        place,
        x: core.x + Math.cos(angle) * reach.x * outwards,
        y: core.y + Math.sin(angle) * reach.y * outwards,
        r: (place.isDark ? 22 : 26 + fullnessOf(place) * 40) * scale,
      };
    });
}

export function regionAt(regions: readonly Region[], point: Point): Region | undefined {
  return regions
    .filter((region) => distance(region, point) < region.r * hitRadii)
    .sort((first, second) => distance(first, point) - distance(second, point))[0];
}

function compareTexts(first: string, second: string): number {
  return Number(first > second) - Number(first < second);
}
