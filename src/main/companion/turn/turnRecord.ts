import type { WhisperReply } from '@common/whisper/whisperSession';
import type { ModelClient } from '@main/brain/modelClient';
import type { Confirmation } from '@main/brain/turn/confirmation';
import type { TurnStats } from '@main/brain/turn/turnStats';
import type { TurnCompletedProperties } from '@main/shell/analytics/eventProperties';
import { newId } from '@main/shell/newId';
import type { LatencyTrace } from '../reports/turnLatencyTracer';

export type TurnTrigger = TurnCompletedProperties['trigger'];
export type TurnOutcome = TurnCompletedProperties['outcome'];

export interface MemoryContext {
  /** The `<memory>` block, or nothing. */
  text: string;
  isTaughtProcedureRequest: boolean;
}

/** During a call the answer is written into a reply of the whisper panel instead of being spoken. */
interface WhisperChannel {
  reply: WhisperReply;
  recallMemory(): Promise<MemoryContext>;
  appendReplyText(text: string): void;
  finishReply(): void;
  failReply(message: string): void;
}

export type TurnRequest = {
  turnId?: string;
  heardConfidence?: number | null;
  /** Only an early turn needs one. */
  confirmation?: Confirmation;
} & (
  | { kind: 'user'; trigger: TurnTrigger; whisper?: WhisperChannel }
  /** Pavu brings something up on its own; the text is its instruction. */
  | { kind: 'spark-update'; trigger?: undefined; whisper?: undefined }
);

/** All that belongs to one turn. A turn that has been replaced still finds its own words and figures here. */
export interface TurnRecord {
  readonly turnId: string;
  readonly userId: string | null;
  readonly userText: string;
  readonly request: TurnRequest;
  readonly client: ModelClient;
  readonly abortController: AbortController;
  readonly latency: LatencyTrace;
  /** Names of tools and summaries of what they did, for the memory of this moment. */
  readonly toolsUsedThisTurn: string[];
  /** As it streamed, with its voice cues. */
  spokenText: string;
  hasActed: boolean;
  appName: string | null;
  stats: TurnStats;
  outcome: TurnOutcome;
  failure: string | null;
}

export function newTurnId(): string {
  return newId('q');
}
