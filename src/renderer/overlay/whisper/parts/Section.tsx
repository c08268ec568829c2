/*
 * Puts a labelled heading above its children, with an optional count that is left out only when
 * undefined, so a zero is still shown.
 */
import type { ReactNode } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';

export function Section({ title, count, children }: { title: string; count?: number; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-2">
      <PaneSectionLabel trailing={count !== undefined && <span className="text-pavu-text-secondary">{count}</span>}>
        {title}
      </PaneSectionLabel>
      {children}
    </section>
  );
}
