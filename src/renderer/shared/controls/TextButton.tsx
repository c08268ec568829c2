/*
 * Renders a native button without background or border; the caller's classes are added to its own,
 * and other props pass through to the element.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';

/** A button that is only its words. */
export function TextButton({ className, ...buttonProps }: ComponentProps<'button'>) {
  return (
    <button
      type="button"
      className={clsx(
        'window-no-drag shrink-0 rounded-sm font-medium text-[12px] text-pavu-text-secondary transition-colors enabled:hover:text-pavu-text-primary disabled:opacity-45',
        className,
      )}
      {...buttonProps}
    />
  );
}
