/*
 * Lays out a titled section: a label row with an optional count, and the content below it.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';

const toneClassNames = { danger: 'text-pavu-danger', waiting: 'text-pavu-amber' };

interface CountedSectionProps {
  title: string;
  /**
   * A count of 0 is shown; only a missing one leaves its place empty.
   */
  count?: number;
  tone?: keyof typeof toneClassNames;
  children: ReactNode;
}

export function CountedSection({ title, count, tone, children }: CountedSectionProps) {
  return (
    <section aria-label={title}>
      <PaneSectionLabel className="mb-1.5" trailing={<span className="font-medium tabular-nums">{count}</span>}>
        <span className={clsx(tone && toneClassNames[tone])}>{title}</span>
      </PaneSectionLabel>
      {children}
    </section>
  );
}
