/*
 * Lays out the sparks view as a column with the list beside a main area that holds either one
 * spark's header and chat or the composer. One derived id, `shownId`, decides between the two. The
 * selection itself belongs to the parent: choosing, sending and deleting go up through callbacks
 * and come back as props. The spark summaries also drive the count in the column's header and the
 * stop button in its footer.
 */
import { type AgentSummary, liveAgentStatuses } from '@common/sparks/agentsState';
import { Button } from '@renderer/shared/controls/Button';
import { PlusIcon, StopIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { AppVersion, ControlCenterColumn } from '../controlCenter/frame/ControlCenterColumn';
import { DetailTopBar } from '../controlCenter/frame/DetailTopBar';
import type { AgentsViewProps } from '../controlCenter/viewProps';
import { SparkAvatarField } from './avatar/SparkAvatarField';
import { AgentChat } from './chat/AgentChat';
import { AgentComposer } from './composer/AgentComposer';
import { AgentHeader } from './header/AgentHeader';
import { StatusChip } from './header/StatusChip';
import { SparkList } from './list/SparkList';
import { currentCardClassName, isAtWork } from './statusLooks';

export function AgentsView(props: AgentsViewProps) {
  const { companionState, tabs, dragHandle, isActive, isComposing, selectedAgentId, onSelectAgent } = props;
  const { agents, appVersion } = companionState;
  const { summaries } = agents;
  // Composing wins over a selection, which is kept meanwhile, so the list gets both ids. The id is
  // looked up and not used as it stands: if 'a' is selected but the summaries hold only 'b', the
  // result is undefined and the composer shows instead of a chat without a spark.
  const shownId = isComposing ? undefined : summaries.find(({ id }) => id === selectedAgentId)?.id;
  // The chip is guarded with `> 0`, because a bare count of 0 in front of `&&` would be rendered
  // as the text "0".
  const workingCount = summaries.filter(({ status }) => isAtWork(status)).length;

  return (
    <SparkAvatarField isActive={isActive}>
      <ControlCenterColumn
        dragHandle={dragHandle}
        tabs={tabs}
        onOpenSettings={props.onOpenSettings}
        headerTrailing={workingCount > 0 && <StatusChip status="working" label={`${workingCount} working`} />}
        footerLeading={<StopAllOrVersion summaries={summaries} appVersion={appVersion} />}
      >
        <NewSparkButton isCurrent={!shownId} onClick={props.onCompose} />
        <SparkList summaries={summaries} selectedId={selectedAgentId} shownId={shownId} onSelect={onSelectAgent} />
      </ControlCenterColumn>
      {/* Keyed, so that typed text, an open menu or an armed delete never carries over to another spark. */}
      <main key={shownId} className="flex min-w-0 flex-1 flex-col">
        <DetailTopBar dragHandle={dragHandle}>
          {shownId && <AgentHeader agentId={shownId} onDeleted={() => onSelectAgent(null)} />}
        </DetailTopBar>
        {shownId ? (
          <AgentChat agentId={shownId} hasBrain={agents.brainSupport !== 'none'} isActive={isActive} />
        ) : (
          <AgentComposer
            agents={agents}
            isEmptyState={summaries.length === 0}
            isActive={isActive}
            onSent={onSelectAgent}
          />
        )}
      </main>
    </SparkAvatarField>
  );
}

/**
 * It counts as current whenever the composer is shown, so also when the selected spark is no
 * longer in the list, not just after a click here.
 */
function NewSparkButton({ isCurrent, onClick }: { isCurrent: boolean; onClick(): void }) {
  return (
    <button
      type="button"
      aria-current={isCurrent}
      onClick={onClick}
      className={clsx(
        'mx-3 flex h-10 shrink-0 items-center gap-2.5 rounded-xl border px-3 font-semibold text-[13px] transition-colors duration-200',
        isCurrent
          ? currentCardClassName
          : 'border-pavu-border bg-white/4 hover:border-pavu-border-strong hover:bg-white/7',
      )}
    >
      <span className="grid size-5.5 place-items-center rounded-full bg-pavu-gradient text-white">
        <PlusIcon />
      </span>
      New spark
    </button>
  );
}

function StopAllOrVersion({ summaries, appVersion }: { summaries: AgentSummary[]; appVersion: string }) {
  // An empty list has no live spark, so it shows the version. The test goes by
  // `liveAgentStatuses`, while the chip in the header counts by `isAtWork`, so a change to one
  // does not carry over to the other.
  if (!summaries.some(({ status }) => liveAgentStatuses.includes(status))) return <AppVersion version={appVersion} />;
  // The action names no spark, and nothing changes locally on the click. The button gives way to
  // the version once the summaries hold no live status.
  return (
    <Button
      variant="ghost"
      size="sm"
      title="Stop every running spark. Esc only stops the foreground Pavu, never sparks."
      onClick={() => sendAction({ type: 'stopAllAgents' })}
    >
      <StopIcon size={10} className="fill-current" /> Stop all
    </Button>
  );
}
