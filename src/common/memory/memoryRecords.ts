import { hourMs } from '../durations';

/** The most that one request for a timeline is answered with. */
export const maximumTimelineEpisodes = 200;
export const maximumProfileLength = 4000;

export const memoryItemKinds = ['fact', 'procedure', 'episode'] as const;
export type MemoryItemKind = (typeof memoryItemKinds)[number];

/** One thing known about the user. A retired fact stays as history; a forgotten one is gone. */
export interface MemoryFact {
  id: string;
  statement: string;
  category: string;
  validFrom: number;
  /** When it stopped being true; `null` while it is current. */
  validTo: number | null;
  retiredReason: string | null;
  /** Its weight in recall, from 0 to 1. */
  salience: number;
  createdAt: number;
}

/** A recipe that worked before. */
export interface MemoryProcedure {
  id: string;
  title: string;
  steps: string;
  appName: string | null;
  updatedAt: number;
}

/** One remembered exchange, shown to the user as a moment. */
export interface MemoryEpisode {
  id: string;
  occurredAt: number;
  appName: string | null;
  userText: string;
  pavuText: string;
  toolsUsed: string[];
}

export interface MemoryOverview {
  profile: string;
  facts: MemoryFact[];
  procedures: MemoryProcedure[];
  /** Newest first. */
  episodes: MemoryEpisode[];
  lastDreamAt: number | null;
  /** The cloud is out of reach, and this is only what the computer holds: its profile is blank or stale. */
  isPartial?: true;
}

export interface MemoryStats {
  factCount: number;
  procedureCount: number;
  episodeCount: number;
}

export const emptyMemoryStats: MemoryStats = { factCount: 0, procedureCount: 0, episodeCount: 0 };

export interface MemoryExportResult {
  status: 'saved' | 'cancelled' | 'failed';
  filePath: string | null;
  message: string | null;
}

export interface MemoryClearResult {
  isCleared: boolean;
  message: string | null;
}

const meaningfulBackdateMs = 12 * hourMs;

/** The fact had been true for a while when Pavu learned it, so its two dates are worth telling apart. */
export function isBackdated(fact: MemoryFact): boolean {
  return fact.createdAt - fact.validFrom > meaningfulBackdateMs;
}
