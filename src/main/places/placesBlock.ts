/*
 * Writes the list of places as lines between two tags. Lit places keep the order they came in and
 * get details up to a limit, while dark ones share one line of names.
 */
import type { Place, PlaceLoop } from '@common/places/place';
import { placeStatusLine } from '@common/places/placeStatus';
import { nameThing } from './describePlace';
import { localDay } from './placeDates';

const maximumLitPlaces = 14;

/** What a brain is told of the user's places with every request. Those at rest are only named. */
export function formatPlacesBlock(places: readonly Place[], { hasEveryPlace = true } = {}): string {
  // Read once, so that each status is told from the same moment.
  const now = Date.now();
  const lit = places.filter(({ isDark }) => !isDark).slice(0, maximumLitPlaces);
  const darkNames = places.filter(({ isDark }) => isDark).map(({ name }) => name);

  const lines = lit.flatMap((place) => placeLines(place, now));
  if (darkNames.length > 0) lines.push(`dark (resting): ${darkNames.join(', ')}`);
  // Comes before the empty case, so that a list that couldn't be read isn't reported as having no
  // places.
  if (!hasEveryPlace) lines.push("the user may have places that can't be read right now.");
  else if (places.length === 0) lines.push('no places yet.');
  return ['<places>', ...lines, '</places>'].join('\n');
}

function placeLines(place: Place, now: number): string[] {
  // The keys are printed as labels in this order, and a label with empty text is left out.
  const details = {
    'where we are': place.state,
    next: place.next,
    things: place.things.map(nameThing).join('; '),
    loops: place.openLoops.map(nameLoop).join('; '),
  };
  return [
    `- ${place.name} [${place.id}] ${placeStatusLine(place, now)}${place.isWorking ? ', a spark is working here' : ''}`,
    ...Object.entries(details).flatMap(([label, text]) => (text ? `  ${label}: ${text}` : [])),
  ];
}

function nameLoop({ kind, text, dueAt }: PlaceLoop): string {
  return `${kind}: ${text}${dueAt ? ` (due ${localDay(dueAt)})` : ''}`;
}
