/*
 * Keeps finished sessions in SQLite, with their lists as JSON text in single columns. Reading runs
 * every row through a zod schema, which turns the JSON back into lists and replaces some unusable
 * values by defaults. A session is inserted once in full; later its write-up fields are replaced
 * by updateSummary. Listing reads the summary columns only, while get adds the replies and the
 * transcript.
 */
import type { DatabaseSync } from 'node:sqlite';
import { jsonText } from '@common/fieldSchemas';
import {
  type WhisperSession,
  type WhisperSessionDetail,
  whisperNudges,
  whisperReplySources,
} from '@common/whisper/whisperSession';
import { whisperLenses } from '@common/whisper/whisperSettings';
import { inTransaction, openDatabase } from '@main/shell/database';
import { userDataPath } from '@main/shell/userData';
import { z } from 'zod';
import schema from './schema.sql?raw';
import type { WriteUp } from './writeUp';

const defaultListLength = 50;

/**
 * The aliases are the field names of sessionSchema. A transcript that is NULL has length 0 and an
 * empty one 2, neither more than the 2 of '[]', so both give 0 for hasTranscript; a single line
 * already gives 1.
 */
const summaryColumns = `id, title, started_at AS startedAt, ended_at AS endedAt, duration_seconds AS durationSeconds,
  lens, status, summary, questions_json AS questionsAsked, whisper_count AS whisperCount, tasks_json AS tasks, coaching,
  coalesce(length(transcript_json), 0) > length('[]') AS hasTranscript`;

/** A damaged column costs its own list, not the session. */
function jsonList<Item extends z.ZodType>(item: Item) {
  // The fallback covers the list as a whole: one item of the wrong shape empties it. A transcript
  // that was not kept is NULL and comes out as an empty list too.
  return jsonText(z.array(item)).catch([]);
}

/**
 * An unknown lens or status is replaced, but the fields without a fallback must fit, or parsing
 * throws. SQLite has no booleans, hence the coercion of 0 and 1.
 */
const sessionSchema = z.object({
  id: z.string(),
  title: z.string(),
  startedAt: z.number(),
  endedAt: z.number(),
  durationSeconds: z.number(),
  lens: z.enum(whisperLenses).catch('custom'),
  status: z.enum(['summarizing', 'ready', 'failed']).catch('failed'),
  summary: z.string().nullable(),
  questionsAsked: jsonList(z.string()),
  whisperCount: z.number(),
  tasks: jsonList(z.string()),
  coaching: z.string().nullable(),
  hasTranscript: z.coerce.boolean(),
});

/**
 * Strict on purpose of the list around it: a reply with an unknown source or nudge costs the
 * session its replies, not its summary or transcript.
 */
const replySchema = z.object({
  id: z.string(),
  prompt: z.string(),
  nudge: z.enum(whisperNudges).nullable(),
  source: z.enum(whisperReplySources),
  text: z.string(),
  isStreaming: z.boolean(),
  askedAt: z.number(),
  isSuggested: z.boolean(),
  about: z.string().nullable(),
  error: z.string().nullable(),
});

const detailSchema = sessionSchema.extend({
  replies: jsonList(replySchema),
  transcript: jsonList(z.object({ speaker: z.enum(['you', 'them']), text: z.string(), at: z.number() })),
});

/** The finished sessions, one row each. A failure of the database reaches the caller. */
export class WhisperStore {
  private readonly database: DatabaseSync;

  constructor(path = userDataPath('whisper', 'whisper.db')) {
    this.database = openDatabase(path);
    // Runs at each opening, so the statements must bear being repeated on a database that already
    // has its tables. In a transaction, a failure halfway leaves no partial schema.
    inTransaction(this.database, () => this.database.exec(schema));
  }

  /**
   * Without the transcript its column stays NULL, while the replies are still stored with their
   * prompts and texts.
   */
  insert(session: WhisperSessionDetail, shouldKeepTranscript: boolean): void {
    // A reply's `about` is a line of the transcript, word for word.
    const replies = shouldKeepTranscript
      ? session.replies
      : session.replies.map((reply) => ({ ...reply, about: null }));
    // Picked one by one, because node:sqlite throws on a named value that the statement has no
    // parameter for. The names may go without their colon.
    const { id, startedAt, endedAt, durationSeconds, lens, whisperCount } = session;
    this.database
      .prepare(
        `INSERT INTO whisper_sessions (id, title, started_at, ended_at, duration_seconds, lens, status, summary,
           questions_json, whisper_count, tasks_json, coaching, replies_json, transcript_json)
         VALUES (:id, :title, :startedAt, :endedAt, :durationSeconds, :lens, :status, :summary,
           :questions, :whisperCount, :tasks, :coaching, :replies, :transcript)`,
      )
      .run({
        id,
        startedAt,
        endedAt,
        durationSeconds,
        lens,
        whisperCount,
        ...writeUpValues(session),
        replies: JSON.stringify(replies),
        transcript: shouldKeepTranscript ? JSON.stringify(session.transcript) : null,
      });
  }

  updateSummary(id: string, writeUp: WriteUp): void {
    // An id that is no longer there, as after a deletion, changes no row and raises no error.
    this.database
      .prepare(
        `UPDATE whisper_sessions SET title = :title, status = :status, summary = :summary, questions_json = :questions,
           tasks_json = :tasks, coaching = :coaching
         WHERE id = :id`,
      )
      .run({ id, ...writeUpValues(writeUp) });
  }

  /** For the start of the app, when no write-up can still be under way. */
  failUnfinishedWriteUps(): void {
    this.database.exec(`UPDATE whisper_sessions SET status = 'failed' WHERE status = 'summarizing'`);
  }

  /** Newest first. */
  list(limit = defaultListLength): WhisperSession[] {
    // One row that cannot be parsed makes the whole list throw, which is why the schema forgives
    // what it can.
    return this.database
      .prepare(`SELECT ${summaryColumns} FROM whisper_sessions ORDER BY started_at DESC LIMIT ?`)
      .all(limit)
      .map((row) => sessionSchema.parse(row));
  }

  get(id: string): WhisperSessionDetail | null {
    const row = this.database
      .prepare(
        `SELECT ${summaryColumns}, replies_json AS replies, transcript_json AS transcript
         FROM whisper_sessions WHERE id = ?`,
      )
      .get(id);
    // An unknown id finds no row and gives null.
    return row ? detailSchema.parse(row) : null;
  }

  delete(id: string): void {
    this.database.prepare('DELETE FROM whisper_sessions WHERE id = ?').run(id);
  }

  close(): void {
    this.database.close();
  }
}

/**
 * Shared by insert and updateSummary so that both write these columns alike. The keys are the
 * names of the SQL parameters, and a full session can be passed too, since its other fields are
 * left behind.
 */
function writeUpValues({ title, status, summary, questionsAsked, tasks, coaching }: WriteUp) {
  return { title, status, summary, questions: JSON.stringify(questionsAsked), tasks: JSON.stringify(tasks), coaching };
}
