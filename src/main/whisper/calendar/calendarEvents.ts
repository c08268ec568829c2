import { isRecord, listOf, tryParseJson } from '@common/json';
import type { CalendarCallEvent } from '@common/whisper/whisperState';
import { callLinkPattern } from '../detection/callPatterns';

const maximumDepth = 6;
const maximumAttendees = 8;
const linkBearingFields = ['location', 'description', 'bodyPreview', 'body'];
const timeZoneSuffixPattern = /(?:Z|[+-]\d{2}:?\d{2})$/i;

type RawEvent = Record<string, unknown>;

export interface TimeWindow {
  from: number;
  to: number;
}

/** The events in a calendar tool's answer, however deep its service wraps them. */
export function findEvents(resultText: string): RawEvent[] {
  return eventsWithin(tryParseJson(resultText), 0);
}

/** Null for an event that is no call, or lies outside the window. */
export function toCallEvent(event: RawEvent, { from, to }: TimeWindow): CalendarCallEvent | null {
  const startMs = Date.parse(startOf(event) ?? '');
  const link = linkOf(event);
  if (!link || !(startMs >= from && startMs <= to)) return null;
  return {
    title: textAt(event, 'summary') ?? textAt(event, 'subject') ?? 'your call',
    startsAt: new Date(startMs).toISOString(),
    link,
    attendees: listAt(event, 'attendees').flatMap(attendeeNameOf).slice(0, maximumAttendees),
  };
}

/** An event that is in the calendars of several accounts counts once. */
export function inOrderOfStart(events: CalendarCallEvent[]): CalendarCallEvent[] {
  const isFirstOfItsKind = (event: CalendarCallEvent) =>
    events.find(({ startsAt, title }) => startsAt === event.startsAt && title === event.title) === event;
  return events.filter(isFirstOfItsKind).sort((first, second) => first.startsAt.localeCompare(second.startsAt));
}

function eventsWithin(value: unknown, depth: number): RawEvent[] {
  if (depth > maximumDepth) return [];
  if (Array.isArray(value)) {
    return value.flatMap((item) => (isRecord(item) && startOf(item) ? [item] : eventsWithin(item, depth + 1)));
  }
  return isRecord(value) ? Object.values(value).flatMap((field) => eventsWithin(field, depth + 1)) : [];
}

/** Nothing for an all-day event, which has only a date. */
function startOf(event: RawEvent): string | undefined {
  const start = textAt(event, 'start') ?? textAt(event, 'start', 'dateTime') ?? textAt(event, 'start', 'date_time');
  if (!start?.includes(':')) return undefined;
  // Outlook writes UTC without a suffix and names the zone beside it; read as it stands, that would be local time.
  const isBareUtc = textAt(event, 'start', 'timeZone') === 'UTC' && !timeZoneSuffixPattern.test(start);
  return isBareUtc ? `${start}Z` : start;
}

function linkOf(event: RawEvent): string | undefined {
  const entryPoints = listAt(event, 'conferenceData', 'entryPoints').map((entryPoint) => textAt(entryPoint, 'uri'));
  const writtenLinks = linkBearingFields.map((name) => {
    const field = event[name] ?? '';
    return callLinkPattern.exec(typeof field === 'string' ? field : JSON.stringify(field))?.[0];
  });
  return (
    textAt(event, 'hangoutLink') ??
    textAt(event, 'hangout_link') ??
    textAt(event, 'onlineMeeting', 'joinUrl') ??
    entryPoints.find((uri) => uri?.startsWith('http')) ??
    writtenLinks.find(Boolean)
  );
}

function attendeeNameOf(attendee: unknown): string | [] {
  return textAt(attendee, 'displayName') ?? textAt(attendee, 'emailAddress', 'name') ?? textAt(attendee, 'email') ?? [];
}

function valueAt(root: unknown, path: string[]): unknown {
  return path.reduce((value, name) => (isRecord(value) ? value[name] : undefined), root);
}

/** A blank text counts as missing. */
function textAt(root: unknown, ...path: string[]): string | undefined {
  const value = valueAt(root, path);
  return (typeof value === 'string' && value.trim()) || undefined;
}

function listAt(root: unknown, ...path: string[]): unknown[] {
  return listOf(valueAt(root, path));
}
