/*
 * Shows a centred icon with a short text below it, for a tab that has nothing to list. The caller
 * gives the words as children.
 */
import { MemoryIcon } from '@renderer/shared/icons';
import type { ReactNode } from 'react';

export function EmptyNote({ children }: { children: ReactNode }) {
  return (
    <div className="mx-auto flex max-w-xs flex-col items-center gap-3 pt-24 pb-6 text-center">
      <span className="grid size-11 place-items-center rounded-full bg-pavu-violet/12 text-pavu-lilac">
        <MemoryIcon size={20} />
      </span>
      <p className="leading-relaxed text-balance text-pavu-text-secondary">{children}</p>
    </div>
  );
}
