import type { ReactNode } from 'react';

/** The title area of a detail pane's top bar. */
export function PaneHeading({ subtitle, children }: { subtitle: string; children: ReactNode }) {
  return (
    <div className="min-w-0 flex-1">
      <h1 className="flex font-semibold text-[19px] leading-7 tracking-tight">{children}</h1>
      <p className="h-[18px] truncate text-[12px] text-pavu-text-tertiary leading-[18px]">{subtitle}</p>
    </div>
  );
}
