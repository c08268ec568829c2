const dateOnlyPattern = /^(\d{4})-(\d{2})-(\d{2})$/;
const dateTimePattern = /^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}/;

export const timeOfDay: Intl.DateTimeFormatOptions = { hour: 'numeric', minute: '2-digit' };
export const monthAndDay: Intl.DateTimeFormatOptions = { month: 'short', day: 'numeric' };

/**
 * Reads a date or a date and time as the brain writes them; without a zone it is local time.
 * A date alone is the first moment of that day, or the last with `endOfDay`.
 */
export function parseMemoryDate(text: string, { endOfDay = false } = {}): number | null {
  const trimmed = text.trim();
  const day = parseCalendarDay(trimmed.slice(0, 'YYYY-MM-DD'.length));
  if (!day) return null;
  if (dateOnlyPattern.test(trimmed)) return endOfDay ? day.setHours(23, 59, 59, 999) : day.getTime();
  if (!dateTimePattern.test(trimmed)) return null;
  const time = Date.parse(trimmed.replace(' ', 'T'));
  return Number.isNaN(time) ? null : time;
}

/** Local midnight, or `null` for a day that the calendar does not have (`Date` would roll it over). */
function parseCalendarDay(text: string): Date | null {
  const match = dateOnlyPattern.exec(text);
  if (!match) return null;
  const monthIndex = Number(match[2]) - 1;
  const dayOfMonth = Number(match[3]);
  const date = new Date(Number(match[1]), monthIndex, dayOfMonth);
  return date.getMonth() === monthIndex && date.getDate() === dayOfMonth ? date : null;
}

/** "Mar 5", or "Mar 5, 2025" in another year. */
export function formatShortDate(timeMs: number): string {
  return formatInEnglish(timeMs, { month: 'short', day: 'numeric', year: yearUnlessCurrent(timeMs) });
}

/** "Thu, Mar 5, 3:07 PM", with the year when it is another. */
export function formatMomentTime(timeMs: number): string {
  return formatInEnglish(timeMs, {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
    year: yearUnlessCurrent(timeMs),
    ...timeOfDay,
  });
}

/** "Thursday, March 5, 2026 at 3:07 PM (Europe/Berlin)". */
export function formatCurrentMoment(timeMs = Date.now()): string {
  const moment = formatInEnglish(timeMs, {
    weekday: 'long',
    month: 'long',
    day: 'numeric',
    year: 'numeric',
    ...timeOfDay,
  });
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  return timeZone ? `${moment} (${timeZone})` : moment;
}

/** The line that tells a brain the present moment. */
export function formatNowLine(): string {
  return `now: ${formatCurrentMoment()}`;
}

/** The local calendar date, "2026-03-05". */
export function formatLocalISODate(timeMs = Date.now()): string {
  const date = new Date(timeMs);
  return [String(date.getFullYear()).padStart(4, '0'), pad(date.getMonth() + 1), pad(date.getDate())].join('-');
}

/** A running time: "04:07", and "1:04:07" from one hour on. */
export function formatClock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  const hours = Math.floor(whole / 3600);
  const clock = `${pad(Math.floor(whole / 60) % 60)}:${pad(whole % 60)}`;
  return hours > 0 ? `${hours}:${clock}` : clock;
}

export function pad(value: number): string {
  return String(value).padStart(2, '0');
}

export function yearUnlessCurrent(timeMs: number): 'numeric' | undefined {
  return new Date(timeMs).getFullYear() === new Date().getFullYear() ? undefined : 'numeric';
}

export function formatInEnglish(timeMs: number, options: Intl.DateTimeFormatOptions): string {
  // Some versions of the locale data put a narrow space before AM and PM.
  return new Date(timeMs).toLocaleString('en-US', options).replaceAll('\u202f', ' ');
}
