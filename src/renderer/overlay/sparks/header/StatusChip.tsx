/*
 * Renders a status as a small coloured pill, where the tone picks mark and colours, and the status
 * itself picks the words.
 */
import type { AgentStatus } from '@common/sparks/agentsState';
import type { SparkTone } from '@common/sparks/sparkIdentity';
import { CheckIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { agentStatusLabels, statusChipClassNames, statusTones } from '../statusLooks';

const marks: Record<SparkTone, ReactNode> = {
  working: <span className="size-1.5 rounded-full bg-pavu-violet motion-safe:animate-pulse" />,
  needs: <span className="size-1.5 rounded-full bg-pavu-warning" />,
  done: <CheckIcon size={10} />,
  muted: null,
};

/**
 * The default label reads `status` from the same argument, and a caller can replace the words
 * without touching the look. A queued spark, for example, gets the pulsing dot of the working tone
 * with the label "Starting".
 */
export function StatusChip({ status, label = agentStatusLabels[status] }: { status: AgentStatus; label?: string }) {
  const tone = statusTones[status];
  return (
    <span
      className={clsx(
        'inline-flex h-5 shrink-0 items-center gap-1.5 rounded-full px-2 font-semibold text-[11px]',
        statusChipClassNames[tone],
      )}
    >
      {marks[tone]}
      {label}
    </span>
  );
}
