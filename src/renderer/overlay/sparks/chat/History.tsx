/*
 * Lays out how the spark got to where it is: the task, the screen context, the settled thread and,
 * where needed, one last line. That line holds the live work, or a stock sentence when nothing has
 * happened yet. The outline has already moved the live steps out of the thread, so they don't
 * appear twice.
 */
import type { AgentDetail } from '@common/sparks/agentDetail';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { FileChips, shortChipLimit } from '../files/FileChips';
import type { FileActions } from '../files/useFileActions';
import { isAtWork } from '../statusLooks';
import { hasSparkSpokenLast } from './buildThread';
import { ContextCard, isWorthShowing } from './ContextCard';
import type { ChatOutline } from './chatOutline';
import { LiveWork } from './LiveWork';
import { NoticeLine, SparkLine, SparkText, UserBubble } from './lines';
import { Thread } from './Thread';

interface HistoryProps {
  detail: AgentDetail;
  outline: ChatOutline;
  streamingText: string;
  files: FileActions;
}

export function History({ detail, outline: { settledThread, liveSteps }, streamingText, files }: HistoryProps) {
  const { summary, task, artifacts, isWebUnavailable } = detail;
  const { status } = summary;
  // A context with nothing to show becomes null here, so that it also doesn't count as the spark
  // having spoken.
  const context = detail.context && isWorthShowing(detail.context) ? detail.context : null;
  // The context card carries the spark's name, so it counts as the spark's word for whatever
  // follows. With a context and an empty thread, for example, the last line leaves the name out.
  const hasContext = context !== null;
  // Streamed text counts as live whatever the status, so words that are still in the store stay
  // visible even when the status is no longer an at-work one.
  const isLive = isAtWork(status) || streamingText !== '';
  // Until the spark is done this is plain false, which is equal from render to render and so
  // doesn't defeat Thread's memo. An element built here is new each time.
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
      <Thread entries={settledThread} summary={summary} followsSpark={hasContext} resultFiles={resultFiles} />
      {(isLive || settledThread.length === 0) && (
        <SparkLine summary={summary} isNameShown={!hasSparkSpokenLast(settledThread, hasContext)}>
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
