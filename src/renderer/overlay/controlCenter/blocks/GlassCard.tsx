import clsx from 'clsx';
import type { ComponentProps } from 'react';

/** `className` adds the spacing, and may tighten the corners with `rounded-2xl`. */
export function GlassCard({ className, ...blockProps }: ComponentProps<'div'>) {
  return (
    <div
      className={clsx(
        'border border-white/8 bg-linear-to-b from-white/6 to-white/2.5 shadow-pavu-float backdrop-blur-sm [:where(&)]:rounded-3xl',
        className,
      )}
      {...blockProps}
    />
  );
}
