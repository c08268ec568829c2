/*
 * Holds one session in memory: its phase, its clock and its replies, until `finish` turns them
 * into the record to store. Replies live in a map by id, while a separate list of ids says which
 * of them the panel shows, so a reply can leave the panel and still be recorded. Adding a reply
 * closes the ones before it, so at most one is streaming at a time.
 */
import { formatTimeOfDay } from '@common/dayLabels';
import { secondMs } from '@common/durations';
import type { CallSegment } from '@common/whisper/callListening';
import type { WhisperReply, WhisperSessionDetail } from '@common/whisper/whisperSession';
import { type WhisperLens, whisperLensLabels } from '@common/whisper/whisperSettings';
import type { WhisperState } from '@common/whisper/whisperState';
import { newId } from '@main/shell/newId';
import { emptyWriteUp } from './history/writeUp';

const panelReplyCount = 12;

type Question = Pick<WhisperReply, 'prompt' | 'nudge' | 'source' | 'about'>;

type SessionState = Pick<
  WhisperState,
  'phase' | 'startedAt' | 'replies' | 'isThinking' | 'isPaused' | 'pausedAt' | 'pausedMs'
>;

/** The whispers and the clock of the session under way. */
export class LiveSession {
  phase: Exclude<WhisperState['phase'], 'off'> = 'starting';
  private startedAt: number | null = null;
  private pausedAt: number | null = null;
  private pausedMs = 0;
  /**
   * Keeps insertion order, so the record lists replies in the order they were asked.
   */
  private readonly sessionReplies = new Map<string, WhisperReply>();
  private shownIds: string[] = [];

  get state(): SessionState {
    const { phase, startedAt, pausedAt, pausedMs } = this;
    const replies = this.shownIds.flatMap((id) => this.sessionReplies.get(id) ?? []);
    const isThinking = replies.some(({ isStreaming }) => isStreaming);
    return { phase, startedAt, replies, isThinking, isPaused: pausedAt !== null, pausedAt, pausedMs };
  }

  goOn(): void {
    this.phase = 'on';
    this.startedAt = Date.now();
  }

  setPaused(isPaused: boolean): void {
    // Closes the running pause before a new one may open. Paused at 0 s and resumed at 3 s,
    // `pausedMs` grows by 3000. A pause still under way is not in `pausedMs`; it has to be read
    // from `pausedAt`.
    if (this.pausedAt !== null) this.pausedMs += Date.now() - this.pausedAt;
    this.pausedAt = isPaused ? Date.now() : null;
  }

  /** A new question takes over from whatever was still being answered. */
  addReply(question: Question): WhisperReply {
    this.finishAllReplies();
    const reply: WhisperReply = {
      ...question,
      id: newId('r'),
      text: '',
      isStreaming: true,
      askedAt: Date.now(),
      isSuggested: question.source === 'auto',
      error: null,
    };
    this.sessionReplies.set(reply.id, reply);
    // Newest last, so the oldest id falls off: with 14 replies the panel keeps the 3rd to the
    // 14th, and the map keeps all 14.
    this.shownIds = [...this.shownIds, reply.id].slice(-panelReplyCount);
    return reply;
  }

  /** Gives whether the reply still took words. */
  appendReplyText(replyId: string, delta: string): boolean {
    return this.changeStreamingReply(replyId, ({ text }) => ({ text: text + delta }));
  }

  /** Gives whether the reply was still streaming. */
  finishReply(replyId: string, error: string | null = null): boolean {
    return this.changeStreamingReply(replyId, ({ text }) => ({ text: text.trim(), isStreaming: false, error }));
  }

  /** It leaves the panel, not the record. Gives whether there was one. */
  dismissReply(): boolean {
    return this.shownIds.pop() !== undefined;
  }

  /** The session as it is stored, before its write-up. */
  finish(lens: WhisperLens, transcript: readonly CallSegment[], keepsTranscript: boolean): WhisperSessionDetail {
    this.finishAllReplies();
    const endedAt = Date.now();
    // A session stopped before `goOn` has no start time; it then counts as zero seconds long.
    const startedAt = this.startedAt ?? endedAt;
    // Replies that got no words, such as one superseded at once, are neither stored nor counted.
    const replies = [...this.sessionReplies.values()].filter(({ text }) => text);
    return {
      ...emptyWriteUp(`${whisperLensLabels[lens]} · ${formatTimeOfDay(startedAt)}`, 'summarizing'),
      id: newId('w'),
      startedAt,
      endedAt,
      durationSeconds: Math.round((endedAt - startedAt) / secondMs),
      lens,
      whisperCount: replies.length,
      hasTranscript: keepsTranscript && transcript.length > 0,
      replies,
      transcript: [...transcript],
    };
  }

  private finishAllReplies(): void {
    // Replies that have already finished are left as they are, since `changeStreamingReply`
    // refuses them; their errors survive.
    for (const replyId of this.sessionReplies.keys()) this.finishReply(replyId);
  }

  private changeStreamingReply(replyId: string, changesOf: (reply: WhisperReply) => Partial<WhisperReply>): boolean {
    const reply = this.sessionReplies.get(replyId);
    if (!reply?.isStreaming) return false;
    // Puts a new object in the map, so the reply that `addReply` handed out keeps its empty text.
    this.sessionReplies.set(replyId, { ...reply, ...changesOf(reply) });
    return true;
  }
}
