import { errorMessage } from '@common/errors';
import { Timer } from '@main/shell/timing';
import { uniqueIgnoringCase } from './keyterms';
import { type RememberedFact, type RememberedProcedure, rankNames } from './nameRanking';

const maximumNames = 60;
const minimumExtraNameLength = 2;
const factsRead = 200;
const proceduresRead = 60;
const refreshDebounceMs = 1500;
const namesLogged = 8;

/** The part of a memory store that names are read from. */
export interface VocabularySource {
  getProfile(): Promise<string>;
  getActiveFacts(limit: number): Promise<readonly RememberedFact[]>;
  getProcedures(limit: number): Promise<readonly RememberedProcedure[]>;
}

/** The names that Pavu knows, read in the background so that recognition never waits on memory. */
export class MemoryVocabulary {
  private memoryNames: string[] = [];
  private extraNames: string[] = [];
  private readonly refreshTimer = new Timer();
  private storeBeingRead: VocabularySource | null = null;

  getNames(limit = maximumNames): string[] {
    return uniqueIgnoringCase([...this.extraNames, ...this.memoryNames]).slice(0, limit);
  }

  /** Names from outside memory, such as the signed-in user's own. They come first. */
  setExtraNames(names: readonly string[]): void {
    this.extraNames = names.map((name) => name.trim()).filter((name) => name.length >= minimumExtraNameLength);
  }

  /** Several writes to memory in a row cost one read. */
  scheduleRefresh(getMemoryStore: () => VocabularySource | null): void {
    this.refreshTimer.start(refreshDebounceMs, () => void this.refresh(getMemoryStore()));
  }

  /** Without a store the names are forgotten, and a read still under way does not bring them back. */
  async refresh(store: VocabularySource | null): Promise<void> {
    if (!store) {
      this.memoryNames = [];
      this.storeBeingRead = null;
      return;
    }
    if (this.isRefreshing) return;

    this.storeBeingRead = store;
    try {
      const [profile, facts, procedures] = await Promise.all([
        store.getProfile(),
        store.getActiveFacts(factsRead),
        store.getProcedures(proceduresRead),
      ]);
      if (this.storeBeingRead === store) this.keep(rankNames({ profile, facts, procedures }, Date.now()));
    } catch (error) {
      console.warn(`⚠️ Could not read names from memory: ${errorMessage(error)}`);
    } finally {
      if (this.storeBeingRead === store) this.storeBeingRead = null;
    }
  }

  stop(): void {
    this.refreshTimer.stop();
  }

  private get isRefreshing(): boolean {
    return this.storeBeingRead !== null;
  }

  private keep(rankedNames: string[]): void {
    const names = rankedNames.slice(0, maximumNames);
    if (names.join('\n') !== this.memoryNames.join('\n')) {
      const sample = names.length > namesLogged ? [...names.slice(0, namesLogged), '…'] : names;
      console.log(`🔤 Vocabulary: ${names.length} names from memory${sample.length ? ` (${sample.join(', ')})` : ''}`);
    }
    this.memoryNames = names;
  }
}

export const memoryVocabulary = new MemoryVocabulary();
