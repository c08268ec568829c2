import { minuteMs } from '@common/durations';
import { completeText, type ModelClient } from '@main/brain/modelClient';
import { timeoutSignal } from '@main/shell/timing';
import { cleanProcedure, isSameTitle } from '../memoryInput';
import type { DreamSummary, MemoryStore, NewProcedure } from '../memoryStore';
import { isTaught } from '../watching/taughtProcedures';
import { formatDreamInput } from './dreamInput';
import dreamingSystemPrompt from './dreamingPrompt.md?raw';
import { type DreamResult, parseDreamResult } from './dreamResult';

const maximumEpisodesPerDream = 60;
const maximumFactsShown = 200;
const maximumProceduresShown = 60;
const maximumProceduresChecked = 500;
const maximumDreamOutputTokens = 2048;
const dreamTimeoutMs = 3 * minuteMs;
const defaultReason = 'outdated (noticed while reflecting)';

/** Reviews the moments since the last pass; `null` when there are none. A pass that fails leaves them for the next. */
export async function dreamOnce(
  memoryStore: MemoryStore,
  modelClient: ModelClient,
  signal?: AbortSignal,
): Promise<DreamSummary | null> {
  const episodes = await memoryStore.getEpisodesSince(
    (await memoryStore.getLastDreamAt()) ?? 0,
    maximumEpisodesPerDream,
  );
  const newest = episodes.at(-1);
  if (!newest) return null;

  const [profile, facts, procedures] = await Promise.all([
    memoryStore.getProfile(),
    memoryStore.getActiveFacts(maximumFactsShown),
    memoryStore.getProcedures(maximumProceduresShown),
  ]);
  const answer = await completeText(modelClient, {
    system: dreamingSystemPrompt,
    userText: formatDreamInput(profile, facts, procedures, episodes),
    maxTokens: maximumDreamOutputTokens,
    signal: timeoutSignal(dreamTimeoutMs, signal),
  });
  const result = parseDreamResult(answer);
  const newProcedures = await sparingTaughtProcedures(memoryStore, result);
  signal?.throwIfAborted();

  const factsAdded = await addFacts(memoryStore, result);
  const factsRetired = await retireFacts(memoryStore, result);
  for (const procedure of newProcedures) await memoryStore.saveProcedure(procedure);
  if (result.profile) await memoryStore.setProfile(result.profile);

  const summary = {
    episodesReviewed: episodes.length,
    factsAdded,
    factsRetired,
    proceduresSaved: newProcedures.length,
    profileUpdated: result.profile !== null,
  };
  await memoryStore.markDreamed(newest.occurredAt, summary);
  return summary;
}

/** Saving replaces a procedure of the same title, and what the user taught is worth more than a summary of it. */
async function sparingTaughtProcedures(memoryStore: MemoryStore, { procedures }: DreamResult): Promise<NewProcedure[]> {
  if (procedures.length === 0) return [];
  const taught = (await memoryStore.getProcedures(maximumProceduresChecked)).filter(isTaught);
  return procedures
    .map(({ title, steps, app }) => cleanProcedure({ title, steps, appName: app }))
    .filter(({ title }) => !taught.some((procedure) => isSameTitle(procedure.title, title)));
}

async function addFacts(memoryStore: MemoryStore, result: DreamResult): Promise<number> {
  let added = 0;
  for (const { statement, category, replaces, true_since } of result.add_facts) {
    try {
      await memoryStore.remember({ statement, category, replacesFactIds: replaces, validFrom: true_since });
      added += 1;
    } catch {
      // Most often a secret, which the store refuses; the other facts are still worth having.
    }
  }
  return added;
}

async function retireFacts(memoryStore: MemoryStore, result: DreamResult): Promise<number> {
  let retired = 0;
  for (const { id, reason = defaultReason, until } of result.retire_facts) {
    retired += await memoryStore.retireFacts([id], reason, until);
  }
  return retired;
}
