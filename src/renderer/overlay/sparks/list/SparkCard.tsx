/*
 * Draws one spark as a button in the list, with its role, title and a last line that says where it
 * stands. The status is first turned into a tone, and most choices hang on that tone: surface,
 * role colour, age and the kind of last line. The list hands in `now`, so the cards of one render
 * measure from the same moment. A waiting spark also looks up its detail, since the question is
 * read from there and not from the summary.
 */
import type { AgentSummary } from '@common/sparks/agentsState';
import { roleTextColor, sparkIdentityFor } from '@common/sparks/sparkIdentity';
import clsx from 'clsx';
import { useAgentDetail } from '../agentDetailStore';
import { SparkAvatar } from '../avatar/SparkAvatar';
import { formatAgo, formatRelativeTime, formatSummaryUnits, hasCostEstimate, justNow } from '../formatters';
import { agentStatusLabels, currentCardClassName, statusTones } from '../statusLooks';

interface SummaryAt {
  summary: AgentSummary;
  now: number;
}

interface SparkCardProps extends SummaryAt {
  isSelected: boolean;
  onSelect(): void;
}

export function SparkCard({ summary, isSelected, onSelect, now }: SparkCardProps) {
  const { id, role, title, status, hasUnseenUpdate } = summary;
  const tone = statusTones[status];
  const needsYou = tone === 'needs';
  // A spark that waits for an answer isn't marked unread too: its amber surface and bold role
  // already call for attention. On other cards the unread dot takes the place of the age.
  const isUnread = hasUnseenUpdate && !needsYou;

  return (
    <button
      type="button"
      aria-current={isSelected}
      onClick={onSelect}
      className={clsx(
        'flex w-full gap-2.5 rounded-xl border px-2.75 py-2 text-left -outline-offset-2 transition-colors duration-200',
        surfaceClassName(isSelected, needsYou),
      )}
    >
      <SparkAvatar agentId={id} status={status} size={24} className="mt-0.5" />
      <span className="min-w-0 flex-1 text-[12px] leading-[17px]">
        <span className="flex items-center gap-2">
          <span
            className={clsx(
              'flex-1 truncate text-[13.5px] leading-5',
              isUnread || needsYou ? 'font-bold' : 'font-semibold',
            )}
            style={{ color: roleTextColor(id, tone) }}
          >
            {role}
          </span>
          {isUnread ? <UnreadDot /> : tone === 'working' && <Age summary={summary} now={now} />}
        </span>
        <span
          className={clsx('block truncate', tone === 'muted' ? 'text-pavu-text-tertiary' : 'text-pavu-text-secondary')}
        >
          {title}
        </span>
        <StatusLine summary={summary} now={now} />
      </span>
    </button>
  );
}

function surfaceClassName(isSelected: boolean, needsYou: boolean): string {
  // Waiting comes before selection: a selected card that needs the user stays amber, just
  // stronger, and doesn't take on the look of the current card.
  if (needsYou) {
    return isSelected
      ? 'border-pavu-warning/50 bg-pavu-warning/13'
      : 'border-pavu-warning/18 bg-pavu-warning/5 hover:border-pavu-warning/32 hover:bg-pavu-warning/9';
  }
  return isSelected ? currentCardClassName : 'border-transparent hover:bg-white/5';
}

function UnreadDot() {
  return (
    <span
      role="img"
      aria-label="New result"
      title="New result"
      className="size-2 shrink-0 rounded-full bg-pavu-cyan shadow-[0_0_8px_var(--color-pavu-cyan)]"
    />
  );
}

function Age({ summary, now }: SummaryAt) {
  // Counts from the creation, not from the last update. The "just now" wording is compared with
  // the shared constant and swapped for "<1m", which fits the narrow corner.
  const age = formatRelativeTime(summary.createdAt, now);
  return (
    <span
      title={hasCostEstimate(summary) ? `${formatSummaryUnits(summary)} so far` : undefined}
      className="shrink-0 text-[11px] text-pavu-text-tertiary tabular-nums"
    >
      {age === justNow ? '<1m' : age}
    </span>
  );
}

function StatusLine({ summary, now }: SummaryAt) {
  const { id, status, statusDetail, currentStep, updatedAt } = summary;
  const tone = statusTones[status];
  // The tones are handled one by one: needs shows the question, working shows the current step,
  // and done and muted fall through to the label line. A queued spark has the working tone, so it
  // is told apart by its status and reads "Getting ready…".
  if (tone === 'needs') return <WaitingQuestion agentId={id} />;
  if (tone === 'working') {
    return (
      <span className="mt-0.5 flex items-center gap-1.5 text-pavu-text-tertiary">
        <span
          className="size-[5px] shrink-0 rounded-full motion-safe:animate-pulse"
          style={{ background: sparkIdentityFor(id).coreCss }}
        />
        <span className="truncate">{status === 'queued' ? 'Getting ready…' : (currentStep ?? 'Thinking…')}</span>
      </span>
    );
  }
  // A done spark tells how long ago it was last updated. Failed and stopped ones give their status
  // detail, and without one the label stands alone, with no trailing dot.
  const remark = tone === 'done' ? formatAgo(updatedAt, now) : statusDetail;
  return (
    <span className="mt-0.5 block truncate text-pavu-text-tertiary">
      {agentStatusLabels[status]}
      {remark && ` · ${remark}`}
    </span>
  );
}

/**
 * A separate component, because a hook can't be called on a condition: this way the detail is read
 * here just for cards that wait. Until a question is there, a general line fills in.
 */
function WaitingQuestion({ agentId }: { agentId: string }) {
  const question = useAgentDetail(agentId)?.pendingQuestion;
  return (
    <span className="wrap-anywhere mt-0.5 line-clamp-2 text-[#ffd08a]">{question ?? 'Has a question for you'}</span>
  );
}
