/*
 * Draws the settled entries in order, each in the form that its kind calls for. Thread works out
 * what depends on an entry's position, namely whether the name shows and whether the result files
 * hang below it. Entry only picks the layout and folds the steps under the line they led to.
 */
import type { AgentSummary } from '@common/sparks/agentsState';
import { memo, type ReactNode } from 'react';
import { HowFold } from '../trail/HowFold';
import { newestProgressTitle } from '../trail/trailItems';
import { hasSparkSpokenLast, type ThreadEntry } from './buildThread';
import { NoticeLine, SparkLine, SparkText, UserBubble } from './lines';

interface ThreadProps {
  entries: ThreadEntry[];
  summary: AgentSummary;
  /** The line above the thread is the spark's own. */
  followsSpark: boolean;
  /** Shown under a summary that ends the thread. */
  resultFiles: ReactNode;
}

/** The name stands only where the speaker changes. Memoized, since the chat around it renders for every streamed word. */
export const Thread = memo(function Thread({ entries, summary, followsSpark, resultFiles }: ThreadProps) {
  // Each entry is judged by those before it. In spark, notice, spark the notice is passed over, so
  // the second spark line goes without a name. The first entry has none before it, so followsSpark
  // decides.
  return entries.map((entry, index) => (
    <Entry
      key={entry.id}
      entry={entry}
      summary={summary}
      isNameShown={!hasSparkSpokenLast(entries.slice(0, index), followsSpark)}
      attachments={entry.kind === 'summary' && index === entries.length - 1 && resultFiles}
    />
  ));
});

interface EntryProps {
  entry: ThreadEntry;
  summary: AgentSummary;
  isNameShown: boolean;
  attachments: ReactNode;
}

/**
 * The rest props are summary and isNameShown, which go to SparkLine unchanged. User and notice
 * entries ignore them.
 */
function Entry({ entry, attachments, ...lineProps }: EntryProps) {
  switch (entry.kind) {
    case 'user':
      return <UserBubble>{entry.item.text}</UserBubble>;
    case 'notice':
      return <NoticeLine text={entry.item.text} tone={entry.item.tone} />;
    case 'spark':
    // Shares the layout of a spark's message. Attachments are false for all but a summary that
    // ends the thread.
    case 'summary':
      return (
        <SparkLine {...lineProps} createdAt={entry.item.createdAt}>
          <SparkText>{entry.item.text}</SparkText>
          {attachments && <div className="mt-2">{attachments}</div>}
          <HowFold items={entry.how} />
        </SparkLine>
      );
    // One entry can hold two speakers: the spark's question and, once there is an answer, the
    // user's bubble. That is why hasSparkSpokenLast gives the word to the user after an answered
    // question.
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
    // These steps led to no message, so the newest title among them stands in for one, with a
    // stock sentence if they have no title. There is no item to take a time from either.
    case 'steps':
      return (
        <SparkLine {...lineProps}>
          <SparkText>{newestProgressTitle(entry.how) ?? 'Worked on it for a bit.'}</SparkText>
          <HowFold items={entry.how} />
        </SparkLine>
      );
  }
}
