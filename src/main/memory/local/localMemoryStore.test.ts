/*
 * Tests the local store through its public methods, on real SQLite databases. Where a rule
 * concerns the file itself, the test opens a second connection to the same path, to break a write,
 * to age the schema or to look at what was stored. Embedding is replaced by functions whose
 * answers, and in one case whose timing, the test controls. The last test runs the store in a
 * process of its own and kills it in the middle of its writes.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { DatabaseSync } from 'node:sqlite';
import { dayMs } from '@common/durations';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { embedderWith, testMemoryStore } from '@dev/testing/underTest/testMemory';
import { describe, expect, it, onTestFinished } from 'vitest';
import { SecretRefusedError } from '../memoryInput';

const moment = (userText: string) => ({ appName: 'Mail', userText, pavuText: 'done.', toolsUsed: ['click'] });

/**
 * Closes the connection when the test ends, whether it passed or failed. Only callable within a
 * running test, because it registers onTestFinished.
 */
function openDirectly(path: string): DatabaseSync {
  const database = new DatabaseSync(path);
  onTestFinished(() => database.close());
  return database;
}

describe('facts', () => {
  it('ends a replaced fact where the new one begins, and never before it began', async () => {
    const store = testMemoryStore();
    const now = Date.now();
    const porto = await store.remember({ statement: ' Lives in Porto. ', validFrom: now - 90 * dayMs });
    // A start in the future is moved back to the time of creation, as the expectation below shows.
    const recent = await store.remember({ statement: 'Rents a flat.', category: ' home ', validFrom: now + dayMs });
    expect(porto).toMatchObject({ statement: 'Lives in Porto.', category: 'general', salience: 0.6 });
    expect(recent).toMatchObject({ category: 'home', validFrom: recent.createdAt });

    // One fact that began before the new one, one that began after it, and an id that does not
    // exist.
    const replacesFactIds = [porto.id, recent.id, 'f_00000000'];
    const { unretiredFactIds, ...lisbon } = await store.remember({
      statement: 'Lives in Lisbon.',
      validFrom: now - 30 * dayMs,
      replacesFactIds,
    });

    expect(unretiredFactIds).toEqual(['f_00000000']);
    expect(await store.getActiveFacts(10)).toEqual([lisbon]);
    // The latest end comes first. The recent fact began after the new one, so it ends at its own
    // start; the older one ends 30 days ago, where its replacement begins.
    expect(await store.getRetiredFacts(10)).toMatchObject([
      { id: recent.id, validTo: recent.validFrom },
      { id: porto.id, validTo: lisbon.validFrom, retiredReason: `replaced by ${lisbon.id}` },
    ]);
    expect(await store.retireFacts([porto.id], 'again')).toBe(0);
    // Two entries for four attempts: neither the unknown id nor the repeated retirement is logged.
    expect((await store.exportAll()).events.filter(({ kind }) => kind === 'fact.retired')).toHaveLength(2);
  });

  it('refuses a secret in a fact and redacts it everywhere else, before cutting', async () => {
    const store = testMemoryStore();
    await expect(store.remember({ statement: 'The wifi password is hunter2' })).rejects.toThrow(SecretRefusedError);
    const { id } = await store.remember({ statement: 'Has wifi.' });
    await store.retireFacts([id], 'pin: hunter2');
    await store.saveProcedure({ title: 'log in', steps: 'type password=hunter2', appName: null });
    await store.setProfile('token: hunter2');
    // The number takes up characters 791 to 809, while the redacted text is 789 + 1 + 10 = 800
    // long. A cut made before redaction could leave a piece of the number that is no longer
    // recognised as one.
    const episode = await store.recordEpisode(moment(`${'x'.repeat(789)} 4242 4242 4242 4242`));

    expect(episode.userText).toBe(`${'x'.repeat(789)} [redacted]`);
    expect(JSON.stringify(await store.exportAll())).not.toContain('hunter2');
  });

  it('leaves nothing of a write that fails half-way', async () => {
    const path = join(temporaryFolder(), 'memory.db');
    const store = testMemoryStore(undefined, path);
    const old = await store.remember({ statement: 'Drinks tea.' });
    // The old fact is retired before the new one is inserted, so this trigger strikes between the
    // two. RAISE(FAIL) does not end the transaction, which leaves the undoing to the store.
    openDirectly(path).exec("CREATE TRIGGER full BEFORE INSERT ON facts BEGIN SELECT RAISE(FAIL, 'disk full'); END");

    await expect(store.remember({ statement: 'Drinks coffee.', replacesFactIds: [old.id] })).rejects.toThrow(
      'disk full',
    );
    // The old fact is current again, and the entry of its retirement is gone with it.
    expect(await store.exportAll()).toMatchObject({ facts: [old], events: [{ kind: 'fact.created' }] });
  });
});

it('rewrites the procedure of the same title, whatever its letter case', async () => {
  const store = testMemoryStore();
  // The Ü matters: the NOCASE collation of SQLite folds only ASCII letters and would take these
  // for two titles.
  const first = await store.saveProcedure({ title: 'Überweisung senden', steps: '1. paper form', appName: null });
  const second = await store.saveProcedure({ title: 'überweisung SENDEN', steps: '1. online', appName: 'Bank' });

  expect(second).toMatchObject({ id: first.id, title: 'überweisung SENDEN' });
  // The first spelling of the title stays in the table, though the save returned the new one.
  expect(await store.getProcedures(10)).toEqual([{ ...second, title: first.title }]);
  // The word stood only in the former steps, so the index must have dropped them.
  expect((await store.recall('paper')).procedures).toEqual([]);
});

it('never recalls or exports a forgotten item, even when its vector comes late', async () => {
  const modelIsDone = Promise.withResolvers<void>();
  const embed = embedderWith({ 'Owns a zebra.': 1, 'feed zebra: 1. hay': 1, 'In Mail: zebra vet': 1 });
  const store = testMemoryStore(async (texts, purpose, timeoutMs) => {
    // Vectors for stored items wait until the test lets them go, while those for queries come at
    // once. Recall therefore has only the word index to go by at first, and the stored items get
    // their vectors after they were forgotten.
    if (purpose === 'document') await modelIsDone.promise;
    return embed(texts, purpose, timeoutMs);
  });
  const fact = await store.remember({ statement: 'Owns a zebra.' });
  const procedure = await store.saveProcedure({ title: 'feed zebra', steps: '1. hay', appName: null });
  const episode = await store.recordEpisode(moment('zebra vet'));
  expect(await store.recall('zebras')).toMatchObject({ facts: [fact], procedures: [procedure], episodes: [episode] });

  await store.forget('fact', fact.id);
  await store.forget('procedure', procedure.id);
  await store.forget('episode', episode.id);
  modelIsDone.resolve();
  // Runs after the promise callbacks that resolve has set off, so the late vectors have had their
  // chance to be stored.
  await new Promise(setImmediate);

  expect(await store.recall('zebra')).toMatchObject({ facts: [], formerFacts: [], procedures: [], episodes: [] });
  expect(await store.getStats()).toEqual({ factCount: 0, procedureCount: 0, episodeCount: 0 });
  const ids = [fact, procedure, episode].map(({ id }) => ({ id }));
  // The first three are the entries of creation, scrubbed down to the id, and the last three are
  // those of deletion.
  expect((await store.exportAll()).events.map(({ payload }) => payload)).toEqual([...ids, ...ids]);
});

it('uploads what changed after a time but the profile, with vectors, and a retirement that was dated long ago', async () => {
  const store = testMemoryStore(embedderWith({}));
  const backdated = await store.remember({ statement: 'Cycles.', validFrom: Date.now() - 90 * dayMs });
  await store.remember({ statement: 'Swims.' });
  await store.setProfile('Robin');
  const sinceMs = Date.now();
  // Changes are selected by a time strictly after sinceMs. A retirement logged within that same
  // millisecond would be missed, so the clock has to move on first.
  await expect.poll(Date.now).toBeGreaterThan(sinceMs);
  await store.retireFacts([backdated.id], 'sold the bike', Date.now() - 30 * dayMs);

  const { profile, facts } = store.exportForCloudImport(sinceMs);
  expect(profile).toBe('');
  expect(facts).toMatchObject([{ id: backdated.id, retiredReason: 'sold the bike', embedding: { length: 256 } }]);
});

describe('the database file', () => {
  it('holds no text after a wipe, not even the stems of the word index', async () => {
    const folder = temporaryFolder();
    const store = testMemoryStore(undefined, join(folder, 'memory.db'));
    // Reads the whole folder, which takes in any file that SQLite keeps beside the database. The
    // latin1 encoding turns each byte into one character, so text can be searched for between
    // binary data.
    const bytesOnDisk = () =>
      readdirSync(folder)
        .map((name) => readFileSync(join(folder, name), 'latin1'))
        .join();
    await store.remember({ statement: 'Collects xylophones.' });
    await store.saveProcedure({ title: 'tune xylophones', steps: '1. listen', appName: null });
    await store.recordEpisode(moment('sell my xylophones'));
    await store.setProfile('Plays xylophones.');
    await store.markDreamed(1);
    // Shows that the search does find the text while it is there; without this, the check after
    // the wipe could pass for nothing.
    expect(bytesOnDisk()).toContain('xylophon');

    await store.clearAll();

    // Leaving off the first letter widens the search to places where it is missing or a capital.
    expect(bytesOnDisk()).not.toContain('ylophon');
    expect(await store.exportAll()).toMatchObject({
      profile: '',
      lastDreamAt: null,
      facts: [],
      procedures: [],
      episodes: [],
      events: [],
    });
  });

  it('is migrated from its older form, as often as it is opened', async () => {
    const path = join(temporaryFolder(), 'memory.db');
    const { id } = await testMemoryStore(undefined, path).remember({ statement: 'Drinks tea.' });
    // Takes the file back to its older form, and adds a payload that is not JSON to see that later
    // steps put up with it.
    openDirectly(path).exec(`
      ALTER TABLE facts DROP COLUMN retired_reason;
      UPDATE memory_events SET kind = 'fact.added', payload = 'not json'`);

    // The first opening migrates the file; the second has to find that done and not add the column
    // again.
    testMemoryStore(undefined, path);
    const store = testMemoryStore(undefined, path);
    await store.retireFacts([id], ' ');
    // Forgetting searches the payloads of the log for the id, so the malformed one must not stop
    // it. That no such episode exists is no error either.
    await store.forget('episode', 'e_00000000');

    const { facts, events } = await store.exportAll();
    expect(facts).toMatchObject([{ statement: 'Drinks tea.', retiredReason: 'no longer true' }]);
    expect(events[0]).toMatchObject({ kind: 'fact.created', payload: 'not json', deviceName: 'desktop' });
  });

  it('is sound, with every acknowledged fact, after its process is killed while writing', async () => {
    const path = join(temporaryFolder(), 'memory.db');
    const writer = spawn(process.execPath, [
      '--import',
      './config/runTypeScript.ts',
      'src/main/memory/local/endlessWriter.fixture.ts',
      path,
    ]);
    onTestFinished(() => void writer.kill('SIGKILL'));
    const acknowledged: string[] = [];
    createInterface(writer.stdout).on('line', (id) => {
      // push gives the new length, so the signal is sent once, at the hundredth id. SIGKILL cannot
      // be caught, which leaves the writer no chance to finish or close anything.
      if (acknowledged.push(id) === 100) writer.kill('SIGKILL');
    });
    expect(await once(writer, 'close')).toEqual([null, 'SIGKILL']);

    const { facts, events } = await testMemoryStore(undefined, path).exportAll();
    const database = openDirectly(path);
    expect(database.prepare('PRAGMA integrity_check').all()).toEqual([{ integrity_check: 'ok' }]);
    // The table may hold more than was acknowledged, as the process can die after storing a fact
    // and before printing its id.
    expect(facts.map(({ id }) => id)).toEqual(expect.arrayContaining(acknowledged));
    // One entry and one indexed row for each fact show that no transaction was kept in part.
    expect(events).toHaveLength(facts.length);
    expect(database.prepare('SELECT id FROM facts_fts').all()).toHaveLength(facts.length);
  });
});
