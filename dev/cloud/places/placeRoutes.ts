/*
 * Answers requests about a user's places and the things, loops and trail lines in them. A handler
 * with a body reads it first, then finds the place or thing among the stored places and changes it
 * there, with no step to write it back. That reading is the only wait, so no other request can
 * come between lookup and change. A failed lookup throws, so the lines after it can count on a
 * result. Many changes also call touch, whose time orders the list.
 */
import { isSameName } from '@main/places/names';
import { notFound, Refusal, readBody, reply, validate } from '../frame/replies';
import type { CloudContext, CloudFrame, RouteGroup } from '../frame/routeGroup';
import { shortId } from '../frame/shortId';
import { phone, placesWithSparkAtWork } from '../phoneRelay';
import { cloudPlaces } from './cloudPlaces';
import { adoptThing, changeList, mergePlaces } from './placeEdits';
import * as requests from './placeRequests';
import { newPlace, placeDetailOf, placeListItemOf, type StoredPlace, touch, withSummary } from './storedPlace';

export const placeRoutes: RouteGroup = (frame) => {
  placeListRoutes(frame);
  wholePlaceRoutes(frame);
  thingRoutes(frame);
  loopAndTrailRoutes(frame);
};

/**
 * Gives the stored array itself, so a push or a removal outlasts the request.
 */
function placesOf({ store }: Pick<CloudFrame, 'store'>, context: CloudContext): StoredPlace[] {
  return store.of(cloudPlaces, context.var.user.id).places;
}

function requirePlace(places: StoredPlace[], placeId: string): StoredPlace {
  const place = places.find(({ id }) => id === placeId);
  if (!place) throw notFound('Place');
  return place;
}

/**
 * The paths for things carry no place id, so every place is searched, and the owner comes back
 * with the thing for removing and touching.
 */
function requireThing(places: StoredPlace[], thingId: string) {
  for (const place of places) {
    const thing = place.things.find(({ id }) => id === thingId);
    if (thing) return { place, thing };
  }
  throw notFound('Thing');
}

/**
 * The item must be the very object in the array: for a stranger indexOf gives -1, and splice would
 * then drop the last item.
 */
function remove<Item>(items: Item[], item: Item): void {
  items.splice(items.indexOf(item), 1);
}

function placeListRoutes(frame: CloudFrame): void {
  const { api, store } = frame;

  api.get('/me/places', (context) => {
    const { places, isSeeding } = store.of(cloudPlaces, context.var.user.id);
    // ISO times of one format sort as text. toSorted copies, so the stored order stays as it was.
    const latestFirst = places.toSorted((first, second) => second.lastTouchedAt.localeCompare(first.lastTouchedAt));
    const workedIn = placesWithSparkAtWork(store.of(phone, context.var.user.id));
    // Work reported by the phone is marked on a copy only. A place without it keeps its own
    // isWorking.
    const items = latestFirst.map((place) =>
      placeListItemOf(workedIn.has(place.id) ? { ...place, isWorking: true } : place),
    );
    return reply({ items, seeding: isSeeding });
  });

  api.post('/me/places', async (context) => {
    const { name } = await readBody(context, requests.placeCreation);
    const places = placesOf(frame, context);
    // Asking for a name that is already there gives back that place, untouched, with existed set
    // to true.
    const existing = places.find((place) => isSameName(place.name, name));
    const place = existing ?? newPlace(name);
    if (!existing) places.push(place);
    return reply({ place: placeListItemOf(place), existed: existing !== undefined });
  });
}

function wholePlaceRoutes(frame: CloudFrame): void {
  const { api } = frame;

  api.get('/me/places/:id', (context) =>
    reply({ place: placeDetailOf(requirePlace(placesOf(frame, context), context.req.param('id'))) }),
  );

  api.patch('/me/places/:id', async (context) => {
    const { dark, ...fields } = await readBody(context, requests.placeChanges);
    const places = placesOf(frame, context);
    const place = requirePlace(places, context.req.param('id'));
    // The place itself is left out, so it can be saved under its own name. Without a new name
    // nothing matches.
    const namesake = places.find((other) => other !== place && fields.name && isSameName(other.name, fields.name));
    if (namesake) throw new Refusal(409, 'NAME_TAKEN', `There is already a place called ${namesake.name}.`);

    // This comes after the check for a namesake, so a refused change leaves the place as it was.
    Object.assign(place, fields);
    if (fields.state) place.stateAt = new Date().toISOString();
    // A due time belongs to its next step and goes when that is cleared.
    if (fields.next === null) place.nextDueAt = null;
    // Darkening must not go through touch, which would set isDark back to false and renew the
    // time.
    if (dark) place.isDark = true;
    else touch(place);
    return reply();
  });

  api.delete('/me/places/:id', (context) => {
    const places = placesOf(frame, context);
    remove(places, requirePlace(places, context.req.param('id')));
    return reply();
  });

  api.post('/me/places/:id/merge', async (context) => {
    const { intoId } = await readBody(context, requests.merge);
    const places = placesOf(frame, context);
    const source = requirePlace(places, context.req.param('id'));
    // Without this check the place would be merged with itself and then removed.
    if (source.id === intoId) throw new Refusal(400, 'SAME_PLACE', "A place can't be merged into itself.");
    // The target is looked up before mergePlaces runs, so a wrong id fails while both places are
    // still whole.
    mergePlaces(source, requirePlace(places, intoId));
    remove(places, source);
    return reply();
  });
}

function thingRoutes(frame: CloudFrame): void {
  const { api } = frame;

  api.post('/me/places/:id/things', async (context) => {
    const thing = { id: shortId('th'), ...(await readBody(context, requests.thingContent)) };
    adoptThing(requirePlace(placesOf(frame, context), context.req.param('id')), thing);
    return reply({ thing: withSummary(thing) });
  });

  api.patch('/me/places/things/:id', async (context) => {
    const change = await readBody(context, requests.thingChange);
    const places = placesOf(frame, context);
    const { place, thing } = requireThing(places, context.req.param('id'));
    if ('body' in change) {
      // The stored kind and title fill in what the change leaves out, so the content is checked as
      // a whole before it is assigned.
      Object.assign(thing, validate(requests.thingContent, { kind: thing.kind, title: thing.title, ...change }));
    } else {
      // Finding the target first means that a wrong id cannot leave the thing without a place.
      const target = requirePlace(places, change.placeId);
      remove(place.things, thing);
      adoptThing(target, thing);
    }
    // After a move this is still the place the thing came from.
    touch(place);
    return reply({ thing: withSummary(thing) });
  });

  api.delete('/me/places/things/:id', (context) => {
    const { place, thing } = requireThing(placesOf(frame, context), context.req.param('id'));
    remove(place.things, thing);
    touch(place);
    return reply();
  });

  api.post('/me/places/things/:id/list', async (context) => {
    const changes = await readBody(context, requests.listChanges);
    const { place, thing } = requireThing(placesOf(frame, context), context.req.param('id'));
    if (thing.kind !== 'list') throw notFound('List');
    const unmatched = changeList(thing.body, changes);
    touch(place);
    return reply({ thing: withSummary(thing), unmatched });
  });
}

function loopAndTrailRoutes(frame: CloudFrame): void {
  const { api } = frame;

  api.post('/me/places/:id/loops', async (context) => {
    const { kind, text, dueAt = null } = await readBody(context, requests.loopCreation);
    const place = requirePlace(placesOf(frame, context), context.req.param('id'));
    // Touching first lets the new loop carry exactly the place's own time.
    touch(place);
    place.loops.push({ id: shortId('lp'), kind, text, dueAt, status: 'open', createdAt: place.lastTouchedAt });
    return reply();
  });

  api.patch('/me/places/loops/:id', async (context) => {
    const { status } = await readBody(context, requests.loopClosing);
    for (const place of placesOf(frame, context)) {
      const loop = place.loops.find(({ id }) => id === context.req.param('id'));
      if (!loop) continue;
      loop.status = status;
      touch(place);
      return reply();
    }
    throw notFound('Loop');
  });

  api.post('/me/places/:id/trail', async (context) => {
    const { text } = await readBody(context, requests.trailLine);
    const place = requirePlace(placesOf(frame, context), context.req.param('id'));
    touch(place);
    // The newest line goes in front, because placeDetailOf keeps only the start of the trail.
    place.trail.unshift({ id: shortId('tr'), at: place.lastTouchedAt, text });
    return reply();
  });
}
