/*
 * Draws round icon buttons for the control center's blocks and frames. CloseBoxButton builds on
 * IconButton and sends the close request over the bridge itself, so a bar can place it without
 * passing a handler.
 */
import { CloseIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import type { ComponentProps } from 'react';

/** A small round button around an icon; `label` is its accessible name and its tooltip. */
export function IconButton({ label, className, ...buttonProps }: ComponentProps<'button'> & { label: string }) {
  // The caller's props come last, so they can replace even `type` or `title`. The `:where` rules
  // have no specificity, which lets a plain `size-5` in `className` win.
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      className={clsx(
        'grid shrink-0 place-items-center rounded-full border border-pavu-border bg-white/5 text-pavu-text-secondary transition duration-200 [:where(&)]:size-7',
        'enabled:hover:border-pavu-border-strong enabled:hover:bg-white/10 enabled:hover:text-pavu-text-primary [:where(&:disabled)]:opacity-45',
        className,
      )}
      {...buttonProps}
    />
  );
}

export function CloseBoxButton({ label = 'Close' }: { label?: string }) {
  return (
    <IconButton label={label} onClick={() => sendAction({ type: 'closeSettingsBox' })}>
      <CloseIcon />
    </IconButton>
  );
}
