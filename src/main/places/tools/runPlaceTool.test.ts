/*
 * Runs place tools through runPlaceTool against the fake cloud of placesUnderTest and compares two
 * things: the sentence a tool answers with and the places it leaves in the store. Most tests start
 * from atHome, which sets up Home and Trip and hands out shorthands for running a tool. The calls
 * within a test build on each other, so their order matters. Several tests delay, fail or replace
 * the cloud's answers, to pin down what a tool may claim when the list of places is late or
 * unreadable.
 */
import { newPlace, type StoredPlace } from '@dev/cloud/places/storedPlace';
import { placesUnderTest } from '@dev/testing/underTest/placesUnderTest';
import type { PlaceToolName } from '@main/brain/tools/placeToolSchemas';
import { expect, test, vi } from 'vitest';
import { runPlaceTool } from './runPlaceTool';

/**
 * The fields go to Home alone; Trip stays plain, as the other end of moves and merges.
 */
async function atHome(fields: Partial<StoredPlace> = {}) {
  const home = newPlace('Home', { id: 'pl_home', ...fields });
  const trip = newPlace('Trip', { id: 'pl_trip' });
  const { cloud, places, stored } = await placesUnderTest(home, trip);
  // The input is spread last, so a case that names its own place overrides Home.
  const run = (name: PlaceToolName, input: object = {}) => runPlaceTool(places, name, { place: 'Home', ...input });
  const say = async (name: PlaceToolName, input?: object) => (await run(name, input)).text;
  // Reading the list matches the same path pattern, so GETs are dropped and only requests that
  // could change something count.
  const writes = () => cloud.traffic.received('* /me/places*').filter(({ method }) => method !== 'GET');
  return { cloud, home, trip, stored, run, say, writes };
}

// Each row is turned down at a different point. The first two fail in the schema: add.1 is the
// empty second item, and 30 February is no date. new_place does not let show_place start a place.
// A missing move_to target is refused even with items to add, which shows that it is looked up
// before the list is made. "hom" finds Home by its beginning, so merging has to compare the places
// found, not the words given.
test.each<[PlaceToolName, object, string | RegExp]>([
  ['update_list', { list: 'x', add: ['ok', ''] }, /^Invalid arguments for update_list: add\.1: /],
  ['hold_loop', { kind: 'due', text: 'visa', due_at: '2026-02-30' }, /due_at: must be a local date like/],
  [
    'file_in_place',
    { place: 'Work', line: 'did it' },
    /^There's no place "Work"\. Places: .*Home.* Nothing was saved\.$/,
  ],
  ['show_place', { place: 'Work', new_place: true }, /^There's no place "Work"/],
  ['update_list', { list: 'Shop', check: ['milk'] }, 'Home has no list "Shop".'],
  ['update_list', { list: 'Shop', move_to: 'Trip' }, 'Home has no list "Shop" to move.'],
  ['update_list', { list: 'Shop', add: ['milk'], move_to: 'Work' }, /^There's no place "Work"/],
  ['change_place', {}, 'Nothing to change.'],
  ['change_place', { merge_into: 'hom' }, "Home can't be merged into itself."],
])('%s with %j is refused, and writes nothing', async (name, input, text) => {
  const { run, writes } = await atHome();
  const result = await run(name, input);
  expect(result.isError).toBe(true);
  expect(result.text).toMatch(text);
  expect(writes()).toEqual([]);
});

// The first call brings only a line, so no field changes, yet the dark place still has to be lit.
// The date then goes with an explicit null, while next, which was left out, keeps "paint".
test('filing relights a dark place, and null clears what is next', async () => {
  const { home, say } = await atHome({ isDark: true, next: 'paint', nextDueAt: '2026-01-01T00:00:00.000Z' });
  expect(await say('file_in_place', { line: 'bought paint' })).toBe('Filed in Home.');
  expect(home).toMatchObject({ isDark: false, next: 'paint', trail: [{ text: 'bought paint' }] });

  await say('file_in_place', { state: 'half painted', next_due: null });
  expect(home).toMatchObject({ state: 'half painted', next: 'paint', nextDueAt: null });
});

test('a place counts as started only when the cloud did not have it', async () => {
  const { stored, say } = await atHome();
  // Put straight into the store, not through a tool. Asking for "thesis" as a new place therefore
  // gets the stored Thesis, and the answer must not say that it was started. Car is in no store,
  // so its answer does.
  stored.push(newPlace('Thesis'));
  expect(await say('file_in_place', { place: 'thesis', new_place: true })).toBe('Filed in Thesis.');
  expect(await say('hold_loop', { place: 'Car', new_place: true, kind: 'waiting', text: 'tyres' })).toBe(
    'Started Car. Holding in Car: tyres.',
  );
});

test('a place that one call starts or renames is known to the next, however slow the list is', async () => {
  const { cloud, say } = await atHome();
  // With the list's answer held back, Car and then Van have to be found from what the earlier
  // writes returned.
  cloud.traffic.delay('GET /me/places', 100);
  await say('update_list', { list: 'Tyres', add: ['winter'] });

  await say('file_in_place', { place: 'Car', new_place: true });
  expect(await say('update_list', { list: 'Tyres', move_to: 'Car' })).toBe('Moved "Tyres" from Home to Car.');
  await say('change_place', { place: 'Car', rename_to: 'Van' });
  expect(await say('file_in_place', { place: 'Van', line: 'sold the car' })).toBe('Filed in Van.');
});

test('a list is made, changed and moved', async () => {
  const { trip, run, say } = await atHome();
  expect(await say('update_list', { list: 'Shop', add: ['milk', 'eggs'] })).toBe(
    'New list, say where it went: "Shop" in Home. Shop in Home: 2 of 2 left.',
  );
  // "shop!" still finds Shop, as case and the closing mark don't count. An item that isn't on the
  // list is reported and does not stop the others: milk is checked, leaving 1 of 2.
  expect(await say('update_list', { list: 'shop!', check: ['milk', 'bread'] })).toBe(
    'Shop in Home: 1 of 2 left. Not on the list: bread.',
  );
  // A move together with a change to the items answers with the list's new state instead of
  // "Moved". Clearing the checked milk leaves the eggs, 1 of 1, and placeId is already the new
  // place.
  expect(await run('update_list', { list: 'Shop', move_to: 'Trip', clear_checked: true })).toEqual({
    text: 'Shop in Trip: 1 of 1 left.',
    placeId: trip.id,
  });
  // A move alone takes the short way and says only where the list went.
  expect(await say('update_list', { place: 'Trip', list: 'Shop', move_to: 'Home' })).toBe(
    'Moved "Shop" from Trip to Home.',
  );
});

test('writing a title again appends, replaces or amends, but never touches another emoji', async () => {
  const { home, say } = await atHome();
  // Neither title has a letter or digit in it, so a comparison that looked at those alone would
  // take the dog for the seedling and overwrite it.
  await say('write_thing', { kind: 'doc', title: '🌱', text: 'sow' });
  expect(await say('write_thing', { kind: 'doc', title: '🐕', text: 'walk' })).toBe('Saved doc "🐕" in Home (1 word).');
  expect(await say('write_thing', { kind: 'doc', title: '🌱', text: 'water', append: true })).toBe(
    'Updated doc "🌱" in Home (2 words).',
  );
  await say('write_thing', { kind: 'table', title: 'Costs', columns: ['what'], rows: [['a']] });
  // A table is replaced whole: the columns left out here end up empty, not kept from the first
  // call.
  await say('write_thing', { kind: 'table', title: 'Costs', rows: [['b']] });
  await say('write_thing', {
    kind: 'watch',
    title: 'Sofa',
    target: 'the sofa',
    last_seen: '€900',
    check_every: 'week',
  });
  // A watch is amended instead: only the condition is given, and target, last_seen and check_every
  // survive from the call before.
  await say('write_thing', { kind: 'watch', title: 'Sofa', condition: 'a sale' });

  expect(home.things.map(({ body }) => body)).toMatchObject([
    { text: 'sow\n\nwater' },
    { text: 'walk' },
    { columns: [], rows: [['b']] },
    { target: 'the sofa', condition: 'a sale', lastSeen: '€900', every: 'week' },
  ]);
});

// Each title differs from a neighbour by just a sign, a dot, a vowel mark or a voicing mark.
// Dropping punctuation, symbols or combining marks before comparing would merge some of them, and
// a later text would then replace an earlier one.
test('titles that only look alike are different things', async () => {
  const { home, say } = await atHome();
  const titles = [
    'C notes',
    'C++ notes',
    'C# notes',
    'Chapter 12',
    'Chapter 1.2',
    'Chapter 1-2',
    'B scale',
    'B♭ scale',
    'B♯ scale',
    'Prices in $',
    'Prices in €',
    'दिल',
    'दाल',
    'かき',
    'かぎ',
  ];
  for (const title of titles) await say('write_thing', { kind: 'doc', title, text: title });
  // Case and a closing dot are still ignored, so this updates "Chapter 1.2" with the text it
  // already has. A sixteenth thing would fail the comparison below, which also checks the length.
  await say('write_thing', { kind: 'doc', title: 'chapter 1.2.', text: 'Chapter 1.2' });
  expect(home.things).toMatchObject(titles.map((title) => ({ title, body: { text: title } })));
});

test('a new place is not taken for one whose name begins alike, nor is it by the calls that follow', async () => {
  const { cloud, home, stored, say } = await atHome({ name: 'Career' });
  // The place's name doubles as the text, so a note that lands in the wrong place shows up by its
  // content.
  const write = (place: string, more = {}) =>
    say('write_thing', { place, kind: 'doc', title: 'Notes', text: place, ...more });
  await write('Career');
  // From here the list is slow, so the second write to Car can't count on a fresh one. It must
  // reach Car all the same, and not Career, whose name begins with it.
  const endDelay = cloud.traffic.delay('GET /me/places', 100);

  expect(await write('Car', { new_place: true })).toMatch(/^Started Car\. Saved/);
  expect(await write('Car')).toMatch(/^Updated doc "Notes" in Car /);

  endDelay();
  // Now the list can't be read at all. A bare "Care" is then refused, since settling for Career
  // would write into the wrong place.
  cloud.traffic.fail('GET /me/places', 503);
  await write('Care', { new_place: true });
  expect(await write('Care')).toMatch(/Nothing was saved\.$/);

  // The cloud claims that Career+ already exists and hands back Career. The names differ, so the
  // call has to stop before it writes the note.
  cloud.traffic.answer('POST /me/places', { place: { id: home.id, name: 'Career', isDark: false }, existed: true });
  expect(await write('Career+', { new_place: true })).toMatch(/Nothing was saved\.$/);
  expect(stored.map(({ name }) => name)).toEqual(['Career', 'Trip', 'Car', 'Care']);
  expect(home.things).toMatchObject([{ body: { text: 'Career' } }]);
});

test('a place is not said to be missing while it may only be unreadable', async () => {
  const { cloud, places } = await placesUnderTest();
  // The only item has a name and no other field, so the answer arrives but can't be read as a
  // place. Saying that Home doesn't exist would be untrue.
  cloud.traffic.answer('GET /me/places', { items: [{ name: 'Home' }] });
  const { text } = await runPlaceTool(places, 'show_place', { place: 'Home' });
  expect(text).toMatch(/can't be read right now/);
  expect(text).not.toMatch(/no place|none yet/);
});

test('a piece of its text closes the first open loop, and a blank closes none', async () => {
  const { say } = await atHome();
  for (const text of ['Call the roofer', 'Call the bank']) await say('hold_loop', { kind: 'waiting', text });
  // Both loops contain a space, so a plain search for the text would close the roofer's. This runs
  // while both are still open.
  expect(await say('close_loop', { loop: ' ', status: 'done' })).toBe('No open loop like " " in Home.');
  // "CALL" fits both loops and takes the first. Once that is closed, the same word reaches the
  // bank's.
  expect(await say('close_loop', { loop: 'CALL', status: 'done' })).toBe('Closed in Home: Call the roofer.');
  expect(await say('close_loop', { loop: 'CALL', status: 'ended' })).toBe('Closed in Home: Call the bank.');
});

test('a place is read back with the local dates that were written', async () => {
  // Tokyo is nine hours ahead of UTC, so mixing up local and UTC dates shows: the trail entry of 1
  // November 20:00 UTC reads as 2 November, and 08:00 on the 14th is stored as 23:00 on the 13th.
  vi.stubEnv('TZ', 'Asia/Tokyo');
  const { home, say } = await atHome({ trail: [{ id: 'tr_1', at: '2099-11-01T20:00:00.000Z', text: 'measured' }] });
  await say('file_in_place', { next: 'order', next_due: '2099-11-14T08:00' });
  // Glue is added and checked in one call, so adding has to come first.
  await say('update_list', { list: 'Buy', add: ['nails', 'glue'], check: ['glue'] });
  await say('write_thing', {
    kind: 'timeline',
    title: 'Plan',
    events: [
      { at: '2099-11-20', title: 'fit' },
      { title: 'dream', done: true },
    ],
  });
  await say('write_thing', { kind: 'watch', title: 'Sofa', target: 'the sofa', condition: 'a sale' });
  // A due date without a time means the end of that day, 23:59, whereas the timeline's bare date
  // above is read back as 00:00.
  await say('hold_loop', { kind: 'due', text: 'pay', due_at: '2099-12-01' });

  expect(home.nextDueAt).toBe('2099-11-13T23:00:00.000Z');
  expect((await say('show_place')).split('\n')).toEqual([
    'Home (pl_home), lit, today',
    'where we are: (not written yet)',
    'next: order (due 2099-11-14T08:00)',
    'list "Buy" (1 of 2 left):',
    '  [ ] nails',
    '  [x] glue',
    'timeline "Plan" (2 events):',
    '  2099-11-20T00:00: fit',
    '  undated: dream (done)',
    'watch "Sofa" (not checked yet):',
    '  watching the sofa for a sale, daily on the Desk; not checked yet',
    'loops:',
    `  ${home.loops[0]?.id} due: pay (due 2099-12-01T23:59)`,
    'trail:',
    '  2099-11-02 measured',
  ]);
});

test('a place is renamed and rested, while a merge does nothing else', async () => {
  const { stored, run, say } = await atHome();
  await say('update_list', { list: 'Buy', add: ['nails'] });
  expect(await say('change_place', { place: 'pl_trip', rename_to: 'Rome', go_dark: true })).toBe(
    'Trip is now Rome is resting (dark).',
  );
  // The merge wins over rename_to, so "House" appears nowhere. Only the surviving place is left in
  // the store, holding the list and lit again although it was resting.
  expect(await run('change_place', { merge_into: 'pl_trip', rename_to: 'House' })).toMatchObject({
    placeId: 'pl_trip',
  });
  expect(stored).toMatchObject([{ name: 'Rome', isDark: false, things: [{ title: 'Buy' }] }]);
});

test("the cloud's failure is the result", async () => {
  const { cloud, run } = await atHome();
  // A line alone is sent as a POST to the trail, which this pattern catches. The cloud's own
  // message becomes the answer, and nothing is thrown.
  cloud.traffic.fail('POST /me/places/*', 503, { message: 'Back soon' });
  expect(await run('file_in_place', { line: 'did it' })).toEqual({ text: 'Back soon', isError: true });
});
