/*
 * Builds a fresh set of places in their stored form, ready to be shown and changed. sample lays
 * the fields of one place over the blank record from newPlace, while the small builders below make
 * its things, loops and trail lines. All times pass through inDays, where negative days lie in the
 * past and positive ones ahead. Every call makes new objects and reads the clock again, so changes
 * to one set do not reach the next.
 */
import { dayMs } from '@common/durations';
import type { PlaceLoop } from '@common/places/place';
import { normalizedName } from '@main/places/names';
import { shortId } from '../frame/shortId';
import { newPlace, type StoredPlace, type StoredThing, type ThingContent } from './storedPlace';

/** The demo's places. Their times are counted in days from now, so that something is always coming up. */
export function samplePlaces(): StoredPlace[] {
  // The two numbers after a name are the days of its creation and of its last touch; -0.2 is 4.8
  // hours ago. The spread of last touches gives different brightness: Running at -9 gets 1 - 9/30
  // = 0.7, Reading at -16 about 0.47, and Tax return at -75 is held at 0.
  return [
    lisbonTrip(),
    sample('Groceries', [-70, -0.2], {
      state: 'The weekend shop is half planned.',
      things: [list('Shopping', ['lemons', 'oat milk', 'sourdough', 'basil'], ['coffee beans'])],
      trail: trail([-0.2, 'Added basil for the pesto'], [-6, 'Cleared last week’s list']),
    }),
    sample('Linear algebra', [-60, -1.3], {
      state: 'Eigenvalues have clicked; diagonalizing is still slow.',
      next: 'Work through problem set 6',
      nextDueAt: inDays(8.5),
      things: [
        thing({ kind: 'doc', title: 'Formula sheet', body: { text: 'det(A − λI) = 0\nA = PDP⁻¹\ntr(A) = Σλ' } }),
        table('Quiz results', ['Topic', 'Score'], ['Vectors', '9/10'], ['Matrices', '8/10'], ['Determinants', '7/10']),
        list('Come back to', ['Why symmetric matrices diagonalize', 'Geometric multiplicity'], ['Cofactor expansion']),
      ],
      trail: trail([-1.3, 'Drew eigenvectors as unturned arrows'], [-4, 'Quizzed on determinants']),
    }),
    sample('Kitchen', [-50, -3.2], {
      state: 'Two quotes are in; the tiles are chosen.',
      next: 'Pick a fitter',
      things: [
        table(
          'Quotes',
          ['Fitter', 'Price', 'Start'],
          ['Hale & Sons', '€8,400', 'in 3 weeks'],
          ['Nordkök', '€7,950', 'in 6 weeks'],
        ),
      ],
      loops: [loop('waiting', 'Choose between the two quotes')],
    }),
    sample('Website launch', [-40, -0.1], {
      isWorking: true,
      state: 'The copy is final; the pricing page is being checked.',
      next: 'Send the preview to Maya',
      things: [
        list(
          'Before launch',
          ['Check the pricing page', 'Write the announcement', 'Set up redirects'],
          ['Final copy', 'Photos'],
        ),
      ],
      trail: trail([-0.1, 'Started checking every link'], [-2, 'Signed off the copy']),
    }),
    sample('Running', [-30, -9], {
      state: 'Up to 12 km on Sundays.',
      things: [table('Long runs', ['Week', 'Distance'], ['1', '8 km'], ['2', '10 km'], ['3', '12 km'])],
    }),
    sample('Reading', [-25, -16], { things: [list('To read', ['Middlemarch', 'The Odyssey'])] }),
    sample('Tax return', [-120, -75], { isDark: true, state: 'Filed, and the refund has arrived.' }),
  ];
}

/** It holds one thing of every kind. */
function lisbonTrip(): StoredPlace {
  // An event counts as done when its day is negative: the booking at -5 is done, the arrival at 18
  // is not.
  const event = (days: number, title: string) => ({ id: shortId('row'), at: inDays(days), title, done: days < 0 });
  // The next step in 1.5 days comes before the loop due in 6, so it sets the warmth: 1 - 1.5/10 =
  // 0.85.
  return sample('Lisbon trip', [-80, -0.05], {
    state: 'The flat is booked; flights still cost too much.',
    next: 'Book the Sintra train',
    nextDueAt: inDays(1.5),
    things: [
      list('Packing', ['Walking shoes', 'Plug adapter', 'Rain jacket'], ['Passports']),
      thing({
        kind: 'timeline',
        title: 'Itinerary',
        body: {
          events: [
            event(-5, 'Booked the flat'),
            event(18, 'Arrive, dinner in Alfama'),
            event(19, 'Sintra by train'),
            event(21, 'Fly home'),
          ],
        },
      }),
      table(
        'Budget',
        ['What', 'Planned', 'Paid'],
        ['Flat', '€420', '€420'],
        ['Flights', '€360', '–'],
        ['Food', '€250', '–'],
      ),
      thing({
        kind: 'doc',
        title: 'Tips from Maya',
        body: {
          text: 'Take tram 28 before nine, while there are still seats.\n\nThe best view is from Senhora do Monte at dusk.',
        },
      }),
      thing({
        kind: 'watch',
        title: 'Flight price',
        body: {
          target: 'the Friday morning flight',
          condition: 'a fare under €180',
          every: 'day',
          lastSeen: '€204 return',
          lastCheckedAt: inDays(-0.1),
          lastHitAt: null,
          lastNote: 'Down €12 since last week.',
        },
      }),
    ],
    loops: [loop('due', 'Free cancellation of the flat ends', 6), loop('watch', 'Strike days on the Sintra line')],
    trail: trail(
      [-0.05, 'Planned the day in Sintra'],
      [-2, 'Set a watch on the fare'],
      [-5, 'Booked the flat in Alfama'],
    ),
  });
}

/** Its id follows from its name, so that it has the same constellation in every demo. */
function sample(name: string, [created, touched]: [number, number], fields: Partial<StoredPlace>): StoredPlace {
  // The given fields are spread last and win over the values worked out here. A state is dated to
  // the last touch; a place without one, such as Reading, gets null. Two samples must not share a
  // name, or they would share an id.
  return newPlace(name, {
    id: `pl_${normalizedName(name)}`,
    createdAt: inDays(created),
    lastTouchedAt: inDays(touched),
    stateAt: fields.state ? inDays(touched) : null,
    ...fields,
  });
}

/**
 * The id comes from the title alone, without the place. Titles must therefore differ across all
 * samples, since a thing is looked up by id through every place and the first match wins.
 */
function thing(content: ThingContent): StoredThing {
  return { id: `th_${normalizedName(content.title)}`, ...content };
}

function list(title: string, open: string[], done: string[] = []): StoredThing {
  // Open items come first. Done is decided by the text, so a text given in both lists would be
  // done in both spots. Packing has three open and one done, which is summed up as "3 of 4 left".
  const items = [...open, ...done].map((text) => ({ id: shortId('row'), text, done: done.includes(text) }));
  return thing({ kind: 'list', title, body: { items } });
}

/**
 * Cells belong to columns by position, so each row needs its values in the order of the columns.
 */
function table(title: string, columns: string[], ...rows: string[][]): StoredThing {
  return thing({ kind: 'table', title, body: { columns, rows } });
}

function loop(kind: PlaceLoop['kind'], text: string, dueInDays?: number): PlaceLoop {
  // Comparing with undefined keeps 0 as a real due time, meaning now.
  const dueAt = dueInDays === undefined ? null : inDays(dueInDays);
  return { id: shortId('lp'), kind, text, dueAt, status: 'open', createdAt: inDays(-3) };
}

/**
 * Entries must be given newest first, the order in which the routes store a trail and
 * placeDetailOf cuts it.
 */
function trail(...entries: [days: number, text: string][]) {
  return entries.map(([days, text]) => ({ id: shortId('tr'), at: inDays(days), text }));
}

/**
 * Fractions work: -0.05 days is 72 minutes ago. The text is in UTC and of one format, which
 * sorting by time relies on.
 */
function inDays(days: number): string {
  return new Date(Date.now() + days * dayMs).toISOString();
}
