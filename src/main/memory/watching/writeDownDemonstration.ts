/*
 * Turns a finished demonstration into a stored procedure: the brain compiles it, the steps are
 * formatted and saved, and the compiled confirmation goes back to be spoken. A missing brain or
 * memory, a changed account, or a failed compile or save rejects, and WatchingFlow answers that
 * with its failure line.
 */
import { errorMessage } from '@common/errors';
import type { ModelClient } from '@main/brain/modelClient';
import { newId } from '@main/shell/newId';
import type { MemoryStore } from '../memoryStore';
import { compileDemonstration } from './compileDemonstration';
import { formatProcedureSteps } from './compiledProcedure';
import type { Demonstration } from './demonstration';

/** The brain, the memory and the user as they were when the demonstration ended. */
export interface Scribe {
  modelClient: ModelClient | null;
  memoryStore: MemoryStore | null;
  isSameUser(): boolean;
  onMemoryChanged(): void;
}

/** Saves the demonstration as a procedure and the teaching as a moment, and gives the line that confirms it. */
export async function writeDownDemonstration(demonstration: Demonstration, scribe: Scribe): Promise<string> {
  const { modelClient, memoryStore } = scribe;
  if (!modelClient) throw new Error('No brain to compile the demonstration with');
  if (!memoryStore) throw new Error('Memory is paused');

  const compiled = await compileDemonstration(modelClient, demonstration, { turnId: newId('w') });
  // Checked after the slow compile and before the save, so that one user's demonstration does not
  // land in another's memory.
  if (!scribe.isSameUser()) throw new Error('The account changed meanwhile');
  const { title, app: appName, aliases, confirmation } = compiled;
  const steps = formatProcedureSteps(compiled, demonstration.startedAt);
  const saved = await memoryStore.saveProcedure({ title, steps, appName });

  const moment = { appName, userText: `watch this: ${title}`, pavuText: confirmation, toolsUsed: ['start_watching'] };
  // Not awaited, because the procedure is already saved: a failure is only logged, and
  // onMemoryChanged runs either way since it follows the catch.
  void memoryStore
    .recordEpisode(moment)
    .catch((error) => console.warn('⚠️ Could not record the teaching moment:', errorMessage(error)))
    .then(scribe.onMemoryChanged);
  console.log(`👀 Saved procedure "${saved.title}"${aliases.length > 0 ? ` (also: ${aliases.join(', ')})` : ''}`);
  return confirmation;
}
