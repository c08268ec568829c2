import { type DeskTask, isWatchCheck } from '@common/desk/deskTask';

interface WatchReport {
  seen: string | null;
  /** Whether what the watch waits for has happened. */
  hit: 'yes' | 'no' | 'unsure' | null;
  note: string | null;
}

const noValuePattern = /^(?:|none|n\/a|-|—)$/i;

const hitPatterns = [
  ['yes', /^yes\b/i],
  ['no', /^no\b/i],
  ['unsure', /^(?:unsure|unclear|maybe)\b/i],
] as const;

export function parseWatchReport(summary: string | null): WatchReport {
  const lines = (summary ?? '').split('\n');
  const hitValue = labelledValue(lines, 'HIT') ?? '';
  return {
    seen: labelledValue(lines, 'SEEN'),
    hit: hitPatterns.find(([, pattern]) => pattern.test(hitValue))?.[0] ?? null,
    note: labelledValue(lines, 'NOTE'),
  };
}

export function isWatchHit(task: DeskTask): boolean {
  return isWatchCheck(task) && task.status === 'done' && parseWatchReport(task.summary).hit === 'yes';
}

/** A model writes the report, so a label may come as a list item or in bold. */
function labelledValue(lines: string[], label: string): string | null {
  const opening = new RegExp(`^[\\s*_•>-]*${label}\\s*[:：]\\s*[*_]*`, 'i');
  const line = lines.find((candidate) => opening.test(candidate)) ?? '';
  const value = line
    .replace(opening, '')
    .trimEnd()
    .replace(/[*_]+$/, '')
    .trim();
  return noValuePattern.test(value) ? null : value;
}
