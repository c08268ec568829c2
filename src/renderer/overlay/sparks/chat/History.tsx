import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentSummary } from '@common/sparks/agentsState';
import type { ReactNode } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { FileChips, shortChipLimit } from '../files/FileChips';
import type { FileActions } from '../files/useFileActions';
import { isAtWork } from '../statusLooks';
import { HowFold } from '../trail/HowFold';
import { newestProgressTitle } from '../trail/trailItems';
import { hasSparkSpokenLast, type ThreadEntry } from './buildThread';
import { ContextCard, isWorthShowing } from './ContextCard';
import type { ChatOutline } from './chatOutline';
import { LiveWork } from './LiveWork';
import { NoticeLine, SparkLine, SparkText, UserBubble } from './lines';

interface HistoryProps {
  detail: AgentDetail;
  outline: ChatOutline;
  streamingText: string;
  files: FileActions;
}

export function History({ detail, outline: { settledThread, liveSteps }, streamingText, files }: HistoryProps) {
  const { summary, task, artifacts, isWebUnavailable } = detail;
  const { status } = summary;
  const context = detail.context && isWorthShowing(detail.context) ? detail.context : null;
  const isLive = isAtWork(status) || streamingText !== '';
  // The name stands only where the speaker changes.
  const isNameShownAt = (index: number) => !(hasSparkSpokenLast(settledThread.slice(0, index)) ?? context !== null);
  const resultFiles = status === 'done' && artifacts.length > 0 && (
    <FileChips files={artifacts} actions={files} limit={shortChipLimit} />
  );

  return (
    <section className="flex flex-col gap-4">
      {!isAtWork(status) && (
        <PaneSectionLabel trailing={<span className="h-px flex-1 bg-white/7" />}>
          {status === 'done' ? 'How I got there' : 'So far'}
        </PaneSectionLabel>
      )}
      <UserBubble label="You asked">{task}</UserBubble>
      {context && (
        <SparkLine summary={summary} isNameShown>
          <ContextCard context={context} />
        </SparkLine>
      )}
      {isWebUnavailable && (
        <NoticeLine text="With only an OpenAI key, I can't search the web. I'm working with files and commands." />
      )}
      {settledThread.map((entry, index) => (
        <Entry
          key={entry.id}
          entry={entry}
          summary={summary}
          isNameShown={isNameShownAt(index)}
          attachments={entry.kind === 'summary' && index === settledThread.length - 1 && resultFiles}
        />
      ))}
      {(isLive || settledThread.length === 0) && (
        <SparkLine summary={summary} isNameShown={isNameShownAt(settledThread.length)}>
          {isLive ? (
            <LiveWork detail={detail} liveSteps={liveSteps} streamingText={streamingText} />
          ) : (
            <SparkText>
              {status === 'needs_you' ? 'I have a question before I start.' : "I hadn't got going on this yet."}
            </SparkText>
          )}
        </SparkLine>
      )}
    </section>
  );
}

interface EntryProps {
  entry: ThreadEntry;
  summary: AgentSummary;
  isNameShown: boolean;
  attachments: ReactNode;
}

function Entry({ entry, attachments, ...lineProps }: EntryProps) {
  switch (entry.kind) {
    case 'user':
      return <UserBubble>{entry.item.text}</UserBubble>;
    case 'notice':
      return <NoticeLine text={entry.item.text} tone={entry.item.tone} />;
    case 'spark':
    case 'summary':
      return (
        <SparkLine {...lineProps} createdAt={entry.item.createdAt}>
          <SparkText>{entry.item.text}</SparkText>
          {attachments && <div className="mt-2">{attachments}</div>}
          <HowFold items={entry.how} />
        </SparkLine>
      );
    case 'question':
      return (
        <>
          <SparkLine {...lineProps} createdAt={entry.item.createdAt}>
            <p className="pt-0.5 font-semibold text-[10px] text-pavu-warning uppercase tracking-[0.12em]">Asked you</p>
            <SparkText>{entry.item.question}</SparkText>
            <HowFold items={entry.how} />
          </SparkLine>
          {entry.item.answer !== null && <UserBubble>{entry.item.answer}</UserBubble>}
        </>
      );
    case 'steps':
      return (
        <SparkLine {...lineProps}>
          <SparkText>{newestProgressTitle(entry.how) ?? 'Worked on it for a bit.'}</SparkText>
          <HowFold items={entry.how} />
        </SparkLine>
      );
  }
}
