import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentSummary } from '@common/sparks/agentsState';
import { agentStatusLabels, isAtWork, statusTones } from '../statusLooks';
import { type ItemOfKind, newestProgressTitle, type TrailItem } from '../trail/trailItems';
import { buildThread, type ThreadEntry } from './buildThread';

/** A notice that begins like the stop reason for this long says the same as the stop card. */
const repeatedReasonLength = 20;

export interface ChatOutline {
  openQuestion: ItemOfKind<'question'> | undefined;
  resultText: string | undefined;
  stopReason: string | undefined;
  /** All but what the cards at the top and the live line already show. */
  settledThread: ThreadEntry[];
  liveSteps: TrailItem[];
}

/** What a spark's chat leads with, and what remains for its history. */
export function outlineChat({ summary, timeline }: Pick<AgentDetail, 'summary' | 'timeline'>): ChatOutline {
  const { status, statusDetail } = summary;
  const unanswered = timeline.filter((item) => item.kind === 'question').findLast(({ answer }) => answer === null);
  const openQuestion = status === 'needs_you' ? unanswered : undefined;
  const resultText = status === 'done' ? timeline.findLast((item) => item.kind === 'summary')?.text : undefined;
  const stopReason = statusTones[status] === 'muted' ? (statusDetail ?? agentStatusLabels[status]) : undefined;

  const reasonStart = stopReason?.slice(0, repeatedReasonLength);
  const hidden = timeline.filter(
    (item) => item === openQuestion || (item.kind === 'notice' && reasonStart && item.text.startsWith(reasonStart)),
  );
  const thread = buildThread(timeline, new Set(hidden.map(({ id }) => id)));
  const last = thread.at(-1);
  const liveSteps = isAtWork(status) && last?.kind === 'steps' ? last.how : [];
  const settledThread = liveSteps.length > 0 ? thread.slice(0, -1) : thread;
  return { openQuestion, resultText, stopReason, settledThread, liveSteps };
}

export function liveLineText({ status, currentStep }: AgentSummary, liveSteps: readonly TrailItem[]): string {
  if (status === 'queued') return 'Getting ready…';
  const doing = currentStep ?? newestProgressTitle(liveSteps) ?? 'Thinking';
  return `${doing.replace(/(…|\.{3})$/, '')}…`;
}

/** Some reasons end in their own advice to resume, which is not said twice. */
export function stopExplanation(reason: string): string {
  const sentence = reason.replace(/\.?$/, '.');
  return sentence.includes('. Resume to ') ? sentence : `${sentence} Resume and I'll pick up where I left off.`;
}
