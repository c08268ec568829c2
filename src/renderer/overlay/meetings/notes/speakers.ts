import type { MeetingSpeaker, TranscriptSegment } from '@common/meetings/meeting';

const genericLabelPattern = /^(?:speaker\s*\d*|s\d+|unknown)$/i;

/** A label that the cloud gives to a voice that nobody has named. */
export function isGenericSpeakerLabel(label: string): boolean {
  return genericLabelPattern.test(label.trim());
}

export function speakerLabel(speakers: MeetingSpeaker[], speakerId: string): { label: string; isUser: boolean } {
  const speaker = speakers.find(({ id }) => id === speakerId);
  return speaker?.isUser ? { label: 'You', isUser: true } : { label: speaker?.label ?? speakerId, isUser: false };
}

/** All that one voice says in a row, with the time at which it began. */
type TranscriptLine = TranscriptSegment;

export function mergeTranscript(segments: TranscriptSegment[]): TranscriptLine[] {
  const lines: TranscriptLine[] = [];
  for (const segment of segments.toSorted((a, b) => a.startSeconds - b.startSeconds)) {
    const last = lines.at(-1);
    if (last?.speakerId === segment.speakerId) last.text += ` ${segment.text.trim()}`;
    else lines.push({ ...segment, text: segment.text.trim() });
  }
  return lines;
}
