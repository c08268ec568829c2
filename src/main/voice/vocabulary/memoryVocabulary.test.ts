/*
 * Checks how names are drawn and ranked from remembered text, joined into key terms, and refreshed
 * in the background. Ranking runs on fixed input and a fixed clock. The refresh cases build their
 * own vocabulary over a stub store, so no names carry over between them.
 */
import { dayMs } from '@common/durations';
import { afterEach, expect, test, vi } from 'vitest';
import { buildTranscriptionKeyterms } from './keyterms';
import { MemoryVocabulary, type VocabularySource } from './memoryVocabulary';
import { rankNames } from './nameRanking';

afterEach(() => vi.useRealTimers());

const storeWith = (getProfile: () => Promise<string>): VocabularySource => ({
  getProfile,
  getActiveFacts: async () => [],
  getProcedures: async () => [],
});

// In the third row "Anna’s" scores 3 + 3 and "ANNA" 3, so the merged "Anna" leads with 9 against 3
// for "Bo", while "X" lacks two letters in a row.
test.each([
  ['Met Anna Lee Smith Jones at Northwind', ['Met Anna Lee', 'Northwind']],
  ['The iPhone came from eBay. Today **Zoë** (Acme) left', ['eBay', 'Zoë Acme']],
  ['Anna’s laptop; Bo; ANNA; Anna’s desk; X', ['Anna', 'Bo']],
])('the names in "%s"', (profile, names) => {
  expect(rankNames({ profile, facts: [], procedures: [] }, 0)).toEqual(names);
});

test('names rank by where they were found and how recently', () => {
  const now = 100 * dayMs;
  const facts = [
    { statement: 'Liked', category: 'preference', createdAt: 0 },
    { statement: 'Odd', category: 'constructor', createdAt: 0 },
    { statement: 'Earlier', category: 'person', createdAt: 0 },
    { statement: 'Recent', category: 'Person', createdAt: now - dayMs },
  ];
  const procedures = [{ title: 'export it', appName: 'Figma' }];
  // The scores are 5.2 (4 × 1.3), 4, 3, 2, 1.5 and 1; "constructor" must get the default weight,
  // not an inherited object property.
  expect(rankNames({ profile: 'Profile', facts, procedures }, now)).toEqual([
    'Recent',
    'Earlier',
    'Profile',
    'Figma',
    'Odd',
    'Liked',
  ]);
});

test('key terms are the fixed ten, twenty names and new screen words, fifty in all', () => {
  const numbered = (prefix: string, length: number) => Array.from({ length }, (_, index) => prefix + index);
  expect(buildTranscriptionKeyterms(['claude', ' '], [])).toHaveLength(10);
  // "name0" repeats "Name0", so ten fixed terms and twenty names leave room for word0 to word19.
  const terms = buildTranscriptionKeyterms(numbered('Name', 60), ['name0', ...numbered('word', 30)]);
  expect(terms.slice(10)).toEqual([...numbered('Name', 20), ...numbered('word', 20)]);
});

test('writes in a row cost one read, extra names come first, and a failed read loses nothing', async () => {
  vi.useFakeTimers();
  const vocabulary = new MemoryVocabulary();
  const getProfile = vi.fn(async () => 'Anna. Ravi');
  vocabulary.setExtraNames([' ravi ', 'x']);
  vocabulary.scheduleRefresh(() => storeWith(getProfile));
  vocabulary.scheduleRefresh(() => storeWith(getProfile));
  await vi.advanceTimersByTimeAsync(1500);
  expect(getProfile).toHaveBeenCalledOnce();

  await vocabulary.refresh(storeWith(() => Promise.reject(new Error('offline'))));
  expect(vocabulary.getNames()).toEqual(['ravi', 'Anna']);
});

test('a read that ends after memory was paused brings no names back', async () => {
  const vocabulary = new MemoryVocabulary();
  // Left without an await, so that the null store arrives while this read is under way.
  const reading = vocabulary.refresh(storeWith(async () => 'Anna'));
  await vocabulary.refresh(null);
  await reading;
  expect(vocabulary.getNames()).toEqual([]);
});
