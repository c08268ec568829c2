import { type Rect, rectsOverlap } from '@common/geometry/rect';
import type { Place } from '@common/places/place';
import { lastTouchedLine, placeStatusLine } from '@common/places/placeStatus';
import type { Region } from './regions';

export const labelGap = 4;
export const maximumLabelWidth = 150;

// Estimates on the generous side: a label is judged before it is laid out.
const nameLetterWidth = 7.2;
const statusLetterWidth = 7;
const nameHeight = 17;
const statusHeight = 13;

/** How much of a label shows. */
export type LabelRoom = 'whole' | 'name' | 'none';

export function labelStatusOf(place: Place, now: number): string {
  return place.isDark ? `resting · ${lastTouchedLine(place, now)}` : placeStatusLine(place, now);
}

/**
 * On a crowded map the labels would be written over each other. Those of the places in focus and of the most urgent
 * ones keep their room; the others lose their status line, or wait until the user points at their region.
 */
export function shareLabelRoom(regions: Region[], focusedIds: (string | null)[], now: number): Map<string, LabelRoom> {
  const isFocused = ({ place }: Region) => focusedIds.includes(place.id);
  const byClaim = regions.toSorted((first, second) => claimOf(second.place) - claimOf(first.place));
  const focused = focusedIds.flatMap((id) => regions.filter(({ place }) => place.id === id));
  const others = byClaim.filter((region) => !isFocused(region));

  const rooms = new Map(regions.map(({ place }): [string, LabelRoom] => [place.id, 'none']));
  const taken: Rect[] = [];
  function grant(region: Region, room: LabelRoom, rect: Rect): void {
    if (taken.some((other) => rectsOverlap(other, rect))) return;
    taken.push(rect);
    rooms.set(region.place.id, room);
  }
  function grantNamesThenStatuses(group: Region[]): void {
    for (const region of group)
      grant(region, 'name', lineRect(region, 0, region.place.name.length * nameLetterWidth, nameHeight));
    for (const region of group.filter(({ place }) => rooms.get(place.id) === 'name')) {
      const width = labelStatusOf(region.place, now).length * statusLetterWidth;
      grant(region, 'whole', lineRect(region, nameHeight + 1, width, statusHeight));
    }
  }

  grantNamesThenStatuses([...new Set(focused)]);
  grantNamesThenStatuses(others);
  return rooms;
}

function claimOf({ isDark, isWaitingOnYou, isWorking, warmth, brightness }: Place): number {
  return isDark ? -1 : Number(isWaitingOnYou) + Number(isWorking) + warmth + brightness;
}

function lineRect({ x, y, r }: Region, top: number, textWidth: number, height: number): Rect {
  const width = Math.min(maximumLabelWidth, textWidth);
  return { x: x - width / 2, y: y + r + labelGap + top, width, height };
}
