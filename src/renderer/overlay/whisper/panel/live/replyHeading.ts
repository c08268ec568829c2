import type { CallSegment } from '@common/whisper/callListening';
import type { WhisperReply } from '@common/whisper/whisperSession';
import { whisperNudgeLabels } from '../../labels';

/** What a whisper answers. Null when that is the other side's latest line, which stands right above the card. */
export function replyHeading(
  { about, nudge, prompt }: Pick<WhisperReply, 'about' | 'nudge' | 'prompt'>,
  recentSegments: CallSegment[],
): { label: string; text: string } | null {
  if (!about) return { label: nudge ? whisperNudgeLabels[nudge] : 'You asked', text: prompt };
  const theirLatest = recentSegments.findLast(({ speaker }) => speaker === 'them');
  const isAboutLineAbove = theirLatest && normalizeLine(theirLatest.text) === normalizeLine(about);
  return isAboutLineAbove ? null : { label: 'Question', text: about };
}

function normalizeLine(text: string): string {
  return text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}
