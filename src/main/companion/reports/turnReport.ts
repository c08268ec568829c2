/*
 * Turns a turn's record into two shapes that leave the app: a detailed report with redacted,
 * shortened text, and analytics properties that carry text lengths instead of text. Both only read
 * the record. The report also asks the speech output for a failure, but only if an answer was
 * given and no audio was ever marked.
 */
import type { BrainId } from '@common/brain/brainState';
import { redactedExcerpt } from '@common/redactSecrets';
import { cutTo } from '@common/text';
import { spokenWordsOf } from '@common/voice/voiceMarkup';
import type { TurnStats } from '@main/brain/turn/turnStats';
import type { TurnCompletedProperties } from '@main/shell/analytics/eventProperties';
import type { SpeechOutput } from '@main/voice/speech/speechOutput';
import type { TurnOutcome, TurnRecord, TurnTrigger } from '../turn/turnRecord';
import type { LatencySnapshot } from './turnLatencyTracer';

const maximumAppNameLength = 120;
const maximumUserTextLength = 800;
const maximumPavuTextLength = 1200;

/** One user turn as support sees it: its cost, its timing and its words, with secrets redacted. */
export interface TurnReport extends Omit<TurnStats, 'usedSmartModel' | 'leadInWords'>, LatencySnapshot {
  turnId: string;
  /**
   * Derived from the model that was used: a turn that needed the smart model counts as an action.
   */
  kind: 'action' | 'question';
  brain: BrainId;
  outcome: TurnOutcome;
  failure?: string;
  /** Why nobody heard an answer that was given. */
  voiceFailure?: string;
  appName?: string;
  userText: string;
  pavuText: string;
  /**
   * Declared anew because the stats can hold null here, which the report turns into undefined.
   */
  leadInWords?: number;
  /** What the user said when they called the answer wrong. */
  userFlag?: string;
}

export function buildTurnReport(turn: TurnRecord, voice: Pick<SpeechOutput, 'voiceFailureSince'>): TurnReport {
  // What remains in counts is spread into the report as it is, so a new field in the stats reaches
  // the report without a change here. The tool calls are taken out to be copied, so later
  // additions to the turn's list do not alter a report already built.
  const { usedSmartModel, leadInWords, toolCalls, ...counts } = turn.stats;
  const latency = turn.latency.snapshot();
  // Subtracting totalMs from the present gives roughly the start of the turn: after a turn of 6000
  // ms, only a voice failure from the last six seconds can explain the silence.
  const wasUnheard = turn.outcome === 'answered' && latency.firstAudioMs === undefined;
  return {
    turnId: turn.turnId,
    kind: usedSmartModel ? 'action' : 'question',
    brain: turn.client.brainId,
    outcome: turn.outcome,
    failure: turn.failure ?? undefined,
    ...counts,
    ...latency,
    voiceFailure: (wasUnheard && voice.voiceFailureSince(Date.now() - latency.totalMs)) || undefined,
    appName: turn.appName === null ? undefined : cutTo(turn.appName, maximumAppNameLength),
    userText: redactedExcerpt(turn.userText, maximumUserTextLength),
    pavuText: redactedExcerpt(spokenWordsOf(turn.spokenText), maximumPavuTextLength),
    toolCalls: [...toolCalls],
    leadInWords: leadInWords ?? undefined,
  };
}

/** For analytics, which is told how much was said but never what. */
export function turnCompletedProperties(turn: TurnRecord, trigger: TurnTrigger): TurnCompletedProperties {
  // The response length is that of the raw spoken text, before spokenWordsOf, so it can differ
  // from the length of the report's text.
  return {
    trigger,
    outcome: turn.outcome,
    failure: turn.failure,
    brain: turn.client.brainId,
    tools: turn.stats.tools,
    rounds: turn.stats.rounds,
    is_action: turn.stats.usedSmartModel,
    explain_steps: turn.stats.explainSteps,
    question_characters: turn.userText.length,
    response_characters: turn.spokenText.length,
  };
}
