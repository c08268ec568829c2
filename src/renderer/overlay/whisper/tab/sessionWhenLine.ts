/*
 * Joins a session's time range and its length into one line, shared by the list card and the pane
 * heading so that both read alike.
 */
import { formatMeetingDuration, formatTimeRange } from '@common/dayLabels';
import type { WhisperSession } from '@common/whisper/whisperSession';

/** "9:05 – 9:40 AM · 35m". */
export function sessionWhenLine({ startedAt, endedAt, durationSeconds }: WhisperSession): string {
  // The length comes from durationSeconds and is not worked out from the two times.
  return `${formatTimeRange(startedAt, endedAt)} · ${formatMeetingDuration(durationSeconds)}`;
}
