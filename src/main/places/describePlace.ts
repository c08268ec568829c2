/*
 * Turns one place into indented text: a heading, its state and next step, then its things, open
 * loops and trail. The kind of a thing decides how its body is written, and docs, tables and the
 * trail are cut to fixed lengths. Dates go through the local-time helpers, and nothing is fetched
 * or changed here.
 */
import type { PlaceDetail } from '@common/places/place';
import { placeStatusLine } from '@common/places/placeStatus';
import type { PlaceThing, PlaceThingOf, PlaceThingSummary } from '@common/places/placeThing';
import { cutTo } from '@common/text';
import { localDay, localMinute } from './placeDates';

const maximumDocLength = 4000;
const maximumTableRows = 60;
const maximumTrailEntries = 12;
const emptyThing = '  (empty)';
const cadenceAdverbs = { hour: 'hourly', day: 'daily', week: 'weekly' };

/** A whole place, for a brain to read. */
export function describePlace(place: PlaceDetail): string {
  // Each line leads with the loop's id, since closing a loop takes the id as well as a part of the
  // text.
  const loops = place.loops
    .filter(({ status }) => status === 'open')
    .map(({ id, kind, text, dueAt }) => `  ${id} ${kind}: ${text}${dueNote(dueAt)}`);
  // Takes the first twelve entries in the order they came; nothing is sorted here.
  const trail = place.trail.slice(0, maximumTrailEntries).map(({ at, text }) => `  ${localDay(at)} ${text}`);

  return [
    `${place.name} (${place.id}), ${place.isDark ? 'dark' : 'lit'}, ${placeStatusLine(place)}`,
    `where we are: ${place.state || '(not written yet)'}`,
    `next: ${place.next || 'nothing waiting'}${dueNote(place.nextDueAt)}`,
    ...place.things.flatMap((thing) => [`${nameThing(thing)}:`, describeThing(thing)]),
    ...(loops.length > 0 ? ['loops:', ...loops] : []),
    ...(trail.length > 0 ? ['trail:', ...trail] : []),
  ].join('\n');
}

export function nameThing({ kind, title, summary }: PlaceThingSummary): string {
  return `${kind} "${title}" (${summary})`;
}

function describeThing({ kind, body }: PlaceThing): string {
  switch (kind) {
    case 'list':
      // Joining no items gives an empty string, which `||` turns into the empty mark.
      return body.items.map(({ done, text }) => `  ${done ? '[x]' : '[ ]'} ${text}`).join('\n') || emptyThing;
    case 'doc':
      return cutTo(body.text, maximumDocLength) || emptyThing;
    case 'table':
      // The header row is added after the cut, so a table of 100 rows gives 61 lines.
      return [body.columns, ...body.rows.slice(0, maximumTableRows)].map((cells) => cells.join(' | ')).join('\n');
    case 'timeline':
      return body.events
        .map(({ at, title, done }) => `  ${at ? localMinute(at) : 'undated'}: ${title}${done ? ' (done)' : ''}`)
        .join('\n');
    case 'watch':
      return describeWatch(body);
  }
}

function describeWatch(watch: PlaceThingOf<'watch'>['body']): string {
  const checked = watch.lastCheckedAt ? ` (checked ${localDay(watch.lastCheckedAt)})` : '';
  // The parts share one line, as in "watching fares for a drop, daily on the Desk; not checked
  // yet".
  return [
    `  watching ${watch.target} for ${watch.condition}, ${cadenceAdverbs[watch.every]} on the Desk`,
    watch.lastSeen ? `last seen: ${watch.lastSeen}${checked}` : 'not checked yet',
    ...(watch.lastNote ? [`note: ${watch.lastNote}`] : []),
  ].join('; ');
}

function dueNote(dueAt: string | null): string {
  return dueAt ? ` (due ${localMinute(dueAt)})` : '';
}
