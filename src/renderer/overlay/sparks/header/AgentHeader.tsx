/*
 * Draws the top bar of one spark's chat: avatar, role and title, status chip, and the actions on
 * the right. The agent id is the key to it all: it fetches the detail from the store, and the
 * status in that detail picks the role colour, the chip and whether Stop shows. Changes leave as
 * actions sent over the bridge, so nothing here edits the detail itself. The notice about copied
 * files comes from the same hook that starts the copy.
 */
import type { AgentDetail } from '@common/sparks/agentDetail';
import { liveAgentStatuses } from '@common/sparks/agentsState';
import { roleTextColor } from '@common/sparks/sparkIdentity';
import { Button } from '@renderer/shared/controls/Button';
import { StopIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useAgentDetail } from '../agentDetailStore';
import { SparkAvatar } from '../avatar/SparkAvatar';
import { CopyNoticeLine } from '../files/CopyNoticeLine';
import { useCopyFiles } from '../files/useCopyFiles';
import { formatAgo, formatDuration, formatSummaryUnits, hasCostEstimate } from '../formatters';
import { statusTones } from '../statusLooks';
import { MoreMenu } from './MoreMenu';
import { StatusChip } from './StatusChip';

export function AgentHeader({ agentId, onDeleted }: { agentId: string; onDeleted(): void }) {
  // Both hooks run before the early return, since React needs the same hooks in the same order on
  // each render. Without a detail for this id, the header draws nothing.
  const detail = useAgentDetail(agentId);
  const { copyTo, copyNotice } = useCopyFiles(agentId);
  if (!detail) return null;
  const { role, title, status } = detail.summary;

  return (
    <>
      <SparkAvatar agentId={agentId} status={status} size={42} />
      <div className="min-w-0 flex-1">
        <h1 className="flex items-baseline gap-2 leading-6">
          <span
            className="max-w-full shrink-0 truncate font-bold text-[17px] tracking-tight"
            style={{ color: roleTextColor(agentId, statusTones[status]) }}
          >
            {role}
          </span>
          <span title={title} className="truncate text-[14px] text-pavu-text-secondary">
            {title}
          </span>
        </h1>
        <div className="mt-0.5 flex items-center gap-2">
          <StatusChip status={status} />
          {copyNotice ? <CopyNoticeLine notice={copyNotice} /> : <TimeAndCost detail={detail} />}
        </div>
      </div>
      <div className="-mr-1 flex shrink-0 items-center gap-2">
        {liveAgentStatuses.includes(status) && (
          <Button
            variant="secondary"
            size="sm"
            title="Stop this spark. Esc only stops the foreground Pavu."
            onClick={() => sendAction({ type: 'stopAgent', agentId })}
          >
            <StopIcon size={9} className="fill-current" /> Stop
          </Button>
        )}
        <MoreMenu detail={detail} onCopyAll={() => copyTo(null)} onDeleted={onDeleted} />
      </div>
    </>
  );
}

/**
 * Takes turns with the copy notice on the second row, so it is gone while a notice shows. The two
 * figures come in different units: `workingMs` is formatted from milliseconds, while the limit is
 * already in minutes and just gets an "m", as in "of 30m". The cost part is left out when the
 * summary has no estimate.
 */
function TimeAndCost({ detail: { summary, workingMs, maxRuntimeMinutes } }: { detail: AgentDetail }) {
  return (
    <p className="truncate text-[12px] text-pavu-text-tertiary">
      Started {formatAgo(summary.createdAt)} · {formatDuration(workingMs)} of {maxRuntimeMinutes}m
      {hasCostEstimate(summary) && (
        <span title="An estimate: this spark runs on your own API key"> · {formatSummaryUnits(summary)}</span>
      )}
    </p>
  );
}
