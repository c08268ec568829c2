/*
 * Defines what is kept of a place and turns it into the answers sent out. newPlace makes a full
 * record and touch renews it, while placeDetailOf works out the values that depend on the clock or
 * on the contents. placeListItemOf starts from that detail and cuts it down, so both answers
 * agree.
 */
import { dayMs } from '@common/durations';
import { clamp01, sum } from '@common/numbers';
import type { Place, PlaceDetail } from '@common/places/place';
import type { PlaceThing, PlaceThingKind, PlaceThingOf } from '@common/places/placeThing';
import { countOf, truncate } from '@common/text';
import { shortId } from '../frame/shortId';

/**
 * Brightness falls from 1 to 0 over this many days without a touch.
 */
const fadingDays = 30;
/**
 * Warmth rises from 0 to 1 over this many days before the soonest due time, and stays at 1 once
 * that has passed.
 */
const warmingDays = 10;
const recentTrailLength = 30;
const weightOfThing = 3;
const watchSummaryLength = 32;

/**
 * Mapping over the kinds and then indexing gives a union with one member per kind, which keeps
 * each body tied to its kind.
 */
export type ThingContent = {
  [Kind in PlaceThingKind]: Pick<PlaceThingOf<Kind>, 'kind' | 'title' | 'body'>;
}[PlaceThingKind];
export type StoredThing = ThingContent & { id: string };

type WorkedOut = 'brightness' | 'weight' | 'warmth' | 'isWaitingOnYou' | 'soonestDueAt' | 'openLoops' | 'things';

/** What is kept of a place. The rest is worked out for each answer, since it changes with the time. */
export type StoredPlace = Omit<PlaceDetail, WorkedOut> & { things: StoredThing[] };

export function newPlace(name: string, fields: Partial<StoredPlace> = {}): StoredPlace {
  const now = new Date().toISOString();
  return {
    id: shortId('pl'),
    name,
    createdAt: now,
    lastTouchedAt: now,
    isDark: false,
    isWorking: false,
    state: null,
    stateAt: null,
    next: null,
    nextDueAt: null,
    things: [],
    loops: [],
    trail: [],
    ...fields,
  };
}

/** Any work in a place lights it again. */
export function touch(place: StoredPlace): void {
  place.lastTouchedAt = new Date().toISOString();
  place.isDark = false;
}

export function placeDetailOf(place: StoredPlace): PlaceDetail {
  const openLoops = place.loops.filter(({ status }) => status === 'open');
  // Closed loops no longer count towards the due time.
  const dueTimes = [place.nextDueAt, ...openLoops.map(({ dueAt }) => dueAt)].filter((time) => time !== null);
  // ISO times sort as text, so the first is the soonest. With no due time at all the default makes
  // it null.
  const [soonestDueAt = null] = dueTimes.sort();
  return {
    ...place,
    things: place.things.map(withSummary),
    trail: place.trail.slice(0, recentTrailLength),
    openLoops,
    soonestDueAt,
    isWaitingOnYou: openLoops.some(({ kind }) => kind === 'waiting'),
    brightness: clamp01(1 + daysUntil(place.lastTouchedAt) / fadingDays),
    warmth: soonestDueAt ? clamp01(1 - daysUntil(soonestDueAt) / warmingDays) : 0,
    weight:
      sum(place.things.map((thing) => weightOfThing + entriesIn(thing))) + place.loops.length + place.trail.length,
  };
}

export function placeListItemOf(place: StoredPlace): Place {
  const { loops: _loops, trail: _trail, things, ...item } = placeDetailOf(place);
  return { ...item, things: things.map(({ id, kind, title, summary }) => ({ id, kind, title, summary })) };
}

export function withSummary(thing: StoredThing): PlaceThing {
  return { ...thing, summary: summaryOf(thing) };
}

function summaryOf({ kind, body }: StoredThing): string {
  switch (kind) {
    case 'list':
      return body.items.length > 0
        ? `${body.items.filter(({ done }) => !done).length} of ${body.items.length} left`
        : 'empty';
    case 'doc':
      // Splitting an empty text still yields one empty string; the filter drops it, so the count
      // is 0.
      return countOf(body.text.split(/\s+/).filter(Boolean).length, 'word');
    case 'table':
      return countOf(body.rows.length, 'row');
    case 'timeline':
      return countOf(body.events.length, 'event');
    case 'watch':
      return truncate(body.lastSeen ?? 'not checked yet', watchSummaryLength);
  }
}

/**
 * The Lisbon sample shows the weight: its things hold 4, 4, 3, 1 and 1 entries, so 5 × 3 + 13 =
 * 28, and 2 loops and 3 trail lines make 33.
 */
function entriesIn({ kind, body }: StoredThing): number {
  if (kind === 'list') return body.items.length;
  if (kind === 'table') return body.rows.length;
  return kind === 'timeline' ? body.events.length : 1;
}

/**
 * Past times come out negative, which is why brightness adds this value and warmth subtracts it.
 */
function daysUntil(iso: string): number {
  return (Date.parse(iso) - Date.now()) / dayMs;
}
