import { dayMs } from '../durations';
import { dueLine, timeLeftUntil } from './dueTime';
import type { Place } from './place';

/** The one thing to know about a place: that it waits, when something is due, or else how long ago it was touched. */
export function placeStatusLine(place: Place, now = Date.now()): string {
  if (place.isWaitingOnYou) return 'waiting on you';
  const timeLeft = timeLeftUntil(place.soonestDueAt, now);
  if (place.warmth > 0 && timeLeft) return dueLine(timeLeft);
  return lastTouchedLine(place, now);
}

export function lastTouchedLine(place: Place, now = Date.now()): string {
  return relativeDays((now - Date.parse(place.lastTouchedAt)) / dayMs);
}

export function isPlaceWarm(place: Place): boolean {
  return place.warmth > 0.5;
}

/** "today 09:05", "yesterday", "3 days ago"; empty without a time. */
export function ageLabel(iso: string | null | undefined, now = Date.now()): string {
  if (!iso) return '';
  const time = new Date(iso);
  if (time.toDateString() === new Date(now).toDateString()) {
    return `today ${time.toLocaleTimeString(undefined, { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })}`;
  }
  return relativeDays(Math.max(1, (now - time.getTime()) / dayMs));
}

function relativeDays(days: number): string {
  if (days < 1) return 'today';
  if (days < 2) return 'yesterday';
  if (days < 14) return `${Math.floor(days)} days ago`;
  if (days < 60) return `${Math.floor(days / 7)} weeks ago`;
  if (days < 365) return `${Math.floor(days / 30)} months ago`;
  return 'over a year ago';
}
