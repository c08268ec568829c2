import { type MemoryEpisode, maximumTimelineEpisodes } from '@common/memory/memoryRecords';

/** One request is answered with the oldest moments only, so a full answer is followed by one for the rest. */
export async function loadMoments(from: number, to: number, signal: AbortSignal): Promise<MemoryEpisode[]> {
  const moments = new Map<string, MemoryEpisode>();
  for (let start = from; !signal.aborted; ) {
    const page = await pavu.getMemoryTimeline(start, to);
    for (const moment of page) moments.set(moment.id, moment);
    const newest = page.at(-1);
    if (!newest || page.length < maximumTimelineEpisodes) break;
    // From the newest one's own time, which others may share.
    start = Math.max(newest.occurredAt, start + 1);
  }
  return [...moments.values()];
}
