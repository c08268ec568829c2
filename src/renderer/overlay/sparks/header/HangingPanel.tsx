import clsx from 'clsx';
import type { ReactNode } from 'react';

/** Hangs under a button of the top bar. A press on it is kept from the bar, which would start to drag the box. */
export function HangingPanel({ className, children }: { className: string; children: ReactNode }) {
  return (
    <div
      onPointerDown={(event) => event.stopPropagation()}
      className={clsx(
        'absolute top-full right-0 z-30 mt-2 cursor-default rounded-2xl border border-white/12 bg-pavu-surface-raised p-1.5 shadow-pavu-float motion-safe:animate-pavu-fade-in',
        className,
      )}
    >
      {children}
    </div>
  );
}
