/*
 * Turns durations, unit counts, paths and sparks into the short wordings used in prompts and tool
 * results.
 */
import { secondMs } from '@common/durations';
import { shorten } from '@common/text';
import type { SparkBriefing } from '../manager/agentReader';

/**
 * In characters; only nameOf shortens the title, the other two namings give it whole.
 */
const namedTitleLength = 60;

export const sparksOffMessage = 'Sparks are turned off right now.';

/**
 * Each unit is rounded from the one before, so 3599 s becomes 60 minutes and reads "1 h", and 4000
 * s becomes 67 minutes, "1 h 7 min". A negative duration reads "0s".
 */
export function spokenDuration(durationMs: number): string {
  const seconds = Math.max(0, Math.round(durationMs / secondMs));
  if (seconds < 60) return `${seconds}s`;
  const minutes = Math.round(seconds / 60);
  if (minutes < 60) return `${minutes} min`;
  const hours = `${Math.floor(minutes / 60)} h`;
  return minutes % 60 === 0 ? hours : `${hours} ${minutes % 60} min`;
}

export function unitsLabel({ units, isUnitEstimate }: Pick<SparkBriefing, 'units' | 'isUnitEstimate'>): string {
  return `${isUnitEstimate ? '≈' : ''}${roundedCount(units)} units`;
}

/**
 * 950 stays "950", 12,400 gives "12k" and 1,500,000 gives "1.5M".
 */
function roundedCount(count: number): string {
  if (count >= 1_000_000) return `${(count / 1_000_000).toFixed(1)}M`;
  return count >= 1000 ? `${Math.round(count / 1000)}k` : `${count}`;
}

/** "trip planner (flights to lisbon)" */
export function nameOf({ role, title }: SparkBriefing): string {
  return `${role} (${shorten(title, namedTitleLength)})`.toLowerCase();
}

/** "the trip planner on Flights to Lisbon" */
export function mentionOf({ role, title }: SparkBriefing): string {
  return `the ${role.toLowerCase()} on ${title}`;
}

/** With the id, by which the brain can name it again. */
export function describeSpark({ id, role, title }: SparkBriefing): string {
  return `the ${role.toLowerCase()} on "${title}" (${id})`;
}

/**
 * "/Users/me/spark/a.csv" becomes "~/spark/a.csv"; a path outside /Users is left as it is.
 */
export function homeRelative(path: string): string {
  return path.replace(/^\/Users\/[^/]+/, '~');
}
