/*
 * Carries out the store's operations on the tables of MemoryTables. Remembering, saving and
 * recording clean their input first, then change the tables and the log in one transaction. Only
 * after that do they call onWroteOffline and start the embedding, which nobody waits for, so an
 * item can be found by its words before it has a vector. Recall goes the other way: it embeds the
 * query, lets findMemories search, and marks the facts it found as used.
 */
import { secondMs } from '@common/durations';
import type {
  MemoryEpisode,
  MemoryFact,
  MemoryItemKind,
  MemoryOverview,
  MemoryProcedure,
  MemoryStats,
} from '@common/memory/memoryRecords';
import { Timer } from '@main/shell/timing';
import {
  clampToPast,
  cleanEpisode,
  cleanProcedure,
  cleanProfile,
  cleanReason,
  cleanStatement,
  requireItemKind,
} from '../memoryInput';
import type {
  DreamSummary,
  MemoryExport,
  MemoryImportPayload,
  MemoryStore,
  NewEpisode,
  NewFact,
  NewProcedure,
  RecalledMemories,
  RecallOptions,
  RememberedFact,
  WithEmbedding,
} from '../memoryStore';
import { type EmbedTexts, queryEmbeddingTimeoutMs } from '../vectors';
import { isTaught } from '../watching/taughtProcedures';
import { initialSalience } from './factTable';
import type { ItemTable, MemoryItem } from './itemTable';
import type { MemoryTables } from './memoryTables';
import { findMemories } from './recall';
import { VectorFiller } from './vectorFiller';

const backfillDelayMs = 20 * secondMs;
const overviewLimits = { facts: 500, procedures: 200, episodes: 50 };
const profileDocument = 'profile';
const lastDreamDocument = 'last_dream_at';
/**
 * Lies below any real time, so that the strict comparisons of changedSince and since let
 * everything through.
 */
const everSince = Number.MIN_SAFE_INTEGER;

/** Memory on this computer. Each write is one synchronous transaction that holds its log entries too. */
export class LocalMemoryStore implements MemoryStore {
  private readonly vectorFiller: VectorFiller;
  private readonly backfillTimer = new Timer();

  constructor(
    private readonly tables: MemoryTables,
    private readonly embedTexts: EmbedTexts,
    /** After each write that an upload would carry. */
    private readonly onWroteOffline: () => void = () => {},
  ) {
    this.vectorFiller = new VectorFiller(embedTexts);
    // Starts one backfill 20 seconds after construction, unless stop comes first.
    this.backfillTimer.start(backfillDelayMs, () => void this.vectorFiller.backfillMissingEmbeddings(tables));
  }

  /** The database stays open, for a write that is still on its way. */
  stop(): void {
    this.backfillTimer.stop();
  }

  async remember({ replacesFactIds = [], sourceEpisodeId, ...given }: NewFact): Promise<RememberedFact> {
    const { facts, log } = this.tables;
    const now = Date.now();
    const id = facts.unusedId();
    const statement = cleanStatement(given.statement);
    // A category of nothing but spaces trims to an empty string, which || replaces as well; ??
    // would keep it.
    const category = given.category?.trim() || 'general';
    const validFrom = clampToPast(given.validFrom, now);
    const fact = {
      id,
      statement,
      category,
      validFrom,
      validTo: null,
      retiredReason: null,
      salience: initialSalience,
      createdAt: now,
    };

    this.tables.transaction(() => {
      // The replaced facts end at the time the new one begins. Should the insert below fail, the
      // rollback makes them current again.
      this.retire(replacesFactIds, `replaced by ${id}`, validFrom);
      facts.insert(fact, sourceEpisodeId);
      log.append('fact.created', { id, statement, category, validFrom, replacesFactIds });
    });
    this.onWroteOffline();
    // Not awaited, so the caller gets the fact without waiting for the model. If the fact is
    // forgotten meanwhile, storeVector finds no row and drops the vector.
    void this.vectorFiller.embedAndStore(facts, [fact]);
    // Holds only ids without a row. find returns retired facts too, so one that had already ended
    // before this call is not reported.
    const unretiredFactIds = replacesFactIds.filter((replacedId) => !facts.find(replacedId));
    return unretiredFactIds.length > 0 ? { ...fact, unretiredFactIds } : fact;
  }

  async retireFacts(factIds: string[], reason: string, validTo?: number): Promise<number> {
    const end = clampToPast(validTo, Date.now());
    const count = this.tables.transaction(() => this.retire(factIds, cleanReason(reason), end));
    // Ids that are unknown or already retired count for nothing; if there are no others, an upload
    // has nothing new to carry.
    if (count > 0) this.onWroteOffline();
    return count;
  }

  async saveProcedure(given: NewProcedure): Promise<MemoryProcedure> {
    const { procedures, log } = this.tables;
    const cleaned = cleanProcedure(given);
    const earlier = procedures.withTitle(cleaned.title);
    // Saving under a known title keeps its id, so references to the procedure go on working after
    // its steps are rewritten.
    const id = earlier?.id ?? procedures.unusedId();
    const procedure = { id, ...cleaned, updatedAt: Date.now() };

    this.tables.transaction(() => {
      procedures.save(procedure);
      log.append('procedure.saved', { id, ...cleaned });
    });
    this.onWroteOffline();
    // The table keeps the first spelling of a title. A vector made from the new spelling would not
    // match the stored text, and storeVector would drop it.
    void this.vectorFiller.embedAndStore(procedures, [{ ...procedure, title: earlier?.title ?? procedure.title }]);
    return procedure;
  }

  async saveProcedureUnlessTaught(given: NewProcedure): Promise<MemoryProcedure | null> {
    const earlier = this.tables.procedures.withTitle(cleanProcedure(given).title);
    // The title is cleaned before the lookup, as saveProcedure does, so both find the same earlier
    // procedure. Null means that a taught one was left as it is.
    return earlier && isTaught(earlier) ? null : this.saveProcedure(given);
  }

  async recordEpisode(given: NewEpisode): Promise<MemoryEpisode> {
    const { episodes, log } = this.tables;
    const episode = { id: episodes.unusedId(), occurredAt: Date.now(), ...cleanEpisode(given) };

    this.tables.transaction(() => {
      episodes.insert(episode);
      // The entry leaves out what was said, so the log holds no second copy of the texts.
      log.append('episode.recorded', { id: episode.id, appName: episode.appName, occurredAt: episode.occurredAt });
    });
    this.onWroteOffline();
    void this.vectorFiller.embedAndStore(episodes, [episode]);
    return episode;
  }

  /**
   * Does not call onWroteOffline, because an upload carries no deletions. An id without a row
   * still gets its deletion entry.
   */
  async forget(kind: MemoryItemKind, itemId: string): Promise<void> {
    // The kind is turned into the name of a table, fact into facts, so an unknown one has to be
    // stopped before the lookup.
    requireItemKind(kind);
    this.tables.transaction(() => {
      this.tables[`${kind}s`].delete(itemId);
      // The entry of a fact's creation repeats its statement, which would outlive the row if it
      // were not scrubbed in the same transaction.
      this.tables.log.scrub(itemId);
      this.tables.log.append(`${kind}.deleted`, { id: itemId });
    });
  }

  findFact(id: string): MemoryFact | undefined {
    return this.tables.facts.find(id);
  }

  async getProfile(): Promise<string> {
    return this.profile;
  }

  async setProfile(markdown: string): Promise<void> {
    const profile = cleanProfile(markdown);
    this.tables.transaction(() => {
      this.tables.writeDocument(profileDocument, profile, Date.now());
      // Logs only the length, so that the text of the profile stays out of the log.
      this.tables.log.append('profile.updated', { characters: profile.length });
    });
  }

  async markDreamed(timestampMs: number, summary?: DreamSummary): Promise<void> {
    this.tables.transaction(() => {
      this.tables.writeDocument(lastDreamDocument, String(timestampMs), timestampMs);
      this.tables.log.append('dream.completed', { dreamedAt: timestampMs, ...summary });
    });
  }

  /** A fact that is recalled gains salience, which the next recall sees. */
  async recall(query = '', options: RecallOptions = {}): Promise<RecalledMemories> {
    const text = query.trim();
    // Awaited before the transaction, which is synchronous and cannot wait for a model. A blank
    // query needs no vector, and when the embedder gives null the search gets the text alone.
    const vectors = text ? await this.embedTexts([text], 'query', queryEmbeddingTimeoutMs) : null;
    const now = Date.now();
    const found = findMemories(this.tables, text ? { text, vector: vectors?.[0] ?? null } : null, options, now);
    this.tables.transaction(() => {
      // Only the current facts gain by being recalled; the former ones in the same result are left
      // as they are.
      for (const { id } of found.facts) this.tables.facts.markUsed(id, now);
    });
    return { profile: this.profile, ...found };
  }

  async getTimeline(from: number, to: number, limit: number): Promise<MemoryEpisode[]> {
    return this.tables.episodes.timeline(from, to, limit);
  }

  async getOverview(): Promise<MemoryOverview> {
    const { facts, procedures, episodes } = this.tables;
    return {
      profile: this.profile,
      facts: facts.mostSalient(overviewLimits.facts),
      procedures: procedures.latest(overviewLimits.procedures),
      episodes: episodes.latest(overviewLimits.episodes),
      lastDreamAt: this.lastDreamAt,
    };
  }

  async getStats(): Promise<MemoryStats> {
    const { facts, procedures, episodes } = this.tables;
    return {
      factCount: facts.countCurrent(),
      procedureCount: procedures.countLive(),
      episodeCount: episodes.countLive(),
    };
  }

  async getEpisodesSince(timestampMs: number, limit: number): Promise<MemoryEpisode[]> {
    return this.tables.episodes.since(timestampMs, limit);
  }

  async getActiveFacts(limit: number): Promise<MemoryFact[]> {
    return this.tables.facts.mostSalient(limit);
  }

  async getRetiredFacts(limit: number): Promise<MemoryFact[]> {
    return this.tables.facts.retired(limit);
  }

  async getProcedures(limit: number): Promise<MemoryProcedure[]> {
    return this.tables.procedures.latest(limit);
  }

  async getLastDreamAt(): Promise<number | null> {
    return this.lastDreamAt;
  }

  async exportAll(): Promise<MemoryExport> {
    // No await comes between these reads, so no other write of this process can fall between them
    // and the parts belong to the same state.
    const { facts, procedures, episodes, log } = this.tables;
    return {
      exportedAt: Date.now(),
      profile: this.profile,
      lastDreamAt: this.lastDreamAt,
      facts: facts.all(),
      procedures: procedures.changedSince(everSince),
      episodes: episodes.since(everSince),
      events: log.all(),
    };
  }

  /**
   * What was added, changed or retired after the time; deletions are no part of it. The profile goes only with
   * everything, at time 0: from then on it is kept in the cloud, and the one here grows stale.
   */
  exportForCloudImport(sinceMs: number): MemoryImportPayload {
    const { facts, procedures, episodes } = this.tables;
    return {
      profile: sinceMs === 0 ? this.profile : '',
      facts: withEmbeddings(facts, facts.changedSince(sinceMs)),
      procedures: withEmbeddings(procedures, procedures.changedSince(sinceMs)),
      episodes: withEmbeddings(episodes, episodes.since(sinceMs)),
    };
  }

  async clearAll(): Promise<void> {
    this.tables.wipe();
  }

  private get profile(): string {
    return this.tables.readDocument(profileDocument) ?? '';
  }

  private get lastDreamAt(): number | null {
    const body = this.tables.readDocument(lastDreamDocument);
    // The time is stored as text; without a document, no dream has been marked yet.
    return body === null ? null : Number(body);
  }

  private retire(factIds: string[], reason: string, validTo: number): number {
    // The filter does the retiring: the table answers true only for a fact that was still current.
    // A list with one current id given twice and one unknown id therefore yields 1 and a single
    // log entry. Callers wrap this in a transaction.
    const retiredIds = factIds.filter((id) => this.tables.facts.retire(id, reason, validTo));
    // Logs the end that was asked for. The row may hold a later one, as a fact cannot end before
    // its own start.
    for (const id of retiredIds) this.tables.log.append('fact.retired', { id, reason, validTo });
    return retiredIds.length;
  }
}

function withEmbeddings<Item extends MemoryItem>(table: ItemTable<Item>, items: Item[]): WithEmbedding<Item>[] {
  return items.map((item) => {
    // The first call reads all vectors into memory and later ones return the same map, so asking
    // once per item is cheap.
    const vector = table.loadVectors().get(item.id);
    // Spreading makes a plain array, since JSON would write a Float32Array as an object with
    // numbered keys. An item still without a vector goes out without the field.
    return vector ? { ...item, embedding: [...vector] } : item;
  });
}
