import type { Place } from '@common/places/place';
import { type ConversationMessage, textBlock } from '@main/brain/messages';
import type { RunStart } from '../run/backgroundAgent';
import { repairConversation, withUserBlocks } from '../run/conversation';
import { type AgentChanges, type AgentRecord, newTimelineItem } from '../store/agentRecord';
import type { AgentStore } from '../store/agentStore';
import { buildFirstMessageContent } from './firstMessage';
import { signedInUserId } from './ownership';

const pickUpNote = '(you were stopped partway. pick up where you left off and finish the task.)';

/** A follow-up, the answer to the open question, or neither. */
export interface ResumeWords {
  userText?: string;
  answer?: string;
}

interface ResumeSurroundings {
  maxRuntimeMinutes: number;
  places: readonly Place[];
}

/** Queues a stored spark again. Null, with nothing changed, when it has no conversation to go on from. */
export function prepareResumedRun(
  store: AgentStore,
  record: AgentRecord,
  { userText, answer }: ResumeWords,
  { maxRuntimeMinutes, places }: ResumeSurroundings,
): RunStart | null {
  const { id, pendingQuestion } = record;
  const saved = conversationSoFar(store, record, places);
  if (saved.length === 0) return null;

  const answers = new Map<string, string>();
  if (answer && pendingQuestion) {
    answers.set(pendingQuestion.toolUseId, answer);
    const item = store.getTimeline(id).find((candidate) => candidate.id === pendingQuestion.timelineItemId);
    if (item?.kind === 'question') store.updateTimelineItem({ ...item, answer });
  }
  if (userText) store.appendTimelineItem(id, newTimelineItem({ kind: 'user', text: userText }));

  const repaired = repairConversation(saved, answers);
  const continuation = userText ? `message from the user: ${userText}` : answers.size === 0 && pickUpNote;
  const changes: AgentChanges = {
    status: 'queued',
    statusDetail: null,
    finishedAt: null,
    pendingQuestion: null,
    heardAt: null,
    maxRuntimeMinutes,
    ownerId: signedInUserId(),
    // "Waiting for you" would otherwise stay under a spark that works again.
    ...(pendingQuestion && { currentStep: null }),
  };
  store.updateAgent(id, changes);
  console.log(
    `✨ Spark ${id} resumed${userText ? ' with a follow-up' : ''}${answers.size > 0 ? ' with an answer' : ''}`,
  );
  return {
    record: { ...record, ...changes },
    conversation: continuation ? withUserBlocks(repaired, [textBlock(continuation)]) : repaired,
    resumingAnswer: pendingQuestion ? answer : undefined,
  };
}

/**
 * A spark that ended before its first request has nothing saved, and begins with its task. One whose conversation
 * is damaged does not: it would do again what it has done already.
 */
function conversationSoFar(store: AgentStore, record: AgentRecord, places: readonly Place[]): ConversationMessage[] {
  const saved = store.loadConversation(record.id);
  if (saved.length > 0 || record.status === 'queued') return saved;
  const hasWorked = store.getTimeline(record.id).some(({ kind }) => kind !== 'task');
  if (hasWorked) return saved;
  return [{ role: 'user', content: buildFirstMessageContent(record, { screenshot: null, memoryContext: '', places }) }];
}
