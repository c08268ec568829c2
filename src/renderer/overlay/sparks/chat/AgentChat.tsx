/*
 * Shows one spark's chat, from the detail in the store to the message the user sends back.
 * AgentChat waits for the detail and reports updates as seen, then Conversation turns the detail
 * into an outline and puts the open question, the result or the stop card above the history. The
 * question card and the box at the bottom share one draft and one send function. The file actions
 * are shared as well: the path they hold decides whether a preview covers the chat.
 */
import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentArtifact } from '@common/sparks/agentFiles';
import { type AgentSummary, liveAgentStatuses } from '@common/sparks/agentsState';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useEffect, useMemo, useState } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { useAgentDetail, useStreamingText } from '../agentDetailStore';
import { sparkAvatarClipAttribute } from '../avatar/SparkAvatar';
import { BrainHint } from '../BrainHint';
import { CopyNoticeLine } from '../files/CopyNoticeLine';
import { FileChips, shortChipLimit } from '../files/FileChips';
import { PreviewPanel } from '../files/PreviewPanel';
import { type FileActions, useFileActions } from '../files/useFileActions';
import { isAtWork } from '../statusLooks';
import { outlineChat } from './chatOutline';
import { History } from './History';
import { QuestionCard, ResultSection, StopCard } from './outcomes';
import { ReplyBox } from './ReplyBox';
import { useFollowEnd } from './useFollowEnd';

interface AgentChatProps {
  agentId: string;
  hasBrain: boolean;
  isActive: boolean;
}

/** One spark as a conversation that leads with what the user has to act on. */
export function AgentChat({ agentId, hasBrain, isActive }: AgentChatProps) {
  const detail = useAgentDetail(agentId);
  // Undefined until the detail arrives, so the effect below sends nothing while the chat is
  // loading.
  const isUnseen = detail?.summary.hasUnseenUpdate;

  // An update that comes in while the chat is inactive stays unseen until isActive turns true. One
  // that comes in while it is active is reported as soon as the flag reaches this component.
  useEffect(() => {
    if (isUnseen && isActive) sendAction({ type: 'markAgentSeen', agentId });
  }, [agentId, isUnseen, isActive]);

  // This return has to stay below the hooks, which React needs in the same order on every render.
  // Conversation is a component of its own so that its hooks can count on a loaded detail.
  if (!detail) return <p className="m-auto pb-19 text-[13px] text-pavu-text-tertiary">Loading…</p>;
  return <Conversation detail={detail} hasBrain={hasBrain} isActive={isActive} />;
}

function Conversation({ detail, hasBrain, isActive }: { detail: AgentDetail } & Omit<AgentChatProps, 'agentId'>) {
  const { summary, timeline, artifacts } = detail;
  const { id: agentId, status } = summary;
  const streamingText = useStreamingText(agentId);
  // Streamed words change streamingText but not detail, so the outline and its settledThread keep
  // their identity between words. The memoized Thread depends on that to skip those renders.
  const outline = useMemo(() => outlineChat(detail), [detail]);
  const { openQuestion, resultText, stopReason } = outline;
  const files = useFileActions(agentId);
  // Looked up among the current artifacts, so a path that matches none of them leaves the chat
  // visible instead of opening an empty preview.
  const previewed = artifacts.find(({ path }) => path === files.previewedPath);
  // Joined into a string so that equal counts compare as equal on the next render: 12 items, 340
  // streamed characters and 2 files give "12,340,2". Growth in one of the three gives a new key.
  const contentKey = [timeline.length, streamingText.length, artifacts.length].join();
  const { scrollerRef, onScroll, pin } = useFollowEnd(isAtWork(status), openQuestion?.id ?? stopReason, contentKey);
  // The text lives here and not in ReplyBox, because a half-typed message would be lost when a
  // question opens and one box unmounts in favour of the other.
  const [text, setText] = useState('');
  const draft = { text, setText, isHeld: status === 'queued' || !hasBrain };

  // Both boxes send through here, so an answer to a question goes out as the same action as any
  // other message.
  function sendMessage(message: string) {
    pin();
    sendAction({ type: 'sendAgentMessage', agentId, text: message });
  }

  return (
    <div className="relative flex min-h-0 flex-1 flex-col">
      <div inert={previewed !== undefined} className="flex min-h-0 flex-1 flex-col [&[inert]]:opacity-0">
        <div
          ref={scrollerRef}
          onScroll={onScroll}
          {...sparkAvatarClipAttribute}
          className="scrolled-edge mask-b-from-[calc(100%-28px)] min-h-0 flex-1 space-y-6 overflow-y-auto px-7 pt-2 pb-7 -outline-offset-2"
        >
          {openQuestion && (
            <QuestionCard
              key={openQuestion.id}
              summary={summary}
              question={openQuestion.question}
              draft={draft}
              isActive={isActive}
              onAnswer={sendMessage}
            />
          )}
          {status === 'done' && <ResultSection detail={detail} text={resultText} files={files} />}
          {stopReason && <StopCard summary={summary} reason={stopReason} canResume={hasBrain} />}
          <History detail={detail} outline={outline} streamingText={streamingText} files={files} />
        </div>
        <div className="flex shrink-0 flex-col gap-3 px-7 not-empty:pb-5">
          {status !== 'done' && artifacts.length > 0 && <FilesSoFar artifacts={artifacts} files={files} />}
          {files.copyNotice && <CopyNoticeLine notice={files.copyNotice} />}
          {!hasBrain && <BrainHint brainSupport="none" />}
          {status !== 'needs_you' && (
            <ReplyBox placeholder={replyPlaceholder(summary)} buttonLabel="Send" draft={draft} onSend={sendMessage} />
          )}
        </div>
      </div>
      {previewed && <PreviewPanel file={previewed} actions={files} />}
    </div>
  );
}

/**
 * Stands above the reply box until the spark is done, when the result section and the history take
 * over the files. The list scrolls within its own height limit, so many files can't squeeze out
 * the conversation.
 */
function FilesSoFar({ artifacts, files }: { artifacts: AgentArtifact[]; files: FileActions }) {
  return (
    <section className="flex gap-3">
      <PaneSectionLabel className="h-7 shrink-0">Files so far</PaneSectionLabel>
      <div className="max-h-32 min-w-0 flex-1 overflow-y-auto">
        <FileChips files={artifacts} actions={files} limit={shortChipLimit} />
      </div>
    </section>
  );
}

/**
 * The role is lowercased to fit mid-sentence: "Researcher" gives "Tell your researcher
 * something…". ReplyBox also uses this text as the field's accessible label.
 */
function replyPlaceholder({ role, status }: AgentSummary): string {
  return liveAgentStatuses.includes(status)
    ? `Tell your ${role.toLowerCase()} something (it reads this at its next step)…`
    : `Follow up with your ${role.toLowerCase()}: ask for changes or more…`;
}
