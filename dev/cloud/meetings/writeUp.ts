import { formatLocalISODate } from '@common/dates';
import { addDays } from '@common/dayLabels';
import type { Meeting, MeetingSpeaker, TranscriptSegment } from '@common/meetings/meeting';
import type { Task } from '@common/meetings/task';

/** What the real service would make of a recording. The stand-in hears nothing, so its write-ups are scripted. */
export interface WriteUp {
  title: string;
  summary: string;
  decisions: string[];
  speakers: MeetingSpeaker[];
  promises: { speakerId: string; title: string; dueInDays?: number }[];
  segments: TranscriptSegment[];
}

export interface StoredMeeting extends Omit<Meeting, 'openTaskCount' | 'speakers'> {
  writeUp: WriteUp | null;
  failureReason: string | null;
  /** The audio is still there to try again with. */
  hasRecording: boolean;
}

export function tasksOf({ id, title, endedAt, writeUp }: StoredMeeting): (Partial<Task> & Pick<Task, 'title'>)[] {
  const day = formatLocalISODate(Date.parse(endedAt));
  return (writeUp?.promises ?? []).map((promise) => {
    const owner = writeUp?.speakers.find((speaker) => speaker.id === promise.speakerId && !speaker.isUser);
    return {
      title: promise.title,
      dueDate: promise.dueInDays === undefined ? null : addDays(day, promise.dueInDays),
      source: 'meeting',
      meetingId: id,
      meetingTitle: title,
      isMine: !owner,
      ownerLabel: owner?.label ?? null,
      createdAt: endedAt,
    };
  });
}
