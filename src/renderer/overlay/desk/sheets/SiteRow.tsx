/*
 * Lays out a captioned list and its rows. `SiteRow` renders an `li`, so it belongs inside the `ul`
 * of a `SiteSection`.
 */
import type { ReactNode } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';

export function SiteSection({ caption, children }: { caption: ReactNode; children: ReactNode }) {
  return (
    <section>
      <PaneSectionLabel className="mb-1.5">{caption}</PaneSectionLabel>
      <ul className="divide-y divide-white/6 rounded-2xl border border-pavu-border bg-white/3">{children}</ul>
    </section>
  );
}

interface SiteRowProps {
  leading?: ReactNode;
  title: string;
  detail: string;
  /** Its buttons. */
  children: ReactNode;
}

/**
 * The title is cut to one line while the detail may wrap; `min-w-0` lets the text shrink so that
 * long titles leave room for the buttons.
 */
export function SiteRow({ leading, title, detail, children }: SiteRowProps) {
  return (
    <li className="flex items-center gap-2.5 px-3.5 py-2">
      {leading}
      <div className="min-w-0 flex-1">
        <p className="truncate font-medium">{title}</p>
        <p className="text-[11.5px] text-pavu-text-tertiary leading-4">{detail}</p>
      </div>
      {children}
    </li>
  );
}
