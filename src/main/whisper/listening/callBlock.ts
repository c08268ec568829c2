/*
 * Renders a call as text for a language model: the finished lines, then whatever each side is
 * still saying, inside a `<call>` tag. Lines are picked from the newest back until the budget is
 * spent, but printed oldest first, and the header says so when earlier ones were left out.
 */
import { formatTimeOfDay } from '@common/dayLabels';
import type { CallListeningState, CallSegment } from '@common/whisper/callListening';

/**
 * Covers the finished lines only; the header and the words still being spoken come on top.
 */
const maximumCallBlockCharacters = 3500;

export function formatTranscriptLine({ at, speaker, text }: CallSegment): string {
  return `[${formatTimeOfDay(at)}] ${speaker}: ${text}`;
}

/** The newest part of the call, for the brain; nothing unless a call is being listened to. */
export function formatCallBlock(state: CallListeningState, segments: readonly CallSegment[]): string {
  if (state.startedAt === null) return '';
  const lines = newestLinesThatFit(segments);
  const stillTalking = (['them', 'you'] as const)
    .filter((speaker) => state.interim[speaker])
    .map((speaker) => `[now, still talking] ${speaker}: ${state.interim[speaker]}`);

  const hearing = state.isSystemAudioCaptured
    ? 'you hear both sides'
    : "you hear only the user's side, because the call's audio couldn't be heard";
  const header =
    `you have been listening along to the user's call since ${formatTimeOfDay(state.startedAt)}. ${hearing}. ` +
    '"them" is the other people on the call and "you" is the user. the newest line is last' +
    `${lines.length < segments.length ? ', and earlier lines were left out' : ''}:`;
  return ['<call>', header, [...lines, ...stillTalking].join('\n') || '(nothing said yet)', '</call>'].join('\n');
}

/** The newest line is taken however long it is. */
function newestLinesThatFit(segments: readonly CallSegment[]): string[] {
  const lines: string[] = [];
  let characters = 0;
  for (const segment of segments.toReversed()) {
    const line = formatTranscriptLine(segment);
    // With nothing taken yet the budget isn't checked, so a 5000-character newest line is returned
    // whole and alone.
    if (lines.length > 0 && characters + line.length > maximumCallBlockCharacters) break;
    lines.unshift(line);
    // The extra one is the newline that joins the lines.
    characters += line.length + 1;
  }
  return lines;
}
