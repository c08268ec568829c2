/*
 * Handles the tools that act on a place as a whole: filing into it, showing it, and renaming,
 * resting or merging it. Filing and changing send only PATCH and POST requests and word their
 * answers from the place at hand and the input, while showing fetches the place's detail first.
 */
import { toolError } from '@main/brain/tools/toolResult';
import { describePlace } from '../describePlace';
import { toISO } from '../placeDates';
import { placePath } from '../placePaths';
import { type PlaceTool, unknownPlace } from './placeTool';

export const fileInPlace: PlaceTool<'file_in_place'> = async ({ places, place, startedPrefix }, input) => {
  const { line, state, next, next_due: nextDue } = input;
  // Null clears the date, while undefined means that it wasn't mentioned and must not count as a
  // change. A date without a time runs to the end of its day.
  const changes = { state, next, nextDueAt: nextDue === null ? null : toISO(nextDue, { endOfDay: true }) };
  const hasChanges = Object.values(changes).some((value) => value !== undefined);

  // Any write relights a dark place, even an empty one.
  if (hasChanges || place.isDark) await places.write(placePath(place.id), 'PATCH', changes);
  // Sent second, so if this fails the new state is already saved.
  if (line) await places.write(`${placePath(place.id)}/trail`, 'POST', { text: line });
  // For a place just started, "Started Car." stands in for "Filed in Car.".
  return { text: startedPrefix.trimEnd() || `Filed in ${place.name}.`, placeId: place.id };
};

export const showPlace: PlaceTool<'show_place'> = async ({ places, place }) => ({
  text: describePlace(await places.detail(place.id)),
  placeId: place.id,
});

export const changePlace: PlaceTool<'change_place'> = async ({ places, place }, input) => {
  const { merge_into: mergeInto, rename_to: name, go_dark: dark } = input;
  // A merge returns early, so a new name or go_dark in the same call is ignored.
  if (mergeInto) {
    const target = await places.findAfterWrites(mergeInto);
    if (!target) return unknownPlace(places, mergeInto);
    // A merge ends with the place going away, and a name's beginning can find the very same one.
    if (target.id === place.id) return toolError(`${place.name} can't be merged into itself.`);
    await places.write(`${placePath(place.id)}/merge`, 'POST', { intoId: target.id });
    return { text: `Merged ${place.name} into ${target.name}.`, placeId: target.id };
  }

  // Compared with undefined because go_dark: false is a real request, the one that lights the
  // place again.
  if (name === undefined && dark === undefined) return toolError('Nothing to change.');
  await places.write(placePath(place.id), 'PATCH', { name, dark });
  const renamed = name === undefined ? '' : ` is now ${name}`;
  const light = dark ? ' is resting (dark)' : ' is lit again';
  return { text: `${place.name}${renamed}${dark === undefined ? '' : light}.`, placeId: place.id };
};
