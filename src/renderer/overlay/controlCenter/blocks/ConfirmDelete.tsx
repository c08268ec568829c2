/*
 * Draws a small delete button that asks for confirmation through its own label and colour.
 * `useArming` holds the armed state and receives the delete callback, while each click only goes
 * to `press`. Losing focus and running out of time both lead to the same `disarm`.
 */
import { secondMs } from '@common/durations';
import { useArming } from '@renderer/shared/hooks/useArming';
import { useTimeout } from '@renderer/shared/hooks/useTimeout';
import { TrashIcon } from '@renderer/shared/icons';
import clsx from 'clsx';

const disarmAfterMs = 4 * secondMs;

interface ConfirmDeleteProps {
  label: string;
  armedLabel: string;
  disabled?: boolean;
  onConfirm(): void;
}

/** The first press arms it and the second deletes. Left alone, it disarms. */
export function ConfirmDelete({ label, armedLabel, disabled, onConfirm }: ConfirmDeleteProps) {
  const { isArmed, press, disarm } = useArming(onConfirm);
  // Tied to `isArmed`, so the four seconds concern an armed button only.
  useTimeout(isArmed, disarmAfterMs, disarm);

  return (
    <button
      type="button"
      disabled={disabled}
      onBlur={disarm}
      onClick={press}
      className={clsx(
        'inline-flex h-6 max-w-full items-center gap-1.5 rounded-lg px-2 font-medium text-[11.5px] transition-colors disabled:opacity-45',
        isArmed ? 'bg-pavu-danger/15 text-pavu-danger' : 'text-pavu-text-tertiary enabled:hover:text-pavu-danger',
      )}
    >
      <TrashIcon size={12} className="shrink-0" />
      <span className="truncate">{isArmed ? armedLabel : label}</span>
    </button>
  );
}
