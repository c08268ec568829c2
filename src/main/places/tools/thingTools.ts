/*
 * Writes lists, docs, tables, timelines and watches into the place that runPlaceTool has settled
 * on. Both tools first look for a thing of the same title and kind and create one only when there
 * is none. The cloud's answer is parsed, and its summary goes into the sentence that the tool
 * returns.
 */
import { type PlaceThing, placeThingSummarySchema } from '@common/places/placeThing';
import type { PlaceToolInput } from '@main/brain/tools/placeToolSchemas';
import { z } from 'zod';
import { toISO } from '../placeDates';
import { placePath, thingPath } from '../placePaths';
import { type PlaceAtHand, type PlaceTool, unknownPlace } from './placeTool';

const thingAnswer = z.object({ thing: placeThingSummarySchema });
/**
 * An answer that leaves out unmatched means that every item was found.
 */
const listAnswer = thingAnswer.extend({ unmatched: z.array(z.string()).default([]) });

export const updateList: PlaceTool<'update_list'> = async (atHand, input) => {
  const { places, place, startedPrefix } = atHand;
  const { list: title, move_to: moveTo, add, check, uncheck, remove, clear_checked: clearChecked } = input;

  const existing = await places.findThing(place.id, title, 'list');
  // Only adding can bring a list into being; checking, removing or moving needs one that exists.
  if (!existing && !add?.length) {
    const text = `${place.name} has no list "${title}"${moveTo ? ' to move' : ''}.`;
    return { text, isError: true, placeId: place.id };
  }
  // Looked up before the first write, so an unknown target leaves no new list behind and changes
  // no item.
  const target = moveTo ? await places.findAfterWrites(moveTo) : null;
  if (moveTo && !target) return unknownPlace(places, moveTo);

  // A new list is made in the place at hand even when it is bound for another; the move follows as
  // a write of its own.
  const list = existing ?? (await createThing(atHand, { kind: 'list', title, body: { items: [] } })).thing;
  if (target) {
    await places.write(thingPath(list.id), 'PATCH', { placeId: target.id });
    // Empty arrays count as no change, so a move with add: [] still answers "Moved".
    const changesItems = clearChecked || [add, check, uncheck, remove].some((items) => items?.length);
    if (!changesItems) {
      return { text: `Moved "${list.title}" from ${place.name} to ${target.name}.`, placeId: target.id };
    }
  }

  const changes = { add, check, uncheck, remove, clearChecked };
  // Addressed by the list's id, so it works the same after a move. If it fails, the creation and
  // the move before it stay done.
  const { thing, unmatched } = await places.writeAndRead(`${thingPath(list.id)}/list`, 'POST', changes, listAnswer);
  const home = target ?? place;
  const newListNote = existing ? '' : `New list, say where it went: "${list.title}" in ${home.name}. `;
  const unmatchedNote = unmatched.length > 0 ? ` Not on the list: ${unmatched.join(', ')}.` : '';
  return {
    text: `${startedPrefix}${newListNote}${list.title} in ${home.name}: ${thing.summary}.${unmatchedNote}`,
    placeId: home.id,
  };
};

export const writeThing: PlaceTool<'write_thing'> = async (atHand, input) => {
  const { places, place, startedPrefix } = atHand;
  // The kind is part of the search, so a doc and a table may share a title without replacing each
  // other.
  const existing = await places.findThing(place.id, input.title, input.kind);
  const body = bodyFrom(input, existing);
  const { thing } = existing
    ? await places.writeAndRead(thingPath(existing.id), 'PATCH', { body }, thingAnswer)
    : await createThing(atHand, { kind: input.kind, title: input.title, body });

  const verb = existing ? 'Updated' : 'Saved';
  return {
    text: `${startedPrefix}${verb} ${thing.kind} "${thing.title}" in ${place.name} (${thing.summary}).`,
    placeId: place.id,
  };
};

function createThing({ places, place }: PlaceAtHand, thing: Pick<PlaceThing, 'kind' | 'title'> & { body: object }) {
  return places.writeAndRead(`${placePath(place.id)}/things`, 'POST', thing, thingAnswer);
}

/**
 * Builds the whole body, since what is sent takes the old one's place. Whatever should survive an
 * update has to be copied from existing here.
 */
function bodyFrom(input: PlaceToolInput<'write_thing'>, existing: PlaceThing | null): object {
  switch (input.kind) {
    case 'doc': {
      // Appending "water" to "sow" gives the two with a blank line between. An empty part is
      // filtered out, so a first text doesn't begin with blank lines.
      const kept = input.append && existing?.kind === 'doc' ? existing.body.text : '';
      return { text: [kept, input.text].filter(Boolean).join('\n\n') };
    }
    case 'table':
      return { columns: input.columns ?? [], rows: input.rows ?? [] };
    case 'timeline':
      // An event without a date is stored with null, and one without done as not done.
      return {
        events: (input.events ?? []).map(({ at, title, done = false }) => ({ at: toISO(at) ?? null, title, done })),
      };
    case 'watch': {
      // Only null or undefined falls back to the kept value, so an empty string does replace it.
      // The results of earlier checks can't be set by the input and are carried over, or each edit
      // would wipe them.
      const kept = existing?.kind === 'watch' ? existing.body : null;
      return {
        target: input.target ?? kept?.target ?? '',
        condition: input.condition ?? kept?.condition ?? '',
        lastSeen: input.last_seen ?? kept?.lastSeen ?? null,
        every: input.check_every ?? kept?.every ?? 'day',
        lastCheckedAt: kept?.lastCheckedAt ?? null,
        lastHitAt: kept?.lastHitAt ?? null,
        lastNote: kept?.lastNote ?? null,
      };
    }
  }
}
