/*
 * Names a click from the items of a screen map, by their distance to the point. One list sorted by
 * distance serves both the target and the nearby texts.
 */
import { distanceToRect, rectArea } from '@common/geometry/rect';
import type { DisplayPoint } from '@common/geometry/spaces';
import type { ScreenMapItem } from '@main/screen/map/screenMap';
import type { ClickEvent } from '../demonstration';

const targetSnapRadius = 40;
const nearbyRadius = 160;
const maximumNearby = 4;

/** The target is the smallest item under the point, or else the nearest one that the click only just missed. */
export function labelClick(
  point: DisplayPoint,
  items: readonly ScreenMapItem[],
): Pick<ClickEvent, 'target' | 'nearby'> {
  const byDistance = items
    .map((item) => ({ item, distance: distanceToRect(point, item.local) }))
    .sort((first, second) => first.distance - second.distance);
  const within = (radius: number) => byDistance.filter(({ distance }) => distance <= radius).map(({ item }) => item);

  const [smallestUnderPoint] = within(0).sort((first, second) => rectArea(first.local) - rectArea(second.local));
  // The list is sorted, so the first item within 40 is the closest.
  const target = smallestUnderPoint ?? within(targetSnapRadius)[0];
  // The target and blank texts turn into an empty array, which flatMap drops, so neither uses up
  // one of the four places.
  const nearby = within(nearbyRadius).flatMap((item) => (item !== target && item.text.trim()) || []);
  return { target: target ? nameOf(target) : null, nearby: nearby.slice(0, maximumNearby) };
}

function nameOf({ text, role }: ScreenMapItem): string {
  return role ? `${text} (${role})` : text;
}
