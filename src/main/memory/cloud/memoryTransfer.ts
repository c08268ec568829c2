import { minuteMs } from '@common/durations';
import { isRecord } from '@common/json';
import { truncate } from '@common/text';
import { accountService } from '@main/shell/cloud/accountService';
import { readCloudApiError } from '@main/shell/cloud/cloudErrors';
import { cloudJSONRequest, forSameUser } from '@main/shell/cloud/cloudRequest';
import { timeoutSignal } from '@main/shell/timing';
import type { MemoryExport, MemoryImportPayload } from '../memoryStore';
import { exportReply, importReply } from './replySchemas';

const importBatchSize = 150;
const importTimeoutMs = minuteMs;
const exportTimeoutMs = 2 * minuteMs;
const maximumToolEntries = 100;
const maximumToolEntryLength = 100;

/** The cloud refuses a moment with more, and with it the whole request. */
export function limitToolList(toolsUsed: string[]): string[] {
  return toolsUsed.slice(0, maximumToolEntries).map((entry) => truncate(entry, maximumToolEntryLength));
}

/** Gives the number of items that the cloud took. It keeps items by their ids, so trying again duplicates nothing. */
export async function uploadMemory(payload: MemoryImportPayload): Promise<number> {
  let imported = 0;
  for (const body of importBatches(payload)) {
    const reply = await cloudJSONRequest('/memory/import', importReply, {
      method: 'POST',
      body,
      timeoutMs: importTimeoutMs,
    });
    imported += reply.imported;
  }
  return imported;
}

/** The export is a file to download, which may come with or without the usual envelope. */
export function fetchExport(): Promise<MemoryExport> {
  return forSameUser(downloadExport);
}

async function downloadExport(): Promise<MemoryExport> {
  const response = await accountService.authorizedFetch('/memory/export', {
    headers: { accept: 'application/json' },
    signal: timeoutSignal(exportTimeoutMs),
  });
  if (!response.ok) throw await readCloudApiError(response);
  const body: unknown = await response.json();
  return exportReply.parse(isRecord(body) && isRecord(body.data) ? body.data : body);
}

/** Facts go first, then procedures, then episodes; every batch carries the profile. */
function* importBatches({ profile, ...lists }: MemoryImportPayload): Generator<MemoryImportPayload> {
  const waiting = {
    facts: [...lists.facts],
    procedures: [...lists.procedures],
    episodes: lists.episodes.map((episode) => ({ ...episode, toolsUsed: limitToolList(episode.toolsUsed) })),
  };
  const hasItems = () => Object.values(waiting).some((items) => items.length > 0);
  if (!profile && !hasItems()) return;
  do {
    const facts = waiting.facts.splice(0, importBatchSize);
    const procedures = waiting.procedures.splice(0, importBatchSize - facts.length);
    const episodes = waiting.episodes.splice(0, importBatchSize - facts.length - procedures.length);
    yield { profile, facts, procedures, episodes };
  } while (hasItems());
}
