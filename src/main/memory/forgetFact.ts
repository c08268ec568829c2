import { minuteMs } from '@common/durations';
import type { MemoryEpisode, MemoryFact } from '@common/memory/memoryRecords';
import { toldFactIds } from '@common/memory/toldFacts';
import { isNotFound } from '@main/shell/cloud/cloudErrors';
import { describeCloudFailure } from './cloud/cloudFailures';
import type { CloudMemoryStore } from './cloud/cloudMemoryStore';
import type { LocalMemoryStore } from './local/localMemoryStore';
import type { MemoryStore } from './memoryStore';
import { significantWords } from './significantWords';

/** During an outage a fact and its moment can be dated by different clocks. */
const clockLeewayMs = 5 * minuteMs;
const momentsSearched = 200;
const longestUsualTurnMs = 2 * minuteMs;

/**
 * Forgets a fact with the moment in which it was told, which recall would quote and a dream would learn it from again.
 * Either may be in one store only. The moment goes first: once the fact is gone, a second try could not find it.
 */
export async function forgetFact(id: string, local: LocalMemoryStore, cloud: CloudMemoryStore | null): Promise<void> {
  const store = cloud ?? local;
  try {
    const fact = local.findFact(id) ?? (await cloud?.findFact(id));
    const moment = fact && (await momentThatTold(fact, cloud ? [local, cloud] : [local]));
    if (moment) await store.forget('episode', moment.id).catch(unlessNeverUploaded);
  } catch (error) {
    if (!cloud) throw error;
    await local.forget('fact', id);
    throw describeCloudFailure(error, 'forget that');
  }
  await store.forget('fact', id);
}

async function momentThatTold(fact: MemoryFact, stores: MemoryStore[]): Promise<MemoryEpisode | undefined> {
  const since = Math.max(0, Math.floor(fact.createdAt - clockLeewayMs));
  const moments: MemoryEpisode[] = [];
  for (const store of stores) {
    moments.push(...(await store.getEpisodesSince(since, momentsSearched)));
    const named = moments.find(({ toolsUsed }) => toldFactIds(toolsUsed).includes(fact.id));
    if (named) return named;
  }
  moments.sort((first, second) => first.occurredAt - second.occurredAt);
  const next = moments.find(({ occurredAt }) => occurredAt >= fact.createdAt);
  return next && seemsToTell(next, fact) ? next : undefined;
}

/** Older moments do not name their facts. One that follows a fact at once, and in its words, is taken for its own. */
function seemsToTell({ occurredAt, userText, toolsUsed }: MemoryEpisode, fact: MemoryFact): boolean {
  if (toldFactIds(toolsUsed).length > 0 || occurredAt - fact.createdAt > longestUsualTurnMs) return false;
  const said = significantWords(userText);
  const stated = [...significantWords(fact.statement)].filter((word) => word !== 'user');
  return stated.filter((word) => said.has(word)).length > stated.length / 2;
}

function unlessNeverUploaded(error: unknown): void {
  if (!isNotFound(error)) throw error;
}
