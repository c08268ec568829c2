/*
 * Answers the memory window's calls by checking what the page sent and passing it on to the memory
 * host. Reads and edits use the store that is active even while memory is paused. Export asks for
 * a path, gathers everything and reports the outcome as a status instead of throwing when reading
 * or writing fails.
 */
import { join } from 'node:path';
import { formatLocalISODate } from '@common/dates';
import { dayMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { type MemoryExportResult, maximumTimelineEpisodes, memoryItemKinds } from '@common/memory/memoryRecords';
import { isFiniteNumber } from '@common/numbers';
import { writeFileAtomically } from '@main/shell/atomicFile';
import { type PageCalls, placeWrite, requireArgument } from '@main/shell/pageCalls';
import type { WindowPage } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { z } from 'zod';
import type { MemoryHost } from './memoryHost';

const maximumFactHistory = 500;
const maximumTimelineRangeMs = 400 * dayMs;
const exportIndent = 2;

/**
 * Checks kind and id together, so that the result can be spread straight into the host's two
 * parameters.
 */
const memoryItem = z.tuple([z.enum(memoryItemKinds), z.string()]);

export function memoryCalls(
  memory: MemoryHost,
): PageCalls<
  | 'getMemoryOverview'
  | 'getMemoryFactHistory'
  | 'getMemoryTimeline'
  | 'forgetMemoryItem'
  | 'updateMemoryProfile'
  | 'exportMemory'
  | 'clearAllMemory'
> {
  return {
    getMemoryOverview: () => memory.getMemoryOverview(),
    getMemoryFactHistory: () => memory.activeMemoryStore.getRetiredFacts(maximumFactHistory),
    getMemoryTimeline(_sender, from, to) {
      // The types do not hold at run time for what a page sends. A string, an infinite number or a
      // reversed range gives an empty timeline, not an error.
      if (!isFiniteNumber(from) || !isFiniteNumber(to) || from > to) return [];
      // Too long a range loses its oldest part: day 0 to day 500 becomes day 100 to day 500.
      return memory.activeMemoryStore.getTimeline(
        Math.max(from, to - maximumTimelineRangeMs),
        to,
        maximumTimelineEpisodes,
      );
    },
    // The check runs inside `placeWrite`, so a bad argument fails in the same way as the write
    // itself.
    forgetMemoryItem: (_sender, kind, itemId) =>
      placeWrite(() => memory.forgetMemoryItem(...requireArgument(memoryItem, [kind, itemId], 'No such memory.'))),
    updateMemoryProfile: (_sender, markdown) =>
      placeWrite(() => memory.updateMemoryProfile(requireArgument(z.string(), markdown, 'No profile.'))),
    exportMemory: (sender) => exportMemoryToFile(sender, memory),
    clearAllMemory: () => memory.clearAllMemory(),
  };
}

async function exportMemoryToFile(parent: WindowPage, memory: MemoryHost): Promise<MemoryExportResult> {
  const filePath = await desktop().dialogs.chooseSavePath({
    parent,
    title: 'Export Pavu memory',
    defaultPath: join(desktop().app.folder('downloads'), `pavu-memory-${formatLocalISODate()}.json`),
    filters: [{ name: 'JSON', extensions: ['json'] }],
  });
  // Closing the dialog is an outcome of its own, not a failure.
  if (!filePath) return { status: 'cancelled', filePath: null, message: null };
  try {
    // The export is complete before the write begins, so a store that fails leaves an earlier file
    // at this path as it was.
    writeFileAtomically(filePath, JSON.stringify(await memory.activeMemoryStore.exportAll(), null, exportIndent));
    return { status: 'saved', filePath, message: null };
  } catch (error) {
    return { status: 'failed', filePath: null, message: errorMessage(error) };
  }
}
