import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type {
  MemoryEpisode,
  MemoryFact,
  MemoryItemKind,
  MemoryOverview,
  MemoryProcedure,
  MemoryStats,
} from '@common/memory/memoryRecords';
import { isFiniteNumber } from '@common/numbers';
import type { EmbeddingPurpose } from '@common/voice/audioProtocol';
import { accountService } from '@main/shell/cloud/accountService';
import { CloudApiError, isNetworkError } from '@main/shell/cloud/cloudErrors';
import { cloudJSONRequest, cloudWrite, forSameUser } from '@main/shell/cloud/cloudRequest';
import { pathSegment } from '@main/shell/pathSegment';
import type { z } from 'zod';
import type { LocalMemoryStore } from '../local/localMemoryStore';
import {
  clampTimelineLimit,
  clampToPast,
  cleanEpisode,
  cleanProcedure,
  cleanProfile,
  cleanReason,
  cleanStatement,
  requireItemKind,
  SecretRefusedError,
} from '../memoryInput';
import type {
  MemoryExport,
  MemoryStore,
  NewEpisode,
  NewFact,
  NewProcedure,
  RecalledMemories,
  RecallOptions,
} from '../memoryStore';
import { episodeSchema, factSchema, procedureSchema } from '../recordSchemas';
import { type EmbedTexts, episodeEmbeddingText, procedureEmbeddingText, queryEmbeddingTimeoutMs } from '../vectors';
import { fetchExport, limitToolList, uploadMemory } from './memoryTransfer';
import {
  dreamReply,
  episodesReply,
  factsReply,
  overviewReply,
  proceduresReply,
  profileReply,
  recallReply,
  retirementReply,
  statsReply,
} from './replySchemas';

/** A write waits for its vector here, so it waits far less than the local store does. */
const documentEmbeddingTimeoutMs = 4 * secondMs;
const deleteAllTimeoutMs = minuteMs;
const firstServerErrorStatus = 500;

export interface CloudMemoryHooks {
  /** A write went to the local store in place of the cloud. */
  onWroteOffline(): void;
  onCloudReachable(): void;
}

/** The signed-in user's memory in Pavu's cloud. While the cloud is out of reach, the local store stands in for it. */
export class CloudMemoryStore implements MemoryStore {
  /** By user, so that nobody is given the mark of the account before. */
  private readonly cachedLastDreamAt = new Map<string | null, number | null>();
  /** Settles when the latest upload has ended, either way. */
  private latestUpload: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly local: LocalMemoryStore,
    private readonly hooks: CloudMemoryHooks,
    private readonly embedTexts: EmbedTexts,
  ) {}

  async remember(fact: NewFact): Promise<MemoryFact> {
    const statement = cleanStatement(fact.statement);
    const { category, replacesFactIds, validFrom } = fact;
    const embedding = await this.embed(statement, 'document');
    return this.writeWithFallback(
      post('/memory/facts', factSchema, {
        statement,
        category,
        replacesFactIds,
        validFrom: pastTime(validFrom),
        embedding,
      }),
      () => this.local.remember(fact),
    );
  }

  async retireFacts(factIds: string[], reason: string, validTo?: number): Promise<number> {
    const body = { factIds, reason: cleanReason(reason), validTo: pastTime(validTo) };
    return this.writeWithFallback(
      post('/memory/facts/retire', retirementReply, body).then(({ count }) => count),
      () => this.local.retireFacts(factIds, reason, validTo),
    );
  }

  async saveProcedure(procedure: NewProcedure): Promise<MemoryProcedure> {
    const cleaned = cleanProcedure(procedure);
    const embedding = await this.embed(procedureEmbeddingText(cleaned), 'document');
    return this.writeWithFallback(post('/memory/procedures', procedureSchema, { ...cleaned, embedding }), () =>
      this.local.saveProcedure(procedure),
    );
  }

  async recordEpisode(episode: NewEpisode): Promise<MemoryEpisode> {
    const cleaned = cleanEpisode(episode);
    const toolsUsed = limitToolList(cleaned.toolsUsed);
    const embedding = await this.embed(episodeEmbeddingText(cleaned), 'document');
    return this.writeWithFallback(post('/memory/episodes', episodeSchema, { ...cleaned, toolsUsed, embedding }), () =>
      this.local.recordEpisode(episode),
    );
  }

  async forget(kind: MemoryItemKind, itemId: string): Promise<void> {
    requireItemKind(kind);
    const path = `/memory/${kind}/${pathSegment(itemId)}`;
    // The cloud's copy is the one that counts, so trouble with the local one must not keep it alive.
    await this.local.forget(kind, itemId).catch(() => {});
    // An upload that is under way may hold the item, and would bring it back.
    await forSameUser(() => this.latestUpload);
    await cloudWrite(path, { method: 'DELETE' }).catch((error) => {
      throw describeCloudFailure(error, 'forget that');
    });
  }

  async getProfile(): Promise<string> {
    return this.withFallback(
      cloudJSONRequest('/memory/profile', profileReply).then(({ markdown }) => markdown),
      () => this.local.getProfile(),
    );
  }

  async setProfile(given: string): Promise<void> {
    const markdown = cleanProfile(given);
    return this.writeWithFallback(cloudWrite('/memory/profile', { method: 'PUT', body: { markdown } }), () =>
      this.local.setProfile(markdown),
    );
  }

  async markDreamed(dreamedAt: number): Promise<void> {
    await this.cachingLastDream(post('/memory/dreams', dreamReply, { dreamedAt }));
  }

  async recall(given = '', options: RecallOptions = {}): Promise<RecalledMemories> {
    const query = given.trim() || undefined;
    const queryEmbedding = query && (await this.embed(query, 'query'));
    return this.withFallback(post('/memory/recall', recallReply, { query, queryEmbedding, ...options }), () =>
      this.local.recall(query, options),
    );
  }

  async getTimeline(from: number, to: number, limit: number): Promise<MemoryEpisode[]> {
    const query = { from: Math.floor(from), to: Math.floor(to), limit: clampTimelineLimit(limit) };
    return this.withFallback(cloudJSONRequest('/memory/timeline', episodesReply, { query }), () =>
      this.local.getTimeline(from, to, limit),
    );
  }

  async getOverview(): Promise<MemoryOverview> {
    return this.withFallback(this.cachingLastDream(cloudJSONRequest('/memory/overview', overviewReply)), () =>
      this.local.getOverview(),
    );
  }

  async getStats(): Promise<MemoryStats> {
    return this.withFallback(cloudJSONRequest('/memory/stats', statsReply), () => this.local.getStats());
  }

  async getEpisodesSince(since: number, limit: number): Promise<MemoryEpisode[]> {
    return cloudJSONRequest('/memory/episodes', episodesReply, { query: { since, limit } });
  }

  async getActiveFacts(limit: number): Promise<MemoryFact[]> {
    return cloudJSONRequest('/memory/facts', factsReply, { query: { limit } });
  }

  async getRetiredFacts(limit: number): Promise<MemoryFact[]> {
    return this.withFallback(
      fetchExport().then(({ facts }) => latestRetired(facts, limit)),
      () => this.local.getRetiredFacts(limit),
    );
  }

  async getProcedures(limit: number): Promise<MemoryProcedure[]> {
    return cloudJSONRequest('/memory/procedures', proceduresReply, { query: { limit } });
  }

  async getLastDreamAt(): Promise<number | null> {
    const cached = this.cachedLastDreamAt.get(accountService.currentState.userId);
    return cached === undefined ? (await this.getOverview()).lastDreamAt : cached;
  }

  /** Never the local copy, which holds only a part of the memory. */
  async exportAll(): Promise<MemoryExport> {
    const exported = await fetchExport().catch((error) => {
      throw describeCloudFailure(error, 'export your memory');
    });
    this.hooks.onCloudReachable();
    return exported;
  }

  async clearAll(): Promise<void> {
    const { userId } = accountService.currentState;
    await cloudWrite('/memory', { method: 'DELETE', timeoutMs: deleteAllTimeoutMs }).catch((error) => {
      throw describeCloudFailure(error, 'delete your memory');
    });
    this.cachedLastDreamAt.set(userId, null);
    await this.local.clearAll();
  }

  /** Uploads what changed on this computer after the time, and gives the number of items that the cloud took. */
  async importFromLocal(sinceMs: number): Promise<number> {
    const upload = uploadMemory(this.local.exportForCloudImport(sinceMs));
    this.latestUpload = Promise.allSettled([upload]);
    return upload;
  }

  /** The wait is long enough for a sign-out, after which the text must not go to the next user's memory. */
  private async embed(text: string, purpose: EmbeddingPurpose): Promise<number[] | undefined> {
    const timeoutMs = purpose === 'query' ? queryEmbeddingTimeoutMs : documentEmbeddingTimeoutMs;
    const vector = (await forSameUser(() => this.embedTexts([text], purpose, timeoutMs)))?.[0];
    return vector && [...vector];
  }

  private async cachingLastDream<Reply extends { lastDreamAt: number | null }>(
    request: Promise<Reply>,
  ): Promise<Reply> {
    const { userId } = accountService.currentState;
    const reply = await request;
    this.cachedLastDreamAt.set(userId, reply.lastDreamAt);
    return reply;
  }

  private async withFallback<Result>(cloudCall: Promise<Result>, localCall: () => Promise<Result>): Promise<Result> {
    const isSameUser = accountService.noteUser();
    try {
      const result = await cloudCall;
      this.hooks.onCloudReachable();
      return result;
    } catch (error) {
      if (error instanceof CloudApiError && error.code === 'SECRET_REFUSED') throw new SecretRefusedError();
      // A write that fell back after its user has left would go up into the memory of the next.
      if (!isOutage(error) || !isSameUser()) throw error;
      console.warn(`⚠️ Pavu Cloud memory unreachable, using this Mac's memory (${errorMessage(error)})`);
      return localCall();
    }
  }

  private writeWithFallback<Result>(cloudCall: Promise<Result>, localCall: () => Promise<Result>): Promise<Result> {
    return this.withFallback(cloudCall, async () => {
      const result = await localCall();
      this.hooks.onWroteOffline();
      return result;
    });
  }
}

function post<Reply>(path: string, schema: z.ZodType<Reply>, body: object): Promise<Reply> {
  return cloudJSONRequest(path, schema, { method: 'POST', body });
}

/** The cloud refuses times in the future. */
function pastTime(timestampMs: number | undefined): number | undefined {
  return isFiniteNumber(timestampMs) ? clampToPast(timestampMs, Date.now()) : undefined;
}

function latestRetired(facts: MemoryFact[], limit: number): MemoryFact[] {
  const retired = facts.filter(({ validTo }) => validTo !== null);
  return retired.sort((first, second) => Number(second.validTo) - Number(first.validTo)).slice(0, limit);
}

function isOutage(error: unknown): boolean {
  return isNetworkError(error) || (error instanceof CloudApiError && error.status >= firstServerErrorStatus);
}

function describeCloudFailure(error: unknown, action: string): unknown {
  if (!isNetworkError(error)) return error;
  return new Error(`Couldn't reach Pavu Cloud to ${action}. Check your connection and try again.`, { cause: error });
}
