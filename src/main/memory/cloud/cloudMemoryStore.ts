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
import { redactSecrets } from '@common/redactSecrets';
import type { EmbeddingPurpose } from '@common/voice/audioProtocol';
import { accountService } from '@main/shell/cloud/accountService';
import { CloudApiError } from '@main/shell/cloud/cloudErrors';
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
  MemoryImportPayload,
  MemoryStore,
  NewEpisode,
  NewFact,
  NewProcedure,
  RecalledMemories,
  RecallOptions,
  RememberedFact,
} from '../memoryStore';
import { episodeSchema, factSchema, procedureSchema } from '../recordSchemas';
import { type EmbedTexts, episodeEmbeddingText, procedureEmbeddingText, queryEmbeddingTimeoutMs } from '../vectors';
import { isTaught, isTaughtTitle } from '../watching/taughtProcedures';
import { describeCloudFailure, isOutage, unreachableError } from './cloudFailures';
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
const factsSearched = 500;
const proceduresChecked = 500;

export interface CloudMemoryHooks {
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

  async remember(fact: NewFact): Promise<RememberedFact> {
    const statement = cleanStatement(fact.statement);
    const { category, replacesFactIds, validFrom } = fact;
    const embedding = await this.embed(statement, 'document');
    return this.withFallback(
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
    return this.withFallback(
      post('/memory/facts/retire', retirementReply, body).then(({ count }) => count),
      async () => {
        // That this computer holds none of them does not mean that none is current.
        if (!factIds.some((id) => this.local.findFact(id))) throw unreachableError('mark that as outdated');
        return this.local.retireFacts(factIds, reason, validTo);
      },
    );
  }

  async saveProcedure(procedure: NewProcedure): Promise<MemoryProcedure> {
    return this.withFallback(this.postProcedure(cleanProcedure(procedure)), () => this.local.saveProcedure(procedure));
  }

  async saveProcedureUnlessTaught(procedure: NewProcedure): Promise<MemoryProcedure | null> {
    const cleaned = cleanProcedure(procedure);
    return this.withFallback(
      this.getProcedures(proceduresChecked).then((held) =>
        isTaughtTitle(cleaned.title, held) ? null : this.postProcedure(cleaned),
      ),
      () => this.local.saveProcedureUnlessTaught(procedure),
    );
  }

  async recordEpisode(episode: NewEpisode): Promise<MemoryEpisode> {
    const cleaned = cleanEpisode(episode);
    const toolsUsed = limitToolList(cleaned.toolsUsed);
    const embedding = await this.embed(episodeEmbeddingText(cleaned), 'document');
    return this.withFallback(post('/memory/episodes', episodeSchema, { ...cleaned, toolsUsed, embedding }), () =>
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

  /** The cloud has no route for one fact, and only the export holds those that are retired or seldom recalled. */
  async findFact(id: string): Promise<MemoryFact | undefined> {
    const isWanted = (fact: MemoryFact) => fact.id === id;
    return (await this.getActiveFacts(factsSearched)).find(isWanted) ?? (await fetchExport()).facts.find(isWanted);
  }

  /** The profile is replaced whole, so this computer's blank or stale one stands in for neither a read nor a write. */
  async getProfile(): Promise<string> {
    const { markdown } = await cloudJSONRequest('/memory/profile', profileReply);
    this.hooks.onCloudReachable();
    return markdown;
  }

  async setProfile(given: string): Promise<void> {
    await cloudWrite('/memory/profile', { method: 'PUT', body: { markdown: cleanProfile(given) } }).catch((error) => {
      throw isSecretRefusal(error) ? new SecretRefusedError() : describeCloudFailure(error, 'save your profile');
    });
    this.hooks.onCloudReachable();
  }

  async markDreamed(dreamedAt: number): Promise<void> {
    await this.cachingLastDream(post('/memory/dreams', dreamReply, { dreamedAt }));
  }

  async recall(given = '', options: RecallOptions = {}): Promise<RecalledMemories> {
    const query = redactSecrets(given.trim()) || undefined;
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
    return this.withFallback<MemoryOverview>(this.fetchOverview(), async () => ({
      ...(await this.local.getOverview()),
      isPartial: true,
    }));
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
    return cached === undefined ? (await this.fetchOverview()).lastDreamAt : cached;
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
    const upload = this.sparingTaughtProcedures(this.local.exportForCloudImport(sinceMs)).then(uploadMemory);
    this.latestUpload = Promise.allSettled([upload]);
    return upload;
  }

  /** What a brain saved during an outage could not be checked against the procedures taught in the cloud. */
  private async sparingTaughtProcedures(payload: MemoryImportPayload): Promise<MemoryImportPayload> {
    if (payload.procedures.every(isTaught)) return payload;
    const held = await this.getProcedures(proceduresChecked);
    const procedures = payload.procedures.filter((saved) => isTaught(saved) || !isTaughtTitle(saved.title, held));
    return { ...payload, procedures };
  }

  private async postProcedure(cleaned: NewProcedure): Promise<MemoryProcedure> {
    const embedding = await this.embed(procedureEmbeddingText(cleaned), 'document');
    return post('/memory/procedures', procedureSchema, { ...cleaned, embedding });
  }

  private fetchOverview(): Promise<MemoryOverview> {
    return this.cachingLastDream(cloudJSONRequest('/memory/overview', overviewReply));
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
      if (isSecretRefusal(error)) throw new SecretRefusedError();
      // A write that fell back after its user has left would go up into the memory of the next.
      if (!isOutage(error) || !isSameUser()) throw error;
      console.warn(`⚠️ Pavu Cloud memory unreachable, using this Mac's memory (${errorMessage(error)})`);
      return localCall();
    }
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

function isSecretRefusal(error: unknown): boolean {
  return error instanceof CloudApiError && error.code === 'SECRET_REFUSED';
}
