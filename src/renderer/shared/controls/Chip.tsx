/*
 * A toggle button that shows its selection by colour and tells assistive technology through
 * `aria-pressed`. It keeps no selection itself: the caller passes `isSelected` and handles the
 * click.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';

const selectedClassNames = {
  indigo: 'border-pavu-indigo/60 bg-pavu-indigo/15 text-pavu-text-primary',
  cyan: 'border-pavu-cyan/50 bg-pavu-cyan/12 text-pavu-cyan',
};

interface ChipProps extends ComponentProps<'button'> {
  isSelected: boolean;
  /**
   * Matters only while the chip is selected; unselected chips look the same whatever their accent.
   */
  accent?: keyof typeof selectedClassNames;
}

/** One of a row of small choices. */
export function Chip({ isSelected, accent = 'indigo', className, ...buttonProps }: ChipProps) {
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      className={clsx(
        'inline-flex h-7 items-center gap-1.5 whitespace-nowrap rounded-full border px-3 font-medium text-[12px] transition-colors duration-200',
        isSelected
          ? selectedClassNames[accent]
          : 'border-pavu-border text-pavu-text-secondary hover:border-pavu-border-strong',
        className,
      )}
      {...buttonProps}
    />
  );
}
