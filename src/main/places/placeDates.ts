import { formatLocalISODate, pad, parseMemoryDate } from '@common/dates';

/** A local date or date-time, as the brain writes them, in the UTC form that the cloud keeps. */
export function toISO(text: string | undefined, { endOfDay = false } = {}): string | undefined {
  const time = parseMemoryDate(text ?? '', { endOfDay });
  return time === null ? undefined : new Date(time).toISOString();
}

/** "2026-11-14": the local day, as the brain wrote it. The UTC text would name the day before east of Greenwich. */
export function localDay(iso: string): string {
  const time = parseMemoryDate(iso);
  return time === null ? iso : formatLocalISODate(time);
}

/** "2026-11-14T09:00", in local time. */
export function localMinute(iso: string): string {
  const time = parseMemoryDate(iso);
  if (time === null) return iso;
  const date = new Date(time);
  return `${formatLocalISODate(time)}T${pad(date.getHours())}:${pad(date.getMinutes())}`;
}
