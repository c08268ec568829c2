/*
 * Wraps its children in a bordered pill that is only as wide as its content.
 */
import type { ReactNode } from 'react';

/** The small capsule above a heading. */
export function Eyebrow({ children }: { children: ReactNode }) {
  return (
    <span className="inline-flex h-6 w-fit items-center rounded-full border border-pavu-indigo/30 bg-pavu-indigo/10 px-2.5 section-caption text-pavu-periwinkle">
      {children}
    </span>
  );
}
