/*
 * Runs recall against a test store whose clock stands still and whose embedder is given a
 * similarity for chosen texts, so that ranks can be worked out by hand. Facts and episodes go in
 * through the store's own methods, and the results are reduced to their texts before they are
 * compared. The cases cover fusion of words and meaning, the pull of salience, scripts with
 * combining marks, time ranges and the later filling in of vectors.
 */
import { dayMs } from '@common/durations';
import { embedderWith, testMemoryStore } from '@dev/testing/underTest/testMemory';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { MemoryStore, RecallOptions } from '../memoryStore';
import type { EmbedTexts } from '../vectors';
import { buildKeywordQuery } from './ranking';

/**
 * Months count from zero, so this is noon on March 5.
 */
const now = new Date(2026, 2, 5, 12).getTime();
const daysAgo = (days: number) => now - days * dayMs;

beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

async function rememberAll(store: MemoryStore, statements: string[]): Promise<void> {
  // One at a time, because the order of storing decides between facts that match equally well.
  for (const statement of statements) await store.remember({ statement });
  // Lets work that `remember` started without waiting for it, such as embedding, finish before the
  // test goes on.
  await vi.advanceTimersByTimeAsync(0);
}

async function recalled(store: MemoryStore, query: string, options?: RecallOptions) {
  const { facts, formerFacts, episodes } = await store.recall(query, options);
  return {
    facts: facts.map(({ statement }) => statement),
    formerFacts: formerFacts.map(({ statement }) => statement),
    episodes: episodes.map(({ userText }) => userText),
  };
}

// A word needs two characters, which drops the "s" of "what's" and leaves nothing of "a ? I". The
// second "tea" is a repeat and is dropped too.
it.each([
  ["what's my dog's name", '"what" OR "my" OR "dog" OR "name"'],
  ['NEAR(tea "tea") OR body:café*', '"near" OR "tea" OR "or" OR "body" OR "café"'],
  ['a ? I', null],
])('searches for the words of %s', (text, query) => {
  expect(buildKeywordQuery(text)).toBe(query);
});

it('puts first what both words and meaning find, and finds by meaning alone only above the floor', async () => {
  const store = testMemoryStore(
    embedderWith({ 'Walks a beagle.': 0.9, 'The dog is old.': 0.5, 'Has a lead.': 0.31, 'Has a cat.': 0.3 }),
  );
  await rememberAll(store, ['Has a cat.', 'Has a lead.', 'Walks a beagle.', 'The dog is old.', 'Dogs, dogs.']);

  // "The dog is old." is second in both rankings and gets 1/62 + 1/62, about 0.032. "Dogs, dogs."
  // leads by words and "Walks a beagle." by meaning, each with 1/61, about 0.016, and the words
  // win the tie. "Has a cat." lies exactly on the floor and is left out.
  expect((await recalled(store, 'dog')).facts).toEqual([
    'The dog is old.',
    'Dogs, dogs.',
    'Walks a beagle.',
    'Has a lead.',
  ]);
});

it('keeps the closest in meaning when more lie above the floor than are wanted', async () => {
  // Steps of 7 modulo 60 reach every number once but out of order, so the closest facts are not
  // simply the first or last stored. Similarities run from 0.35 to 0.94, all above the floor, and
  // outnumber the (3 + 5) × 3 = 24 candidates that are kept.
  const similarities = Object.fromEntries(
    Array.from({ length: 60 }, (_, index) => [`n${(index * 7) % 60}`, 0.35 + ((index * 7) % 60) / 100]),
  );
  const store = testMemoryStore(embedderWith(similarities));
  await rememberAll(store, Object.keys(similarities));

  expect((await recalled(store, 'anything', { factLimit: 3 })).facts).toEqual(['n59', 'n58', 'n57']);
});

it('lets a fact that is often recalled overtake a like match, but none of the best three', async () => {
  const store = testMemoryStore();
  const plainTeas = ['Green tea.', 'Black tea.', 'White tea.', 'Mint tea.'];
  await rememberAll(store, [...plainTeas, 'Tea with milk.']);
  const saliences = [];
  // Only one fact has the word "milk", so each round raises the same one, by 0.05 until it reaches
  // 1.
  for (let round = 0; round < 10; round++) saliences.push((await store.recall('milk')).facts[0]?.salience.toFixed(2));

  expect(saliences).toEqual(['0.60', '0.65', '0.70', '0.75', '0.80', '0.85', '0.90', '0.95', '1.00', '1.00']);
  // "Tea with milk." ranks fifth by words, with 1/65, and full salience leaves that at 0.0154.
  // "Mint tea." is fourth with 1/64, but a salience of 0.6 weighs it by 0.84, to 0.0131. The first
  // three are not weighted, so the climb ends at fourth place.
  expect((await recalled(store, 'tea')).facts).toEqual(plainTeas.toSpliced(3, 0, 'Tea with milk.'));
});

it.each([
  ['who is my dentist?', ["The user's dentist is Dr. Okafor."]],
  ['who is on my team?', ['Ana', 'Ben', 'Cy', 'Di', 'Ed'].map((name) => `${name} is on the user's team.`)],
])('answers "%s" however often other facts were recalled for the word "is"', async (question, answers) => {
  const store = testMemoryStore();
  const traits = ['tall', 'vegan', 'Irish', 'a nurse', 'married', 'shy', 'forty'];
  await rememberAll(
    store,
    traits.map((trait) => `The user is ${trait}.`),
  );
  // Makes the traits salient through the word "is" before the answers are stored, so the answers
  // start with no recalls behind them. The five team members outnumber the three unweighted
  // places, so the last two win only because salience does not lift faint matches.
  for (let round = 0; round < 8; round++) await store.recall('what is this?');
  await rememberAll(store, answers);

  expect((await recalled(store, question)).facts.slice(0, answers.length)).toEqual(answers);
});

// These names hold combining marks, or get one when put in lower case, as "İ" does. A keyword
// pattern of letters alone would break them apart.
it.each(['दिल्ली', 'சென்னை', 'İstanbul', 'กรุงเทพ', 'دُبَيّ', 'Huế'.normalize('NFD')])(
  'finds %s by its name',
  async (town) => {
    const store = testMemoryStore();
    await rememberAll(store, ['Has a cat.', `Lives in ${town}.`]);
    expect((await recalled(store, town)).facts).toEqual([`Lives in ${town}.`]);
  },
);

// An empty query lists by time and salience, whereas "? a" is a query without a single searchable
// word and finds nothing.
it.each<[string, RecallOptions, { facts: string[]; formerFacts: string[]; episodes: string[] }]>([
  [
    'lives',
    {},
    { facts: ['Lives in Lisbon.'], formerFacts: ['Lives in Porto.'], episodes: ['lives 300', 'lives 100', 'lives 1'] },
  ],
  ['lives', { includeHistory: false, episodeLimit: 0 }, { facts: ['Lives in Lisbon.'], formerFacts: [], episodes: [] }],
  [
    'lives',
    { from: daysAgo(350), to: daysAgo(250) },
    { facts: [], formerFacts: ['Lives in Faro.'], episodes: ['lives 300'] },
  ],
  [
    '',
    { episodeLimit: 2 },
    { facts: ['Lives in Lisbon.'], formerFacts: ['Lives in Porto.'], episodes: ['lives 100', 'lives 1'] },
  ],
  [
    '',
    { to: daysAgo(100) },
    { facts: [], formerFacts: ['Lives in Porto.', 'Lives in Faro.'], episodes: ['lives 300', 'lives 100'] },
  ],
  ['? a', {}, { facts: [], formerFacts: [], episodes: [] }],
])('recalls "%s" with %j', async (query, options, expected) => {
  const store = testMemoryStore();
  let replacesFactIds: string[] = [];
  for (const [town, days] of [
    ['Faro', 400],
    ['Porto', 200],
    ['Lisbon', 20],
  ] as const) {
    // Each town replaces the one before, so Faro held from 400 to 200 days ago and Porto from 200
    // to 20. The usual history of 180 days therefore reaches Porto but not Faro.
    const { id } = await store.remember({ statement: `Lives in ${town}.`, validFrom: daysAgo(days), replacesFactIds });
    replacesFactIds = [id];
  }
  for (const days of [300, 100, 1]) {
    // An episode is given no time of its own, so the clock is moved to the day on which it should
    // have happened.
    vi.setSystemTime(daysAgo(days));
    await store.recordEpisode({ appName: null, userText: `lives ${days}`, pavuText: 'yes', toolsUsed: [] });
  }
  // Must come before the recall, whose usual history window ends at the present moment.
  vi.setSystemTime(now);

  expect(await recalled(store, query, options)).toEqual(expected);
});

it('gives rows their missing vectors in batches, a while after opening', async () => {
  // An embedder without results leaves all rows stored but lacking vectors.
  const embed = vi.fn<EmbedTexts>(async () => null);
  const store = testMemoryStore(embed);
  await rememberAll(
    store,
    Array.from({ length: 20 }, (_, index) => `n${index}`),
  );
  await store.recordEpisode({ appName: 'Mail', userText: 'hello', pavuText: 'hi', toolsUsed: [] });
  embed.mockImplementation(embedderWith({ n19: 0.8, 'In Mail: hello': 0.8 }));
  // The embedder works by now, but the rows still have no vectors and share no word with the
  // query.
  expect(await recalled(store, 'anything')).toMatchObject({ facts: [], episodes: [] });

  // Forgets the calls made so far, including the one for the query, but keeps the new
  // implementation.
  embed.mockClear();
  await vi.advanceTimersByTimeAsync(20_000);

  // Batches hold 16 rows and do not span tables, so 20 facts make 16 and 4, and the episode goes
  // alone.
  expect(embed.mock.calls.map(([texts]) => texts.length)).toEqual([16, 4, 1]);
  expect(await recalled(store, 'anything')).toMatchObject({ facts: ['n19'], episodes: ['hello'] });
});
