/*
 * Frames one data action with its title, description, controls and the result of the last run. The
 * card using it owns the outcome and passes null while there is none.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';

export interface Outcome {
  isSuccess: boolean;
  text: string | null;
}

interface DataCardProps {
  title: string;
  description: string;
  isDangerous?: boolean;
  outcome: Outcome | null;
  children: ReactNode;
}

/**
 * The status paragraph is rendered even without an outcome, so that screen readers already know
 * the region when text arrives. While empty it takes no margin.
 */
export function DataCard({ title, description, isDangerous = false, outcome, children }: DataCardProps) {
  return (
    <section
      className={clsx(
        'rounded-2xl border p-5',
        isDangerous ? 'border-pavu-danger/35 bg-pavu-danger/4' : 'border-pavu-border bg-white/3',
      )}
    >
      <h2 className="text-[14px] font-semibold">{title}</h2>
      <p className="mt-1 mb-4 leading-relaxed text-pavu-text-secondary">{description}</p>
      {children}
      <p
        role="status"
        className={clsx(
          'text-[12.5px] wrap-anywhere select-text not-empty:mt-3',
          outcome?.isSuccess ? 'text-pavu-success' : 'text-pavu-danger',
        )}
      >
        {outcome?.text}
      </p>
    </section>
  );
}
