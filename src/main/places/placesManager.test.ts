import { serveOperations } from '@bridge/mainSide';
import { cloudPlaces } from '@dev/cloud/places/cloudPlaces';
import { newPlace, placeDetailOf } from '@dev/cloud/places/storedPlace';
import { startStandInCloud } from '@dev/cloud/standInCloud';
import { eventually } from '@dev/testing/eventually';
import { signedInCloud, signIn } from '@dev/testing/signedInCloud';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { placesUnderTest } from '@dev/testing/underTest/placesUnderTest';
import { accountService } from '@main/shell/cloud/accountService';
import { expect, onTestFinished, test, vi } from 'vitest';
import { placeCalls } from './placeCalls';
import { PlacesManager } from './placesManager';

const listRoute = 'GET /me/places';

test('a place is found by its id, its name, or three letters of it', async () => {
  const names = ['Café Plans!', 'Gardening', 'garden!', '🌱', '🐕'];
  // This id equals another place's name, which shows that an id wins over a name.
  const { places } = await placesUnderTest(
    ...names.map((name) => newPlace(name)),
    newPlace('Odd', { id: 'Gardening' }),
  );

  // "Garden" must find "garden!" although "Gardening" comes earlier and begins alike, since a
  // whole name beats a beginning. "ca" is under the three-letter minimum. The emoji and the blank
  // normalize to nothing, so they are compared as they stand.
  const found = ['cafe plans', 'Garden', 'Gardening', 'caf', 'ca', '🐕', '🚗', ' '].map(
    (text) => places.find(text)?.name,
  );
  expect(found).toEqual(['Café Plans!', 'garden!', 'Odd', 'Café Plans!', undefined, '🐕', undefined, undefined]);
});

test('refreshes share a request, and a failed one keeps the list', async () => {
  const { cloud, places } = await placesUnderTest(newPlace('Garden'));
  cloud.traffic.fail(listRoute, 503, { message: 'Back soon', times: 1 });

  await Promise.all([places.refresh(), places.refresh()]);
  expect(places.currentState).toMatchObject({ list: { items: [{ name: 'Garden' }] }, error: 'Back soon', revision: 1 });

  await places.refresh();
  expect(places.currentState).toMatchObject({ error: null, revision: 2 });
  // One request from the set-up, one shared by the two calls that failed together, and one from
  // the last refresh.
  expect(cloud.traffic.received(listRoute)).toHaveLength(3);
});

test('what cannot be read is left out alone, and an answer that is no list changes nothing', async () => {
  const garden = newPlace('Garden', { things: [{ id: 'th_1', kind: 'doc', title: 'Seeds', body: { text: 'sow' } }] });
  const { cloud, places } = await placesUnderTest(garden);
  const detail = placeDetailOf(garden);
  const odd = { id: 'x', kind: 'sketch', title: 'Beds' };
  // The same unknown entry is put into each nested list, and the parsed detail must equal the one
  // without it.
  const place = { ...detail, things: [odd, ...detail.things], openLoops: [odd], loops: [odd], trail: [odd] };
  cloud.traffic.answer('GET /me/places/*', { place });
  expect(await places.detail(garden.id)).toEqual(detail);

  // The first answer holds one unreadable place and one good one, and raises the revision to 2.
  // The second is no list at all, so the revision stays at 2 and the earlier list, with its
  // unreadable count, remains.
  for (const items of [[{ ...place, id: 7 }, place], null]) {
    cloud.traffic.answer(listRoute, { items }, { times: 1 });
    await places.refresh();
    expect(places.currentState).toMatchObject({ revision: 2, list: { items: [{ things: [{ title: 'Seeds' }] }] } });
    expect(places.placesBlock).toMatch(/- Garden .*can't be read/s);
  }
});

test('a write that a running refresh has missed is read after it', async () => {
  const { cloud, places } = await placesUnderTest();
  cloud.traffic.intercept(
    listRoute,
    async (_request, proceed) => {
      // The answer is taken before Garden exists, so this read can't contain it. The write sees
      // the read in flight and queues another behind it, without waiting for that one; waiting
      // would block the read it runs inside.
      const staleAnswer = await proceed();
      await places.createPlace('Garden');
      return staleAnswer;
    },
    { times: 1 },
  );

  await places.refresh();
  await eventually(() => expect(places.places).toMatchObject([{ name: 'Garden' }]));
});

test('a refresh under way at sign-out brings nothing back, and does not hold up the next user', async () => {
  const { cloud, places } = await placesUnderTest(newPlace('Private'));
  const release = cloud.traffic.hold(listRoute);
  const refreshing = places.refresh();
  // The set-up made the first request, so the second is the held one. It must have reached the
  // cloud before the sign-out.
  await cloud.traffic.waitForRequest(listRoute, 2);

  accountService.signOut();
  release();
  await refreshing;
  // The revision is still 1, so the released answer was dropped and not stored.
  expect(places.currentState).toEqual({ isAvailable: false, list: null, error: null, revision: 1 });

  await signIn(cloud);
  await eventually(() => expect(places.currentState).toMatchObject({ isAvailable: true, revision: 2 }));
});

test('a list that is still being gathered is read again until it is whole', async () => {
  const { cloud, places } = await placesUnderTest();
  // Must come before the refresh, which starts the timer for the next read.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  cloud.traffic.answer(listRoute, { items: [], seeding: true }, { times: 1 });
  await places.refresh();

  // As long as the manager's wait between reads of a list that is still being gathered.
  vi.advanceTimersByTime(20_000);
  await eventually(() => expect(places.currentState.list?.seeding).toBe(false));
});

test('ids that would name another route never reach the cloud', async () => {
  const { cloud, places } = await placesUnderTest();
  serveOperations(cloud.fake.messaging, placeCalls(places));
  const page = cloud.fake.windows.create({ width: 1, height: 1 }).webContents;

  // In a URL the dots would resolve to a parent route, and an empty id would leave the bare
  // collection path.
  for (const id of ['', '.', '..', 7]) {
    expect(await cloud.fake.messaging.invoke(page, 'places:delete-thing', id)).toEqual({
      ok: false,
      error: 'No thing.',
    });
  }
  // This call skips the page's argument check, so the path itself has to refuse the id.
  await expect(places.detail('..')).rejects.toThrow("That isn't a valid id.");
  expect(cloud.traffic.received('DELETE *')).toEqual([]);
});

test('the personal cloud keeps places across a restart', async () => {
  const folder = temporaryFolder();
  await signedInCloud({ way: 'personal', folder });
  const places = new PlacesManager();
  await places.createPlace('Garden');
  places.dispose();

  // Only the folder links the two clouds, so Garden can only have come from what was stored there.
  const restarted = await startStandInCloud({ way: 'personal', folder });
  onTestFinished(() => restarted.close());
  expect(restarted.stateOf(cloudPlaces).places).toMatchObject([{ name: 'Garden' }]);
});
