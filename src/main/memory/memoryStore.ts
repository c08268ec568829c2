import type {
  MemoryEpisode,
  MemoryFact,
  MemoryItemKind,
  MemoryOverview,
  MemoryProcedure,
  MemoryStats,
} from '@common/memory/memoryRecords';

export interface NewFact {
  statement: string;
  category?: string;
  /** These stay as history that ends where the new fact begins. */
  replacesFactIds?: string[];
  validFrom?: number;
  sourceEpisodeId?: string;
}

export interface RememberedFact extends MemoryFact {
  /** Those to be replaced that the store does not hold. During an outage they stay current in the cloud. */
  unretiredFactIds?: string[];
}

export type NewProcedure = Pick<MemoryProcedure, 'title' | 'steps' | 'appName'>;
export type NewEpisode = Omit<MemoryEpisode, 'id' | 'occurredAt'>;

export interface RecallOptions {
  factLimit?: number;
  procedureLimit?: number;
  episodeLimit?: number;
  includeHistory?: boolean;
  from?: number;
  to?: number;
}

export interface RecalledMemories {
  profile: string;
  /** Current facts, best first. */
  facts: MemoryFact[];
  formerFacts: MemoryFact[];
  procedures: MemoryProcedure[];
  episodes: MemoryEpisode[];
}

export interface DreamSummary {
  episodesReviewed: number;
  factsAdded: number;
  factsRetired: number;
  proceduresSaved: number;
  profileUpdated: boolean;
}

/** One entry of the change log. */
export interface MemoryEvent {
  id: string;
  kind: string;
  payload: unknown;
  deviceName: string;
  createdAt: number;
}

/** The export file. Every list is oldest first. */
export interface MemoryExport {
  exportedAt: number;
  profile: string;
  lastDreamAt: number | null;
  facts: MemoryFact[];
  procedures: MemoryProcedure[];
  episodes: MemoryEpisode[];
  events: MemoryEvent[];
}

export type WithEmbedding<Item> = Item & { embedding?: number[] };

/** What goes up from this computer to the cloud. */
export interface MemoryImportPayload {
  /** Empty leaves the cloud's as it is. */
  profile: string;
  facts: WithEmbedding<MemoryFact>[];
  procedures: WithEmbedding<MemoryProcedure>[];
  episodes: WithEmbedding<MemoryEpisode>[];
}

/** Pavu's memory, on this computer or in the cloud. Secrets never reach either: a fact that holds one is refused. */
export interface MemoryStore {
  remember(fact: NewFact): Promise<RememberedFact>;
  /** Gives how many of the facts were still current. */
  retireFacts(factIds: string[], reason: string, validTo?: number): Promise<number>;
  /** Replaces the steps of a procedure with the same title, whatever its letter case. */
  saveProcedure(procedure: NewProcedure): Promise<MemoryProcedure>;
  /** For what a brain wrote: `null`, with nothing saved, when the user has taught a procedure of that title. */
  saveProcedureUnlessTaught(procedure: NewProcedure): Promise<MemoryProcedure | null>;
  recordEpisode(episode: NewEpisode): Promise<MemoryEpisode>;
  /** Deletes for good, leaving no history. */
  forget(kind: MemoryItemKind, itemId: string): Promise<void>;
  getProfile(): Promise<string>;
  setProfile(markdown: string): Promise<void>;
  markDreamed(timestampMs: number, summary: DreamSummary): Promise<void>;
  /** By words and meaning; without a query, by time. */
  recall(query?: string, options?: RecallOptions): Promise<RecalledMemories>;
  /** Oldest first, both bounds included. */
  getTimeline(from: number, to: number, limit: number): Promise<MemoryEpisode[]>;
  getOverview(): Promise<MemoryOverview>;
  getStats(): Promise<MemoryStats>;
  /** Oldest first, strictly after the time. */
  getEpisodesSince(timestampMs: number, limit: number): Promise<MemoryEpisode[]>;
  /** Highest salience first. */
  getActiveFacts(limit: number): Promise<MemoryFact[]>;
  /** Latest end first. */
  getRetiredFacts(limit: number): Promise<MemoryFact[]>;
  /** Most recently updated first. */
  getProcedures(limit: number): Promise<MemoryProcedure[]>;
  getLastDreamAt(): Promise<number | null>;
  exportAll(): Promise<MemoryExport>;
  clearAll(): Promise<void>;
}
