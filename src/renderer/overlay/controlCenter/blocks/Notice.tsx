/*
 * Draws a message box whose border, fill and text colours come from one table keyed by tone.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';

const toneClassNames = {
  warning: 'border-pavu-warning/25 bg-pavu-warning/8 text-pavu-warning',
  info: 'border-pavu-indigo/25 bg-pavu-indigo/10 text-pavu-text-primary',
};

/** A tinted box with something that the user should know. */
export function Notice({
  tone,
  className,
  ...blockProps
}: ComponentProps<'div'> & { tone: keyof typeof toneClassNames }) {
  // The `status` role makes screen readers announce changed text without interrupting. `className`
  // is added to the tone's classes, while other props replace the defaults.
  return (
    <div
      role="status"
      className={clsx(
        'wrap-anywhere rounded-2xl border px-4 py-2.5 text-[13px] leading-5',
        toneClassNames[tone],
        className,
      )}
      {...blockProps}
    />
  );
}
