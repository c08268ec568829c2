/*
 * Opens and closes loops in a place that the caller has already found or started. Both tools write
 * through the PlacesManager, which then refreshes its list.
 */
import { toISO } from '../placeDates';
import { loopPath, placePath } from '../placePaths';
import type { PlaceTool } from './placeTool';

export const holdLoop: PlaceTool<'hold_loop'> = async ({ places, place, startedPrefix }, input) => {
  const { kind, text } = input;
  // A due date without a time counts to the end of that local day.
  await places.write(`${placePath(place.id)}/loops`, 'POST', {
    kind,
    text,
    dueAt: toISO(input.due_at, { endOfDay: true }),
  });
  return { text: `${startedPrefix}Holding in ${place.name}: ${text}.`, placeId: place.id };
};

export const closeLoop: PlaceTool<'close_loop'> = async ({ places, place }, { loop: reference, status }) => {
  const { loops } = await places.detail(place.id);
  const key = reference.trim().toLowerCase();
  // The first open match wins, so " Visa " closes "visa form". Without the check for an empty key,
  // a blank reference would match any loop.
  const loop = loops
    .filter((candidate) => candidate.status === 'open')
    .find(({ id, text }) => id === reference || (key !== '' && text.toLowerCase().includes(key)));
  if (!loop) return { text: `No open loop like "${reference}" in ${place.name}.`, isError: true, placeId: place.id };

  await places.write(loopPath(loop.id), 'PATCH', { status });
  return { text: `Closed in ${place.name}: ${loop.text}.`, placeId: place.id };
};
