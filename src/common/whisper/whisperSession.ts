import type { CallSegment } from './callListening';
import type { WhisperLens } from './whisperSettings';

/** The one-tap asks. */
export const whisperNudges = [
  'answer',
  'missed',
  'follow_up',
  'push_back',
  'shorter',
  'example',
  'numbers',
  'code',
  'screen',
] as const;
export type WhisperNudge = (typeof whisperNudges)[number];

export const whisperReplySources = ['typed', 'voice', 'pill', 'hotkey', 'auto'] as const;
export type WhisperReplySource = (typeof whisperReplySources)[number];

export interface WhisperReply {
  id: string;
  prompt: string;
  nudge: WhisperNudge | null;
  source: WhisperReplySource;
  text: string;
  isStreaming: boolean;
  askedAt: number;
  isSuggested: boolean;
  /** The other side's line that a nudge refers to. */
  about: string | null;
  error: string | null;
}

export interface WhisperSession {
  id: string;
  title: string;
  startedAt: number;
  endedAt: number;
  durationSeconds: number;
  lens: WhisperLens;
  status: 'summarizing' | 'ready' | 'failed';
  summary: string | null;
  /** What the other side asked. */
  questionsAsked: string[];
  whisperCount: number;
  /** What the user promised or has to do. */
  tasks: string[];
  coaching: string | null;
  hasTranscript: boolean;
}

export interface WhisperSessionDetail extends WhisperSession {
  replies: WhisperReply[];
  transcript: CallSegment[];
}
