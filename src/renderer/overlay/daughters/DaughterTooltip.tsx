/*
 * Shows a small text box beside the hovered daughter or the overflow pill. Its place is worked out
 * as a frame transform from the target's current position, while its words come from the companion
 * state, so both stay current while it is open.
 */
import type { AgentSummary } from '@common/sparks/agentsState';
import { roleTextColor } from '@common/sparks/sparkIdentity';
import { useCompanionState } from '@renderer/shared/companionStore';
import clsx from 'clsx';
import { useFrameTransform } from '../page/overlayHooks';
import type { DaughterRow, DaughterTarget } from './daughterRow';

const tooltipGap = 18;
/** With this much room on its left, the tooltip stands there. */
const roomForTooltip = 320;
const needsYouRoleColor = 'var(--color-pavu-amber-soft)';

interface DaughterTooltipProps {
  row: DaughterRow;
  target: DaughterTarget;
  pillCount: number;
  isShown: boolean;
}

export function DaughterTooltip({ row, target, pillCount, isShown }: DaughterTooltipProps) {
  const tooltipRef = useFrameTransform(() => {
    // A daughter is a live object whose position changes as it glides, so the tooltip moves with
    // it. The pill can vanish while it is still the target, and then the tooltip scales to
    // nothing.
    const anchor = target === 'more' ? row.pill?.position : target.position;
    if (!anchor) return 'scale(0)';
    // The 100% is the tooltip's own width. An anchor at x 1392 puts its right edge at 1374; an
    // anchor at x 100 puts its left edge at 118.
    const left =
      anchor.x > roomForTooltip
        ? `calc(${Math.round(anchor.x - tooltipGap)}px - 100%)`
        : `${Math.round(anchor.x + tooltipGap)}px`;
    return `translate(${left}, calc(${Math.round(anchor.y)}px - 50%))`;
  });

  return (
    <div
      ref={tooltipRef}
      role="tooltip"
      className={clsx(
        'overlay-glass absolute top-0 left-0 w-max max-w-[300px] rounded-xl px-3 py-1.5 text-[12px] leading-[17px] starting:opacity-0 transition-[opacity,visibility] duration-150',
        !isShown && 'invisible opacity-0',
      )}
    >
      {target === 'more' ? (
        <>
          {pillCount} more sparks · <span className="text-pavu-text-secondary">click to see them</span>
        </>
      ) : (
        <SparkLines lastKnown={target.spark} />
      )}
    </div>
  );
}

function SparkLines({ lastKnown }: { lastKnown: AgentSummary }) {
  // The target keeps the summary it was hovered with, so the current one is looked up by id. Once
  // the spark has left the state, the last known summary still fills the fading tooltip.
  const live = useCompanionState((state) => state.agents.summaries.find(({ id }) => id === lastKnown.id));
  const { id, role, title, status, currentStep } = live ?? lastKnown;
  const needsYou = status === 'needs_you';
  return (
    <>
      <p className="wrap-anywhere line-clamp-3">
        <span className="font-semibold" style={{ color: needsYou ? needsYouRoleColor : roleTextColor(id, 'working') }}>
          {role}
        </span>
        {' · '}
        {needsYou ? 'has a question for you' : asClause(currentStep)}
      </p>
      <p className="flex text-[11px] text-pavu-text-secondary">
        <span className="truncate">{title}</span>
        {needsYou && <span className="shrink-0 whitespace-pre"> · click to reply</span>}
      </p>
    </>
  );
}

/** The step follows the role as the rest of a sentence; an acronym keeps its capitals. */
function asClause(step: string | null): string {
  // "Reading files" becomes "reading files", while "PDF export" stays, because its first capital
  // is not followed by a small letter.
  return step ? step.replace(/^\p{Lu}(?=\p{Ll})/u, (initial) => initial.toLowerCase()) : 'Working…';
}
