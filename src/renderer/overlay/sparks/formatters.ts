import { monthAndDay } from '@common/dates';
import { dayMs, hourMs, minuteMs, secondMs } from '@common/durations';
import type { AgentSummary } from '@common/sparks/agentsState';

export const justNow = 'just now';
const justNowMs = 45 * secondMs;
/** After this, a weekday's name could be mistaken for this week's. */
const weekdayMs = 6 * dayMs;
const kilobyte = 1000;
const megabyte = 1000 * kilobyte;
const dollarsPerMillionUnits = 3;
const cent = 0.01;

/** "just now", "12m", "3h", "Tue" or "Mar 4". */
export function formatRelativeTime(timeMs: number, nowMs = Date.now()): string {
  const elapsedMs = nowMs - timeMs;
  if (elapsedMs < justNowMs) return justNow;
  if (elapsedMs < hourMs) return `${Math.round(elapsedMs / minuteMs)}m`;
  if (elapsedMs < dayMs) return `${Math.round(elapsedMs / hourMs)}h`;
  const date = new Date(timeMs);
  return date.toLocaleDateString([], elapsedMs < weekdayMs ? { weekday: 'short' } : monthAndDay);
}

export function formatAgo(timeMs: number, nowMs = Date.now()): string {
  return formatRelativeTime(timeMs, nowMs).replace(/^\d+[mh]$/, '$& ago');
}

/** "42s", "3m 5s" or "1h 12m". */
export function formatDuration(durationMs: number): string {
  const seconds = Math.round(durationMs / secondMs);
  const minutes = Math.floor(seconds / 60);
  if (minutes === 0) return `${seconds}s`;
  return minutes < 60 ? `${minutes}m ${seconds % 60}s` : `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
}

export function formatBytes(bytes: number): string {
  if (bytes >= megabyte) return `${(bytes / megabyte).toFixed(1)} MB`;
  return bytes >= kilobyte ? `${Math.round(bytes / kilobyte)} KB` : `${bytes} B`;
}

/** The OpenAI brain counts no units, and its work must not be shown as free. */
export function hasCostEstimate({ isUnitEstimate, units }: AgentSummary): boolean {
  return isUnitEstimate && units > 0;
}

/** What a spark on the user's own key has cost so far. */
export function formatSummaryUnits({ units }: Pick<AgentSummary, 'units'>): string {
  const dollars = estimatedDollarsForUnits(units);
  return `≈ $${dollars.toFixed(dollars < cent ? 3 : 2)}`;
}

function estimatedDollarsForUnits(units: number): number {
  return (units * dollarsPerMillionUnits) / 1_000_000;
}
