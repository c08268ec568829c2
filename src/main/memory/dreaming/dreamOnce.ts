/*
 * Runs one consolidation pass: it reads the moments after the last mark, shows them to the model
 * beside what memory already holds, stores the changes from its answer, and moves the mark. The
 * mark has to move last, since an error or abort before it must leave the same moments unreviewed.
 */
import { minuteMs } from '@common/durations';
import { completeText, type ModelClient } from '@main/brain/modelClient';
import { timeoutSignal } from '@main/shell/timing';
import type { DreamSummary, MemoryStore } from '../memoryStore';
import { formatDreamInput } from './dreamInput';
import dreamingSystemPrompt from './dreamingPrompt.md?raw';
import { parseDreamResult } from './dreamResult';
import { storeDream } from './storeDream';

const maximumEpisodesPerDream = 60;
const maximumFactsShown = 200;
const maximumProceduresShown = 60;
const maximumDreamOutputTokens = 2048;
const dreamTimeoutMs = 3 * minuteMs;

/** Reviews the moments since the last pass; `null` when there are none. A pass that fails leaves them for the next. */
export async function dreamOnce(
  memoryStore: MemoryStore,
  modelClient: ModelClient,
  signal?: AbortSignal,
): Promise<DreamSummary | null> {
  const lastDreamAt = (await memoryStore.getLastDreamAt()) ?? 0;
  const episodes = await memoryStore.getEpisodesSince(lastDreamAt, maximumEpisodesPerDream);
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
  const changes = await storeDream(memoryStore, parseDreamResult(answer), signal);

  const summary = { episodesReviewed: episodes.length, ...changes };
  // The signal may have fired during the last write of `storeDream`, after its final check.
  signal?.throwIfAborted();
  // The mark is the time of the newest moment shown, not the present. With 75 waiting, a pass
  // takes 60, and the other 15 still lie after the mark.
  await memoryStore.markDreamed(newest.occurredAt, summary);
  return summary;
}
