import type { ReactNode } from 'react';

/** The small capsule above a heading. */
export function Eyebrow({ children }: { children: ReactNode }) {
  return (
    <span className="inline-flex h-6 w-fit items-center rounded-full border border-pavu-indigo/30 bg-pavu-indigo/10 px-2.5 font-semibold text-[11px] text-pavu-periwinkle uppercase tracking-[0.12em]">
      {children}
    </span>
  );
}
