import type { CompanionState } from '@common/companion/companionState';
import { errorMessage } from '@common/errors';
import { isUsingCloudMemory } from '@common/memory/cloudMemory';
import {
  emptyMemoryStats,
  type MemoryClearResult,
  type MemoryItemKind,
  type MemoryOverview,
} from '@common/memory/memoryRecords';
import { toldFactIds } from '@common/memory/toldFacts';
import { spokenWordsOf } from '@common/voice/voiceMarkup';
import { forSameUser } from '@main/shell/cloud/cloudRequest';
import { Generation } from '@main/shell/generation';
import { setSetting } from '@main/shell/settingsStore';
import { userDataPath } from '@main/shell/userData';
import { memoryVocabulary } from '@main/voice/vocabulary/memoryVocabulary';
import { CloudMemoryStore } from './cloud/cloudMemoryStore';
import { MemorySync } from './cloud/memorySync';
import { embedTexts, setLocalEmbeddingEnabled } from './embeddings';
import { forgetFact } from './forgetFact';
import { LocalMemoryStore } from './local/localMemoryStore';
import { MemoryTables } from './local/memoryTables';
import type { MemoryStore, NewEpisode } from './memoryStore';

const busyMessage = 'Pavu is busy with memory right now (syncing or reflecting). Try again in a moment.';

type MemoryFields = Pick<CompanionState, 'isMemoryEnabled' | 'memoryStats' | 'memoryRevision'>;

export interface MemoryStateAccess {
  getState(): CompanionState;
  updateState(changes: Partial<MemoryFields>): void;
}

/** Owns the two stores, says which one is in use, and keeps the cloud and the statistics up to date. */
export class MemoryHost {
  private readonly localMemoryStore = new LocalMemoryStore(
    new MemoryTables(userDataPath('memory', 'memory.db')),
    embedTexts,
    // In an outage, and also before the configuration has arrived.
    () => this.account.isSignedIn && this.sync.noteOfflineWrite(),
  );
  private readonly sync = new MemorySync((sinceMs) => this.cloudMemoryStore.importFromLocal(sinceMs));
  private readonly cloudMemoryStore: CloudMemoryStore = new CloudMemoryStore(
    this.localMemoryStore,
    {
      onCloudReachable: () => void this.upload(() => this.sync.resyncOfflineMemoryIfNeeded()),
    },
    embedTexts,
  );
  private isDeletingEverything = false;
  private readonly statsRequests = new Generation();
  private readonly edits = new Generation();
  /** A fact can be forgotten in the window before the turn that told it has ended. */
  private readonly forgottenFactIds = new Set<string>();
  /** Settles when the latest moment that told a fact has been stored, or could not be. */
  private latestTelling: Promise<unknown> = Promise.resolve();

  constructor(private readonly state: MemoryStateAccess) {}

  /** Also while memory is paused: the memory window still shows and edits it. */
  get activeMemoryStore(): MemoryStore {
    return this.cloudUserId ? this.cloudMemoryStore : this.localMemoryStore;
  }

  /** For everything that remembers or recalls; `null` while the user has paused memory. */
  get memoryStore(): MemoryStore | null {
    return this.state.getState().isMemoryEnabled ? this.activeMemoryStore : null;
  }

  get isClearing(): boolean {
    return this.isDeletingEverything;
  }

  /** Aborts when the user forgets or rewrites something, which work that has read memory before would undo. */
  get untilNextEdit(): AbortSignal {
    return this.edits.signal;
  }

  /** Nothing waits for it: with a cloud that does not answer, the statistics take a quarter of a minute. */
  start(): void {
    void memoryVocabulary.refresh(this.memoryStore);
    void this.refreshMemoryStats();
  }

  stop(): void {
    this.localMemoryStore.stop();
    memoryVocabulary.stop();
  }

  /** What was read from one account's memory is neither shown to the next nor sent along with their speech. */
  forgetUser(): void {
    void memoryVocabulary.refresh(null);
    this.state.updateState({ memoryStats: emptyMemoryStats });
  }

  /** After every change of the account or of its configuration. */
  followAccountAndConfig(): void {
    setLocalEmbeddingEnabled(Object.values(this.state.getState().cloud.allowedApiKeyProviders).includes(true));
    void this.upload((userId) => this.sync.uploadLocalMemoryOnce(userId));
    void this.refreshMemoryStats();
  }

  setMemoryEnabled(isMemoryEnabled: boolean): void {
    setSetting('isMemoryEnabled', isMemoryEnabled);
    this.state.updateState({ isMemoryEnabled });
    memoryVocabulary.scheduleRefresh(() => this.memoryStore);
  }

  /** Keeps a finished turn as a moment, unless Pavu said nothing aloud. The turn does not wait for it. */
  recordEpisode(turn: NewEpisode): void {
    const pavuText = spokenWordsOf(turn.pavuText);
    const factIds = toldFactIds(turn.toolsUsed);
    if (!pavuText.trim() || factIds.some((id) => this.forgottenFactIds.has(id))) return;
    const stored = this.memoryStore?.recordEpisode({ ...turn, pavuText, toolsUsed: [...new Set(turn.toolsUsed)] }).then(
      () => void this.refreshMemoryStats(),
      (error) => console.warn('⚠️ Could not record episode:', errorMessage(error)),
    );
    if (stored && factIds.length > 0) this.latestTelling = stored;
  }

  /** The new revision makes the memory window load again. Never fails. */
  async refreshMemoryStats(): Promise<void> {
    const signal = this.statsRequests.advance();
    try {
      const memoryStats = await this.activeMemoryStore.getStats();
      if (signal.aborted) return;
      this.state.updateState({ memoryStats, memoryRevision: this.state.getState().memoryRevision + 1 });
      memoryVocabulary.scheduleRefresh(() => this.memoryStore);
    } catch (error) {
      console.warn('⚠️ Could not read memory stats:', errorMessage(error));
    }
  }

  async getMemoryOverview(): Promise<MemoryOverview> {
    const isAwaitingConfig = this.account.isSignedIn && !this.cloudUserId;
    const overview = await this.activeMemoryStore.getOverview();
    return isAwaitingConfig ? { ...overview, isPartial: true } : overview;
  }

  /** Also from the cloud before the configuration has arrived, when what is on this computer has a copy there. */
  async forgetMemoryItem(kind: MemoryItemKind, itemId: string): Promise<void> {
    const { userId } = this.account;
    const cloud = userId && (this.cloudUserId || this.sync.hasUploadedFor(userId)) ? this.cloudMemoryStore : null;
    this.edits.advance();
    if (kind === 'fact') {
      this.forgottenFactIds.add(itemId);
      await forSameUser(() => this.latestTelling);
      await forgetFact(itemId, this.localMemoryStore, cloud);
    } else {
      await (cloud ?? this.localMemoryStore).forget(kind, itemId);
    }
    void this.refreshMemoryStats();
  }

  async updateMemoryProfile(markdown: string): Promise<void> {
    this.edits.advance();
    await (this.account.isSignedIn ? this.cloudMemoryStore : this.localMemoryStore).setProfile(markdown);
    await this.refreshMemoryStats();
  }

  async clearAllMemory(): Promise<MemoryClearResult> {
    if (this.sync.isSyncingMemoryToCloud || this.state.getState().isDreaming || this.isClearing) {
      return { isCleared: false, message: busyMessage };
    }
    const { cloudUserId } = this;
    this.isDeletingEverything = true;
    try {
      await this.activeMemoryStore.clearAll();
      if (cloudUserId) this.sync.noteEverythingDeleted(cloudUserId);
    } catch (error) {
      return { isCleared: false, message: errorMessage(error) };
    } finally {
      this.isDeletingEverything = false;
    }
    console.log(`🗑️ Deleted all memory (${cloudUserId ? 'Pavu Cloud and this Mac' : 'this Mac'})`);
    await this.refreshMemoryStats();
    return { isCleared: true, message: null };
  }

  private get account(): CompanionState['account'] {
    return this.state.getState().account;
  }

  private get cloudUserId(): string | null {
    const state = this.state.getState();
    return isUsingCloudMemory(state) ? state.account.userId : null;
  }

  /** Not while everything is being deleted: the local copy would fill the cloud again. */
  private async upload(run: (userId: string) => Promise<boolean>): Promise<void> {
    const { cloudUserId } = this;
    if (cloudUserId && !this.isClearing && (await run(cloudUserId))) await this.refreshMemoryStats();
  }
}
