/*
 * Folds the steps a spark took behind a line with their count and a short description. The items
 * are used twice: the steps alone make that line, and `trailRows` turns the full list into the
 * rows of the opened fold, titles included.
 */
import { countOf } from '@common/text';
import { ChevronIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useEffect, useState } from 'react';
import { StepRow } from './StepRow';
import { describeSteps, type TrailItem, trailRows } from './trailItems';

interface HowFoldProps {
  items: readonly TrailItem[];
  /** The fold also opens when this turns on later. It never closes on its own. */
  isInitiallyOpen?: boolean;
  isLeadingTitleShown?: boolean;
}

/** What a spark did between two of its messages. */
export function HowFold({ items, isInitiallyOpen = false, isLeadingTitleShown = true }: HowFoldProps) {
  const [isOpen, setIsOpen] = useState(isInitiallyOpen);
  // The initial state covers the first render; this covers a later change. It runs when the flag
  // changes, so a fold the user has closed stays closed while the flag remains on.
  useEffect(() => {
    if (isInitiallyOpen) setIsOpen(true);
  }, [isInitiallyOpen]);

  const steps = items.filter((item) => item.kind === 'step');
  // Titles without a step show nothing at all.
  if (steps.length === 0) return null;
  const isRunning = steps.some(({ state }) => state === 'running');

  // A step is the last of its run when no step follows directly. In step, step, title, step, that
  // holds for the second and the fourth row.
  return (
    <div className="mt-1.5">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="-ml-1.5 flex h-6 max-w-full items-center gap-1 rounded-lg px-1.5 text-[12px] text-pavu-text-tertiary transition-colors hover:bg-white/5"
      >
        <ChevronIcon isOpen={isOpen} size={11} />
        <span className={clsx('shrink-0 font-semibold', isRunning ? 'text-pavu-lilac' : 'text-pavu-text-secondary')}>
          {countOf(steps.length, 'step')}
        </span>
        <span className="truncate">· {describeSteps(steps)}</span>
      </button>
      {isOpen && (
        <ol className="mt-1.5 ml-[5px] border-white/8 border-l pl-3.5">
          {trailRows(items, isLeadingTitleShown).map((row, index, rows) =>
            row.kind === 'step' ? (
              <StepRow key={row.id} step={row} isLast={rows[index + 1]?.kind !== 'step'} />
            ) : (
              <li key={row.id} className="wrap-anywhere not-first:mt-3 mb-1.5 font-semibold text-[12px]">
                {row.title}
              </li>
            ),
          )}
        </ol>
      )}
    </div>
  );
}
