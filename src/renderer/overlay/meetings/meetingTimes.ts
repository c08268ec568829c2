import { formatLocalISODate } from '@common/dates';
import { dayLabel, formatMeetingDuration, formatTimeRange } from '@common/dayLabels';
import type { Meeting } from '@common/meetings/meeting';

/** A meeting that runs past midnight belongs to the day on which it began. */
export function meetingDayKey({ startedAt }: Meeting): string {
  return formatLocalISODate(Date.parse(startedAt));
}

/** "9:05 – 9:40 AM · 35m". */
export function meetingTimeLine({ startedAt, endedAt, durationSeconds }: Meeting): string {
  return `${formatTimeRange(startedAt, endedAt)} · ${formatMeetingDuration(durationSeconds)}`;
}

export function meetingWhenLine(meeting: Meeting): string {
  return `${dayLabel(meetingDayKey(meeting))} · ${meetingTimeLine(meeting)}`;
}
