/*
 * Keeps agents in one SQLite database: a main row for each, and further tables for messages,
 * steps, usage and files that refer to it by agent_id. Constructing the store brings the file up
 * to date before anything else reads it, then finds where the shared timeline sequence left off.
 * Record fields pass through the row helpers in both directions, while conversations and timeline
 * items are stored as JSON text. Changes that take several statements run in a transaction, so
 * they happen whole or not at all.
 */
import type { DatabaseSync } from 'node:sqlite';
import type { BrainUsage } from '@common/brain/brainUsage';
import type { AgentTimelineItem, AgentUsage } from '@common/sparks/agentDetail';
import type { AgentArtifact } from '@common/sparks/agentFiles';
import type { ConversationMessage } from '@main/brain/messages';
import { inTransaction, openDatabase } from '@main/shell/database';
import { userDataPath } from '@main/shell/userData';
import type { AgentChanges, AgentRecord, ListedAgent } from './agentRecord';
import {
  columnValuesOf,
  listedColumns,
  listedSelection,
  readAgentRecord,
  readConversation,
  readListedAgent,
  readTimelineItem,
  recordSelection,
} from './agentRows';
import schema from './schema.sql?raw';

const defaultListLimit = 200;

/** Newer than the first schema, and added in this order to old and new files alike. */
const addedColumns = {
  heard_at: 'INTEGER',
  role: 'TEXT',
  place_id: 'TEXT',
  owner_id: 'TEXT',
  only_reads_places: 'INTEGER',
};
/**
 * deleteAgent empties these by agent_id. A new table that refers to an agent belongs here too, or
 * its rows outlive the agent.
 */
const dependentTables = ['agent_messages', 'agent_steps', 'agent_artifacts', 'agent_usage'];
/**
 * Kinds not named here are stored as steps. Moving a kind from one group to the other would make
 * updateTimelineItem look for its existing rows in the wrong table.
 */
const messageKinds: ReadonlySet<AgentTimelineItem['kind']> = new Set([
  'task',
  'user',
  'assistant',
  'question',
  'summary',
  'notice',
]);

function tableFor({ kind }: AgentTimelineItem): string {
  return messageKinds.has(kind) ? 'agent_messages' : 'agent_steps';
}

/** Every spark on disk: its record, conversation, timeline, usage and files. The only user of agents.db. */
export class AgentStore {
  private readonly database: DatabaseSync = openDatabase(userDataPath('agents', 'agents.db'));
  /** Messages and steps share one sequence, which keeps their order within a millisecond too. */
  private nextSequence: number;

  constructor() {
    // Sparks write many times a second on the loop that also speaks. With a write-ahead log, not waiting for the disk
    // risks only the last moments before a power cut, never the file.
    this.database.exec('PRAGMA synchronous = NORMAL');
    inTransaction(this.database, () => this.migrate());
    // The highest number can be in either table: with 3 among the messages and 5 among the steps,
    // the next is 6. With both empty MAX gives null, and counting starts at 1.
    const highest = this.database
      .prepare('SELECT MAX(seq) AS seq FROM (SELECT seq FROM agent_messages UNION ALL SELECT seq FROM agent_steps)')
      .get();
    this.nextSequence = Number(highest?.seq ?? 0) + 1;
  }

  createAgent(record: AgentRecord): void {
    // Column names come from the fixed map and can stand in the SQL text, while the values are
    // bound. Both lists have the same order, which the placeholders rely on.
    const { columns, values } = columnValuesOf(record);
    const placeholders = columns.map(() => '?').join(', ');
    this.database.prepare(`INSERT INTO agents (${columns.join(', ')}) VALUES (${placeholders})`).run(...values);
  }

  updateAgent(agentId: string, changes: AgentChanges): void {
    const updatedAt = changes.updatedAt ?? Date.now();
    // Clearing id and createdAt keeps them unchanged even if a caller passes a whole record. As
    // updatedAt is set in any case, the list of assignments is never empty. An unknown agentId
    // matches no row and raises no error.
    const { columns, values } = columnValuesOf({ ...changes, id: undefined, createdAt: undefined, updatedAt });
    const assignments = columns.map((column) => `${column} = ?`).join(', ');
    this.database.prepare(`UPDATE agents SET ${assignments} WHERE id = ?`).run(...values, agentId);
  }

  getAgent(agentId: string): AgentRecord | null {
    const row = this.database.prepare(`SELECT ${recordSelection} FROM agents WHERE id = ?`).get(agentId);
    return row ? readAgentRecord(row) : null;
  }

  /** Newest first. */
  listAgents(limit = defaultListLimit): ListedAgent[] {
    // Of agents created in the same millisecond, the one inserted last comes first. SQLite keeps
    // the rowid in every index entry, so this tie-break doesn't force a read of the rows.
    return this.database
      .prepare(`SELECT ${listedSelection} FROM agents ORDER BY created_at DESC, rowid DESC LIMIT ?`)
      .all(limit)
      .map(readListedAgent);
  }

  /** The workspace folder stays on disk. */
  deleteAgent(agentId: string): void {
    // One transaction, so a failure midway can't leave an agent without its timeline, or rows
    // whose agent is gone.
    inTransaction(this.database, () => {
      for (const table of dependentTables) {
        this.database.prepare(`DELETE FROM ${table} WHERE agent_id = ?`).run(agentId);
      }
      this.database.prepare('DELETE FROM agents WHERE id = ?').run(agentId);
    });
  }

  /**
   * Replaces the whole stored conversation and leaves updated_at as it was.
   */
  saveConversation(agentId: string, conversation: readonly ConversationMessage[]): void {
    this.database
      .prepare('UPDATE agents SET conversation_json = ? WHERE id = ?')
      .run(JSON.stringify(conversation), agentId);
  }

  loadConversation(agentId: string): ConversationMessage[] {
    const row = this.database.prepare('SELECT conversation_json FROM agents WHERE id = ?').get(agentId);
    // An unknown agent, a row without a conversation and damaged JSON all give an empty list.
    return readConversation(row?.conversation_json);
  }

  appendTimelineItem(agentId: string, item: AgentTimelineItem): void {
    // The payload holds the whole item; its id, kind and time are repeated as columns so that SQL
    // can select by them. The number is used up even if the insert fails, which leaves a gap but
    // doesn't disturb the order.
    this.database
      .prepare(
        `INSERT INTO ${tableFor(item)} (id, agent_id, kind, payload_json, created_at, seq) VALUES (?, ?, ?, ?, ?, ?)`,
      )
      .run(item.id, agentId, item.kind, JSON.stringify(item), item.createdAt, this.nextSequence++);
  }

  /**
   * Only the payload changes, so the item keeps its place in the timeline. Its kind must still
   * belong to the same table, since the kind decides where the row is looked for.
   */
  updateTimelineItem(item: AgentTimelineItem): void {
    this.database
      .prepare(`UPDATE ${tableFor(item)} SET payload_json = ? WHERE id = ?`)
      .run(JSON.stringify(item), item.id);
  }

  getTimeline(agentId: string): AgentTimelineItem[] {
    // Messages and steps are merged by their shared sequence number. An item whose JSON can't be
    // read becomes an empty array, which flatMap drops, so one damaged row doesn't cost the rest.
    return this.database
      .prepare(
        `SELECT payload_json, seq FROM agent_messages WHERE agent_id = :agentId
         UNION ALL SELECT payload_json, seq FROM agent_steps WHERE agent_id = :agentId
         ORDER BY seq`,
      )
      .all({ agentId })
      .flatMap((row) => readTimelineItem(row.payload_json) ?? []);
  }

  /** A spark that was resumed can have finished more than once. */
  getLatestSummary(agentId: string): string | null {
    // Takes the first row, which has the highest sequence number. If that one is damaged the
    // result is null, not an earlier summary.
    const row = this.database
      .prepare("SELECT payload_json FROM agent_messages WHERE agent_id = ? AND kind = 'summary' ORDER BY seq DESC")
      .get(agentId);
    const item = readTimelineItem(row?.payload_json);
    return item?.kind === 'summary' ? item.text : null;
  }

  /**
   * Adds one row for each call, which is what getUsage counts as requests. The keys of usage must
   * match the named parameters, because node:sqlite rejects names that the statement doesn't have.
   */
  recordUsage(agentId: string, usage: BrainUsage): void {
    this.database
      .prepare(
        `INSERT INTO agent_usage (agent_id, created_at, input_tokens, output_tokens, cache_creation_input_tokens,
           cache_read_input_tokens, web_search_requests, web_fetch_requests)
         VALUES (:agentId, :createdAt, :inputTokens, :outputTokens, :cacheCreationInputTokens,
           :cacheReadInputTokens, :webSearchRequests, :webFetchRequests)`,
      )
      .run({ ...usage, agentId, createdAt: Date.now() });
  }

  getUsage(agentId: string): AgentUsage {
    // TOTAL gives 0 where SUM would give null, so an agent without usage reads as all zeros.
    const sums = this.database
      .prepare(
        `SELECT COUNT(*) AS requests, TOTAL(input_tokens) AS input, TOTAL(output_tokens) AS output,
           TOTAL(cache_creation_input_tokens) AS cacheCreation, TOTAL(cache_read_input_tokens) AS cacheRead,
           TOTAL(web_search_requests) AS searches, TOTAL(web_fetch_requests) AS fetches
         FROM agent_usage WHERE agent_id = ?`,
      )
      .get(agentId);
    return {
      inputTokens: Number(sums?.input),
      outputTokens: Number(sums?.output),
      cacheCreationInputTokens: Number(sums?.cacheCreation),
      cacheReadInputTokens: Number(sums?.cacheRead),
      webSearchRequests: Number(sums?.searches),
      webFetchRequests: Number(sums?.fetches),
      requestCount: Number(sums?.requests),
    };
  }

  replaceArtifacts(agentId: string, artifacts: readonly AgentArtifact[]): void {
    const insert = this.database.prepare(
      'INSERT INTO agent_artifacts (agent_id, path, relative_path, size_bytes, modified_at) VALUES (?, ?, ?, ?, ?)',
    );
    // If an insert fails, for instance on a repeated path, the delete is undone with it and the
    // former list stays.
    inTransaction(this.database, () => {
      this.database.prepare('DELETE FROM agent_artifacts WHERE agent_id = ?').run(agentId);
      for (const file of artifacts) insert.run(agentId, file.path, file.relativePath, file.sizeBytes, file.modifiedAt);
    });
  }

  /** Newest first. */
  getArtifacts(agentId: string): AgentArtifact[] {
    return this.database
      .prepare('SELECT * FROM agent_artifacts WHERE agent_id = ? ORDER BY modified_at DESC')
      .all(agentId)
      .map((row) => ({
        path: String(row.path),
        relativePath: String(row.relative_path),
        sizeBytes: Number(row.size_bytes),
        modifiedAt: Number(row.modified_at),
      }));
  }

  private migrate(): void {
    // Runs each time a store is constructed, so the schema's statements must also succeed on a
    // file that already has the tables.
    this.database.exec(schema);
    const columns = this.database.prepare('PRAGMA table_info(agents)').all();
    for (const [name, type] of Object.entries(addedColumns)) {
      if (columns.some((column) => column.name === name)) continue;
      this.database.exec(`ALTER TABLE agents ADD COLUMN ${name} ${type}`);
      // The index created below is made only if missing, so an older one of the same name would
      // stay without the new column. Dropping it here has it rebuilt once, after all columns are
      // added.
      this.database.exec('DROP INDEX IF EXISTS agents_as_listed');
    }
    // Every spoken turn lists the sparks, and to reach a row's last columns SQLite reads through its whole
    // conversation. An index that holds all that is listed spares it the rows, so a new column means a new index.
    const columnsAfterTime = listedColumns.filter((column) => column !== 'created_at').join(', ');
    // created_at leads, so entries already lie in the order in which listAgents reads them. The
    // other listed columns follow only so that the index holds them.
    this.database.exec(`CREATE INDEX IF NOT EXISTS agents_as_listed ON agents (created_at, ${columnsAfterTime})`);
  }
}
