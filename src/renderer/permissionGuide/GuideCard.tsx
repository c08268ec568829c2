import clsx from 'clsx';
import type { ComponentProps } from 'react';

/** Opaque enough to be read over System Settings, with a shadow that ends inside its transparent window. */
export function GuideCard({ className, ...cardProps }: ComponentProps<'main'>) {
  return (
    <main
      className={clsx(
        'absolute inset-x-3 rounded-3xl border border-white/14 bg-pavu-surface bg-radial-[at_50%_0%] from-pavu-indigo/22 to-70% to-transparent',
        'shadow-[0_3px_10px_rgb(0_0_0/0.35),inset_0_1px_0_rgb(255_255_255/0.08)] motion-safe:animate-pavu-rise',
        className,
      )}
      {...cardProps}
    />
  );
}
