import { cleanProcedure, isSameTitle } from '../memoryInput';
import type { DreamSummary, MemoryStore, NewFact, NewProcedure } from '../memoryStore';
import { isTaught } from '../watching/taughtProcedures';
import type { DreamResult } from './dreamResult';

const maximumProceduresChecked = 500;
const defaultReason = 'outdated (noticed while reflecting)';

/** Writes what the brain concluded. The signal is heeded before every write, since each can outlast a sign-out. */
export async function storeDream(
  memoryStore: MemoryStore,
  result: DreamResult,
  signal?: AbortSignal,
): Promise<Omit<DreamSummary, 'episodesReviewed'>> {
  const procedures = await sparingTaughtProcedures(memoryStore, result);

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
  for (const procedure of procedures) {
    signal?.throwIfAborted();
    await memoryStore.saveProcedure(procedure);
  }
  signal?.throwIfAborted();
  if (result.profile) await memoryStore.setProfile(result.profile);

  return { factsAdded, factsRetired, proceduresSaved: procedures.length, profileUpdated: result.profile !== null };
}

/** Saving replaces a procedure of the same title, and what the user taught is worth more than a summary of it. */
async function sparingTaughtProcedures(memoryStore: MemoryStore, { procedures }: DreamResult): Promise<NewProcedure[]> {
  if (procedures.length === 0) return [];
  const taught = (await memoryStore.getProcedures(maximumProceduresChecked)).filter(isTaught);
  return procedures
    .map(({ title, steps, app }) => cleanProcedure({ title, steps, appName: app }))
    .filter(({ title }) => !taught.some((procedure) => isSameTitle(procedure.title, title)));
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
