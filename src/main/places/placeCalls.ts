/*
 * Answers a page's requests about places by passing them to the PlacesManager. What the page sends
 * is of unknown type, so each id and change set is checked inside the callback, before a path is
 * built, and a bad one comes back to the page as an error answer.
 */
import { absentUnless } from '@common/fieldSchemas';
import { cloudId, type PageCalls, placeCall, placeWrite, requireArgument } from '@main/shell/pageCalls';
import { z } from 'zod';
import { loopPath, placePath, thingPath } from './placePaths';
import type { PlacesManager } from './placesManager';

const maximumChangedItems = 100;

/**
 * Anything but a string is dropped before the cut, so only strings count towards the hundred: [7,
 * 'a'] becomes ['a'].
 */
const itemIds = absentUnless(
  z.array(z.unknown()).transform((ids) => ids.filter((id) => typeof id === 'string').slice(0, maximumChangedItems)),
);
const listChanges = z.object({ check: itemIds, uncheck: itemIds, remove: itemIds });

/** What the place sheet may ask for. */
export function placeCalls(
  places: PlacesManager,
): PageCalls<'getPlace' | 'setPlaceDark' | 'changePlaceList' | 'deletePlace' | 'deletePlaceThing' | 'endPlaceLoop'> {
  const placeId = (sent: unknown) => requireArgument(cloudId, sent, 'No place.');

  return {
    getPlace: (_sender, id) => placeCall(() => places.detail(placeId(id))),
    // Only a literal true darkens the place; any other value is sent as false.
    setPlaceDark: (_sender, id, isDark) =>
      placeWrite(() => places.write(placePath(placeId(id)), 'PATCH', { dark: isDark === true })),
    deletePlace: (_sender, id) => placeWrite(() => places.write(placePath(placeId(id)), 'DELETE')),
    changePlaceList: (_sender, id, changes) =>
      placeWrite(() => {
        // A list is itself a thing, so its changes go to a path below that thing's.
        const path = `${thingPath(requireArgument(cloudId, id, 'No list.'))}/list`;
        return places.write(path, 'POST', requireArgument(listChanges, changes, 'No list.'));
      }),
    deletePlaceThing: (_sender, id) =>
      placeWrite(() => places.write(thingPath(requireArgument(cloudId, id, 'No thing.')), 'DELETE')),
    endPlaceLoop: (_sender, id) =>
      placeWrite(() => places.write(loopPath(requireArgument(cloudId, id, 'No loop.')), 'PATCH', { status: 'ended' })),
  };
}
