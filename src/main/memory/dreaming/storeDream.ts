import type { DreamSummary, MemoryStore, NewFact } from '../memoryStore';
import type { DreamResult } from './dreamResult';

const defaultReason = 'outdated (noticed while reflecting)';

/** Writes what the brain concluded. The signal is heeded before every write, since each can outlast a sign-out. */
export async function storeDream(
  memoryStore: MemoryStore,
  result: DreamResult,
  signal?: AbortSignal,
): Promise<Omit<DreamSummary, 'episodesReviewed'>> {
  let factsAdded = 0;
  for (const { statement, category, replaces: replacesFactIds, true_since: validFrom } of result.add_facts) {
    signal?.throwIfAborted();
    if (await tryToRemember(memoryStore, { statement, category, replacesFactIds, validFrom })) factsAdded += 1;
  }
  let factsRetired = 0;
  for (const { id, reason = defaultReason, until } of result.retire_facts) {
    signal?.throwIfAborted();
    factsRetired += await memoryStore.retireFacts([id], reason, until);
  }
  let proceduresSaved = 0;
  for (const { title, steps, app: appName } of result.procedures) {
    signal?.throwIfAborted();
    if (await memoryStore.saveProcedureUnlessTaught({ title, steps, appName })) proceduresSaved += 1;
  }
  signal?.throwIfAborted();
  if (result.profile) await memoryStore.setProfile(result.profile);

  return { factsAdded, factsRetired, proceduresSaved, profileUpdated: result.profile !== null };
}

async function tryToRemember(memoryStore: MemoryStore, fact: NewFact): Promise<boolean> {
  try {
    await memoryStore.remember(fact);
    return true;
  } catch {
    // Most often a secret, which the store refuses; the other facts are still worth having.
    return false;
  }
}
