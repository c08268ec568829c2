/*
 * Runs the store against a real SQLite file and checks what comes back through its public methods.
 * Some tests first build a file from the bare first schema through a raw connection, then
 * construct the store so that its migration has something to upgrade. Others construct a second
 * store on the same path to stand for a restart.
 */
import { emptyAgentUsage } from '@common/sparks/agentDetail';
import { defaultAgentPermissions } from '@common/sparks/agentSettings';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { openDatabase } from '@main/shell/database';
import { userDataPath } from '@main/shell/userData';
import { beforeEach, expect, test } from 'vitest';
import { newAgentRecord } from '../manager/newSpark';
import { type AgentRecord, newTimelineItem } from './agentRecord';
import { listedSelection } from './agentRows';
import { AgentStore } from './agentStore';
import firstSchema from './schema.sql?raw';

const usage = {
  inputTokens: 1,
  outputTokens: 2,
  cacheCreationInputTokens: 3,
  cacheReadInputTokens: 4,
  webSearchRequests: 5,
  webFetchRequests: 6,
};

// Vitest runs a function returned from beforeEach as a cleanup, so void discards whatever the call
// returns.
beforeEach(() => void installFakeDesktop());

/**
 * Opens the same path as the store, to prepare a file before the store migrates it or to ask
 * SQLite for a query plan.
 */
const rawDatabase = () => openDatabase(userDataPath('agents', 'agents.db'));

/**
 * The given fields are spread last, so they win over what newAgentRecord fills in.
 */
function addSpark(store: AgentStore, fields: Partial<AgentRecord> = {}): AgentRecord {
  const defaults = { brainKind: 'cloud', permissionDefaults: defaultAgentPermissions, maxRuntimeMinutes: 30 } as const;
  const record = { ...newAgentRecord({ task: 'find a desk', useScreenContext: false }, defaults), ...fields };
  store.createAgent(record);
  return record;
}

test('a record comes back as it went in, and a change writes only what it names', () => {
  const store = new AgentStore();
  const pendingQuestion = { toolUseId: 't', question: 'Which?', timelineItemId: 'i' };
  const record = addSpark(store, { role: 'Scout', placeId: 'pl_1', pendingQuestion, hasUnseenUpdate: true });
  expect(store.getAgent(record.id)).toEqual(record);

  // Each field shows one rule of writing: 1234.6 is rounded, an undefined role leaves "Scout" in
  // place, '' reads back as null, null clears the question, and a given updatedAt is used instead
  // of the clock.
  store.updateAgent(record.id, {
    workingMs: 1234.6,
    role: undefined,
    placeId: '',
    pendingQuestion: null,
    updatedAt: 7,
  });
  expect(store.getAgent(record.id)).toEqual({
    ...record,
    workingMs: 1235,
    placeId: null,
    pendingQuestion: null,
    updatedAt: 7,
  });
});

test('lists the newest first', () => {
  const store = new AgentStore();
  // Created as 2, 3, 1, so neither insertion order nor its reverse would pass, and the limit of 2
  // drops the oldest.
  for (const createdAt of [2, 3, 1]) addSpark(store, { createdAt });
  expect(store.listAgents(2).map(({ createdAt }) => createdAt)).toEqual([3, 2]);
});

test('a list is read without touching the rows, which hold the conversations, also in an older file', () => {
  // An index of the same name but with fewer columns is already there. The migration has to
  // replace it, because creating it only if missing would keep the narrow one.
  rawDatabase().exec(`${firstSchema} CREATE INDEX agents_as_listed ON agents (created_at, id)`);
  new AgentStore();
  const plan = rawDatabase().prepare(
    `EXPLAIN QUERY PLAN SELECT ${listedSelection} FROM agents ORDER BY created_at DESC`,
  );
  // A covering index means that SQLite answers from the index alone. The plan must have exactly
  // this one entry, so a separate sorting step would fail the test too.
  expect(plan.all()).toMatchObject([{ detail: expect.stringContaining('COVERING INDEX') }]);
});

test('an old file gets the newer columns, and damaged JSON never fails a read', () => {
  // The lone brackets are JSON that breaks off, and the insert names none of the columns that the
  // migration adds.
  rawDatabase().exec(`${firstSchema}
    INSERT INTO agents (id, title, task, status, created_at, updated_at, workspace_path, permissions_json, context_json,
      conversation_json, brain_kind, max_runtime_minutes, pending_question_json)
    VALUES ('a_old', 't', 't', 'done', 1, 1, '/w', '{', '{', '[', 'cloud', 30, '{');
    INSERT INTO agent_messages VALUES ('i_1', 'a_old', 'summary', '{', 1, 1)`);
  const store = new AgentStore();

  const record = store.getAgent('a_old');
  expect(record).toMatchObject({ heardAt: null, role: null, placeId: null, context: null, pendingQuestion: null });
  // Damaged permissions still give all seven switches, each off, rather than an empty object.
  expect(Object.values(record?.permissions ?? {})).toEqual(Array(7).fill(false));
  expect([store.loadConversation('a_old'), store.getTimeline('a_old'), store.getLatestSummary('a_old')]).toEqual([
    [],
    [],
    null,
  ]);
});

test('messages and steps keep one order, through updates and a restart', () => {
  const store = new AgentStore();
  const progress = newTimelineItem({ kind: 'progress', title: 'Looking' });
  store.appendTimelineItem('a', newTimelineItem({ kind: 'summary', text: 'first' }));
  store.appendTimelineItem('a', progress);

  // The second store finds 2 as the highest sequence number across both tables, so "second" gets 3
  // and sorts after the step.
  const reopened = new AgentStore();
  reopened.appendTimelineItem('a', newTimelineItem({ kind: 'summary', text: 'second' }));
  // Updating rewrites the content but not the sequence number, so the step stays between the two
  // summaries.
  reopened.updateTimelineItem({ ...progress, kind: 'progress', title: 'Looked' });
  expect(reopened.getTimeline('a')).toMatchObject([{ text: 'first' }, { title: 'Looked' }, { text: 'second' }]);
  expect(reopened.getLatestSummary('a')).toBe('second');
});

test('sums usage, keeps the old files when replacing them fails, and deletes every row', () => {
  const store = new AgentStore();
  const { id } = addSpark(store);
  // File times are bound as they are, without the rounding that record fields get, so 1.5 has to
  // come back as 1.5.
  const file = { path: '/w/a', relativePath: 'a', sizeBytes: 1, modifiedAt: 1.5 };
  store.recordUsage(id, usage);
  store.recordUsage(id, usage);
  store.appendTimelineItem(id, newTimelineItem({ kind: 'task', text: 'x' }));
  store.appendTimelineItem(id, newTimelineItem({ kind: 'progress', title: 'x' }));
  store.replaceArtifacts(id, [file]);
  // The same path twice makes the second insert throw after the old rows are already deleted. Only
  // the rollback brings the first file back.
  expect(() =>
    store.replaceArtifacts(id, [
      { ...file, path: '/w/b' },
      { ...file, path: '/w/b' },
    ]),
  ).toThrow();
  expect(store.getArtifacts(id)).toEqual([file]);
  // Two equal requests double each count, from 1 to 2 up to 6 to 12. The final 2 is the number of
  // requests.
  expect(Object.values(store.getUsage(id))).toEqual([2, 4, 6, 8, 10, 12, 2]);

  store.deleteAgent(id);
  expect([store.getAgent(id), store.getTimeline(id), store.getArtifacts(id), store.getUsage(id)]).toEqual([
    null,
    [],
    [],
    emptyAgentUsage,
  ]);
});
