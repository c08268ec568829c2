/*
 * Shows the sparks in three sections: those that need the user, those at work and the finished
 * ones. The grouping and order come from `groupSummaries`; this component adds the clock, the fold
 * of the finished ones and the selection. A click on a card goes up through `onSelect`, and the
 * new selection comes back as props.
 */
import { secondMs } from '@common/durations';
import type { AgentSummary } from '@common/sparks/agentsState';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { tourAnchor } from '@renderer/shared/dom/tourAnchor';
import { useNow } from '@renderer/shared/hooks/useNow';
import clsx from 'clsx';
import { type ReactNode, useState } from 'react';
import { sparkAvatarClipAttribute } from '../avatar/SparkAvatar';
import { SparkCard } from './SparkCard';
import { foldFinished, groupSummaries, visibleFinishedCount } from './sparkGroups';

/**
 * Each tick renders the cards with a new `now`, so an age lags by about a quarter of a minute at
 * most.
 */
const clockIntervalMs = 15 * secondMs;

interface SparkListProps {
  summaries: AgentSummary[];
  selectedId: string | null;
  /** The spark whose chat is open: the selected one, unless the composer covers it. */
  shownId: string | undefined;
  onSelect(agentId: string): void;
}

export function SparkList({ summaries, selectedId, shownId, onSelect }: SparkListProps) {
  const now = useNow(clockIntervalMs);
  const [isShowingAll, setIsShowingAll] = useState(false);
  const { needsYou, working, finished } = groupSummaries(summaries);
  // The fold goes by `selectedId`, while the highlight goes by `shownId`. So when the composer
  // covers the chat, the selected card loses its highlight but doesn't drop out of the list.
  const shownFinished = isShowingAll ? finished : foldFinished(finished, selectedId);
  const hiddenCount = finished.length - shownFinished.length;
  // With everything shown `hiddenCount` is 0, so the way back needs its own test. With ten
  // finished sparks, the seventh of them unseen and none selected, the fold shows five and offers
  // "Show 5 more"; opened, 10 > 4 keeps "Show fewer" there.
  const hasToggle = isShowingAll ? finished.length > visibleFinishedCount : hiddenCount > 0;

  const cardOf = (summary: AgentSummary) => (
    <SparkCard
      key={summary.id}
      summary={summary}
      isSelected={summary.id === shownId}
      now={now}
      onSelect={() => onSelect(summary.id)}
    />
  );

  return (
    <div className="relative mt-2 min-h-0 flex-1">
      {/* Inset, so that the tour's glow around it stays within the column. */}
      <div {...tourAnchor('sparks')} className="pointer-events-none absolute inset-3 top-1.5" />
      <div {...sparkAvatarClipAttribute} className="scrolled-edge h-full overflow-y-auto px-3 pb-3">
        <ListSection title="Needs you" count={needsYou.length} tone="needs">
          {needsYou.map(cardOf)}
        </ListSection>
        <ListSection title="Working" count={working.length}>
          {working.map(cardOf)}
        </ListSection>
        <ListSection title="Recent" count={finished.length}>
          {shownFinished.map(cardOf)}
          {hasToggle && (
            <TextButton className="ml-11.5 self-start py-1" onClick={() => setIsShowingAll(!isShowingAll)}>
              {isShowingAll ? 'Show fewer' : `Show ${hiddenCount} more`}
            </TextButton>
          )}
        </ListSection>
        {summaries.length === 0 && (
          <p className="px-3 pt-3 text-[12.5px] text-pavu-text-tertiary leading-[19px]">
            Your sparks show up here, with everything they made.
          </p>
        )}
      </div>
    </div>
  );
}

interface ListSectionProps {
  title: string;
  count: number;
  tone?: 'needs';
  children: ReactNode;
}

function ListSection({ title, count, tone, children }: ListSectionProps) {
  // An empty section goes away with its heading. The count is the size of the group, so under
  // "Recent" it can be higher than the number of cards shown.
  if (count === 0) return null;
  return (
    <section aria-label={title} className="flex flex-col gap-1 pt-2.5">
      <h2
        className={clsx(
          'mb-0.5 px-3 section-caption',
          tone === 'needs' ? 'text-pavu-warning' : 'text-pavu-text-tertiary',
        )}
      >
        {title} <span className="ml-0.5 tabular-nums opacity-75">{count}</span>
      </h2>
      {children}
    </section>
  );
}
