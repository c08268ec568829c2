/*
 * Tests the cloud memory store together with a local store and a test cloud whose traffic can be
 * failed, cut off or intercepted. The tests look at both sides: what the cloud received and what
 * the local store holds afterwards. The hooks are spies, which show whether a call was answered by
 * the cloud or fell back to this computer.
 */
import { dayMs } from '@common/durations';
import { cloudMemory } from '@dev/cloud/memory/cloudMemory';
import { signedInCloud, signIn } from '@dev/testing/signedInCloud';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { embedderWith, testMemoryStore } from '@dev/testing/underTest/testMemory';
import { accountService } from '@main/shell/cloud/accountService';
import { expect, it, vi } from 'vitest';
import { SecretRefusedError } from '../memoryInput';
import { CloudMemoryStore } from './cloudMemoryStore';

function storeOver() {
  const hooks = { onWroteOffline: vi.fn(), onCloudReachable: vi.fn() };
  // The local store reports offline writes itself, so the spy goes to it as well as to the cloud
  // store.
  const local = testMemoryStore(undefined, undefined, hooks.onWroteOffline);
  return { local, hooks, store: new CloudMemoryStore(local, hooks, embedderWith({ 'Walks a beagle.': 0.9 })) };
}

async function setUp() {
  const cloud = await signedInCloud();
  await cloud.stateOf(cloudMemory).store.clearAll();
  return { cloud, ...storeOver() };
}

it('keeps everything in the cloud alone, within the limits that the cloud sets', async () => {
  const { cloud, store, local, hooks } = await setUp();
  // A start in the future is moved back to the present, since the cloud would refuse it.
  const beagle = await store.remember({ statement: 'Walks a beagle.', validFrom: Date.now() + dayMs });
  const cat = await store.remember({ statement: 'Has a cat.', validFrom: 1000.5 });
  expect(await store.retireFacts([cat.id], 'password: hunter2')).toBe(1);
  const procedure = await store.saveProcedure({ title: 'walk', steps: '1. go', appName: null });
  // One name too many, each too long: the cloud gets 100 names, each cut to 99 characters and an
  // ellipsis.
  const toolsUsed = Array.from({ length: 101 }, () => 't'.repeat(150));
  const episode = await store.recordEpisode({ appName: null, userText: 'u'.repeat(900), pavuText: 'okay', toolsUsed });
  await store.setProfile(' Robin ');
  await store.markDreamed(episode.occurredAt);

  expect(episode.toolsUsed).toEqual(Array(100).fill(`${'t'.repeat(99)}…`));
  expect(await store.getOverview()).toEqual({
    profile: 'Robin',
    facts: [beagle],
    procedures: [procedure],
    episodes: [episode],
    lastDreamAt: episode.occurredAt,
  });
  expect((await store.recall('my dog. my password for the vet is hunter2')).facts).toEqual([beagle]);
  expect(await store.getRetiredFacts(5)).toMatchObject([{ id: cat.id, validFrom: 1000 }]);
  // Fractional times are rounded down, so 0.5 goes out as 0, just as 1000.5 became 1000 above.
  expect(await store.getTimeline(0.5, Date.now(), 1000)).toEqual([episode]);
  // The password was given both as a reason and in a recall query, and must be gone from each
  // before it is sent.
  expect(JSON.stringify(cloud.traffic.received())).not.toContain('hunter2');
  expect((await local.exportAll()).events).toEqual([]);
  expect(hooks.onWroteOffline).not.toHaveBeenCalled();
});

it('falls back to this computer for an outage, and for nothing else', async () => {
  const { cloud, store, local, hooks } = await setUp();
  const remember = () => store.remember({ statement: 'Likes tea.' });
  cloud.traffic.fail('POST /memory/facts', 404, { times: 1, message: 'Gone' });
  await expect(remember()).rejects.toThrow('Gone');
  // The status alone would count as an outage. The code is looked at first, so the refused text is
  // not kept on this computer instead.
  cloud.traffic.fail('POST /memory/facts', 500, { times: 1, code: 'SECRET_REFUSED' });
  await expect(remember()).rejects.toThrow(SecretRefusedError);
  expect(hooks.onWroteOffline).not.toHaveBeenCalled();

  cloud.traffic.cutOff('POST /memory/facts');
  // A dropped connection and a 503 are both outages, so the write and the recall each turn to the
  // local store.
  cloud.traffic.fail('POST /memory/recall', 503);
  const fact = await remember();
  expect((await store.recall('tea')).facts).toEqual([fact]);
  expect((await local.getStats()).factCount).toBe(1);
  // Once only, for the write; the recall that fell back adds nothing.
  expect(hooks.onWroteOffline).toHaveBeenCalledOnce();
  expect(hooks.onCloudReachable).not.toHaveBeenCalled();
});

it('neither exports nor wipes the local copy while offline, but forgets from it', async () => {
  const { cloud, store, local } = await setUp();
  const { id } = await local.remember({ statement: 'Likes tea.' });
  cloud.traffic.cutOff('* /memory*');

  await expect(store.exportAll()).rejects.toThrow(
    "Couldn't reach Pavu Cloud to export your memory. Check your connection and try again.",
  );
  // The cloud is wiped first, so its failure leaves the local copy whole.
  await expect(store.clearAll()).rejects.toThrow('to delete your memory');
  expect(await local.getActiveFacts(5)).toHaveLength(1);
  // Forgetting goes the other way round: the local copy goes first, and the call still rejects
  // because the cloud kept its own.
  await expect(store.forget('fact', id)).rejects.toThrow();
  expect(await local.getActiveFacts(5)).toEqual([]);
});

it.each([
  ['fact', ''],
  ['fact', '.'],
  ['fact', '..'],
  ['.', 'f_1'],
])('sends nothing to forget the %s "%s"', async (kind, id) => {
  const { cloud, store } = await setUp();
  // Reflect.apply gets past the type of the kind. Dots matter because URLs resolve them:
  // `/memory/fact/..` would become `/memory/`, close to the path that deletes everything.
  await expect(Reflect.apply(store.forget, store, [kind, id])).rejects.toThrow("isn't a");
  expect(cloud.traffic.received('DELETE *')).toEqual([]);
});

it('uploads in batches that each carry the profile, and a second time without duplicates', async () => {
  const { cloud, store, local } = await setUp();
  expect(await store.importFromLocal(0)).toBe(0);
  await local.setProfile('Robin');
  // With the procedure these make 150 items, which fill the first batch, so the episode travels in
  // a second one.
  for (let index = 0; index < 149; index++) await local.remember({ statement: `Fact ${index}.` });
  await local.saveProcedure({ title: 'walk', steps: '1. go', appName: null });
  await local.recordEpisode({ appName: null, userText: 'hi', pavuText: 'hello', toolsUsed: ['t'.repeat(150)] });

  expect(await store.importFromLocal(0)).toBe(151);
  expect(cloud.traffic.received('POST /memory/import').map(({ body }) => body)).toMatchObject([
    { profile: 'Robin', facts: { length: 149 }, procedures: { length: 1 }, episodes: [] },
    { profile: 'Robin', facts: [], procedures: [], episodes: [{ toolsUsed: [`${'t'.repeat(99)}…`] }] },
  ]);
  await store.setProfile('Robin, rewritten in the cloud');
  // This sends the local profile again, which must not replace the one that the cloud already has.
  await store.importFromLocal(0);
  expect(await store.getStats()).toEqual({ factCount: 149, procedureCount: 1, episodeCount: 1 });
  expect(await store.getProfile()).toBe('Robin, rewritten in the cloud');
});

it("does not give one account the other's last dream", async () => {
  const { cloud, store } = await setUp();
  await store.markDreamed(5000);
  expect(await store.getLastDreamAt()).toBe(5000);
  // The reply to markDreamed was remembered, so reading the time back costs no request.
  expect(cloud.traffic.received('GET /memory/overview')).toEqual([]);

  accountService.signOut();
  await signIn(cloud, cloud.accounts.addUser('Sam').id);
  expect(await store.getLastDreamAt()).toBeNull();
});

it("does not keep a write that fails after its user has left, which would go up to the next one's memory", async () => {
  const { cloud, store, local, hooks } = await setUp();
  // The account changes while the request is in flight. A 504 is an outage, so only the check for
  // the same user keeps the fact out of the local store.
  cloud.traffic.intercept('POST /memory/facts', async () => {
    accountService.signOut();
    await signIn(cloud, cloud.accounts.addUser('Sam').id);
    return new Response('Timed out', { status: 504 });
  });

  await expect(store.remember({ statement: 'Likes tea.' })).rejects.toThrow('Timed out');
  expect(await local.getActiveFacts(5)).toEqual([]);
  expect(hooks.onWroteOffline).not.toHaveBeenCalled();
});

it('finds its memory again after the personal cloud has restarted', async () => {
  const folder = temporaryFolder();
  const first = await signedInCloud({ way: 'personal', folder });
  const fact = await storeOver().store.remember({ statement: 'Walks a beagle.' });
  accountService.signOut();
  await first.close();

  // The same folder is passed again, so the second cloud starts from what the first one stored.
  await signedInCloud({ way: 'personal', folder });
  expect((await storeOver().store.recall('my dog')).facts).toEqual([fact]);
});
