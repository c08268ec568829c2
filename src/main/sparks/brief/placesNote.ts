import { dayMs } from '@common/durations';
import { dueLine, timeLeftUntil } from '@common/places/dueTime';
import type { Place, PlaceLoop } from '@common/places/place';
import { shorten } from '@common/text';

const maximumPlaceLines = 12;

const introduction =
  "These come from the user's map, the places that Pavu keeps with them. They are already known and need no lookup. " +
  "What the desk spotted and what waits on the user belong under Needs you, and today's dues under Today:";

/** What waits on the user or falls due in their places; empty when nothing does. */
export function describePlacesForBrief(
  places: readonly Place[],
  since: number,
  now: number,
  maximumTextLength = Number.POSITIVE_INFINITY,
): string {
  const fit = (text: string) => shorten(text, maximumTextLength);
  const lines = places
    .filter(({ isDark }) => !isDark)
    .flatMap(({ name, openLoops, next, nextDueAt }) =>
      [
        ...openLoops.map((loop) => ({ text: loop.text, mark: loopMark(loop, since, now) })),
        ...(next ? [{ text: `next, ${next}`, mark: dueMark(nextDueAt, now) }] : []),
      ]
        .filter(({ mark }) => mark !== null)
        .map(({ text, mark }) => `- ${fit(name)}: ${fit(text)}${mark}`),
    );
  return lines.length > 0 ? [introduction, ...lines.slice(0, maximumPlaceLines)].join('\n') : '';
}

/** Null for a loop that has no place in the brief. */
function loopMark({ kind, createdAt, dueAt }: PlaceLoop, since: number, now: number): string | null {
  if (kind !== 'waiting') return dueMark(dueAt, now);
  return Date.parse(createdAt) > since ? ' (new since the last brief)' : '';
}

function dueMark(dueAt: string | null, now: number): string | null {
  const timeLeft = timeLeftUntil(dueAt, now);
  // What is due early tomorrow would be overdue by the next brief.
  return timeLeft && (timeLeft.days === 0 || timeLeft.ms < dayMs) ? ` (${dueLine(timeLeft)})` : null;
}
