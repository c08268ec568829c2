const dateOnlyPattern = /^\d{4}-\d{2}-\d{2}$/;
const dateTimePattern = /^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}/;

/** A date or date-time as a model writes it, in ms; local unless it names a zone. Null when it is neither. */
export function parseMemoryDate(dateText: string, { endOfDay = false } = {}): number | null {
  const text = dateText.trim();
  const isDateOnly = dateOnlyPattern.test(text);
  if (!isDateOnly && !dateTimePattern.test(text)) return null;
  if (!isExistingDay(text.slice(0, 'YYYY-MM-DD'.length))) return null;

  const time = Date.parse(isDateOnly ? `${text}T${endOfDay ? '23:59:59.999' : '00:00'}` : text.replace(' ', 'T'));
  return Number.isNaN(time) ? null : time;
}

/** The date parser would read February 30 as a day in March. */
function isExistingDay(day: string): boolean {
  const date = new Date(day);
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(day);
}

/** "Thursday, March 5, 2026 at 3:07 PM (Europe/Berlin)". */
export function formatCurrentMoment(time = Date.now()): string {
  const format = new Intl.DateTimeFormat('en-US', { dateStyle: 'full', timeStyle: 'short' });
  const { timeZone } = format.resolvedOptions();
  return timeZone ? `${format.format(time)} (${timeZone})` : format.format(time);
}

/** The line from which a model works out relative dates. */
export function formatNowLine(): string {
  return `now: ${formatCurrentMoment()}`;
}
