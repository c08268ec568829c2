/*
 * Shows moments by day, newest day first, over a range that grows by two weeks at a time. Changing
 * the range makes a new load function, on which useMemoryRequest aborts the old request and asks
 * for the whole wider range again. The days already loaded stay on screen until that answer
 * arrives.
 */
import { formatLocalISODate } from '@common/dates';
import { formatTimeOfDay, groupByDay } from '@common/dayLabels';
import type { MemoryEpisode } from '@common/memory/memoryRecords';
import { Button } from '@renderer/shared/controls/Button';
import { useCallback, useState } from 'react';
import { EmptyNote } from '../EmptyNote';
import { loadMoments } from '../loadMoments';
import { Details, withApp } from '../MemoryCard';
import { formatDayHeading, midnightDaysAgo } from '../memoryDates';
import { useMemoryRequest } from '../useMemoryRequest';

const timelineStepDays = 14;
/**
 * Kept outside the component for a stable identity, since a new array at each render would restart
 * the request.
 */
const noMoments: MemoryEpisode[] = [];

export function Timeline() {
  const [rangeDays, setRangeDays] = useState(timelineStepDays);
  const load = useCallback(
    (signal: AbortSignal) => loadMoments(midnightDaysAgo(rangeDays - 1), Date.now(), signal),
    [rangeDays],
  );
  const moments = useMemoryRequest(load, noMoments);
  // Null means no answer yet, so the empty note is not shown too early; a failed load gives an
  // empty list and does show it.
  if (!moments) return null;
  // Grouped by local date. Reversing turns the order of the days alone, so moments within a day
  // keep the order in which they were loaded.
  const days = groupByDay(moments, ({ occurredAt }) => formatLocalISODate(occurredAt)).reverse();

  return (
    <div className="flex flex-col gap-5">
      {moments.length === 0 && <EmptyNote>Nothing in the last {rangeDays} days.</EmptyNote>}
      {days.map(({ key, items }) => (
        <Day key={key} dayKey={key} moments={items} />
      ))}
      <Button
        variant="secondary"
        size="sm"
        className="self-center"
        onClick={() => setRangeDays(rangeDays + timelineStepDays)}
      >
        Show earlier
      </Button>
    </div>
  );
}

/**
 * The number beside the heading counts this day's moments. A missing reply is left out, and a long
 * one is cut after two lines.
 */
function Day({ dayKey, moments }: { dayKey: string; moments: MemoryEpisode[] }) {
  return (
    <section>
      <h2 className="mb-3 flex items-baseline gap-2 font-semibold">
        {formatDayHeading(dayKey)}{' '}
        <span className="text-[11px] font-medium text-pavu-text-tertiary">{moments.length}</span>
      </h2>
      <ol className="ml-1 flex flex-col gap-4 border-l border-pavu-border-strong pl-5">
        {moments.map(({ id, occurredAt, appName, userText, pavuText }) => (
          <li key={id} className="relative leading-relaxed wrap-anywhere whitespace-pre-wrap select-text">
            <span className="absolute top-1.5 -left-6 size-[7px] rounded-full bg-pavu-lilac ring-4 ring-pavu-void" />
            <Details>{withApp(formatTimeOfDay(occurredAt), appName)}</Details>
            <p>{userText}</p>
            {pavuText && <p className="line-clamp-2 text-pavu-text-secondary">{pavuText}</p>}
          </li>
        ))}
      </ol>
    </section>
  );
}
