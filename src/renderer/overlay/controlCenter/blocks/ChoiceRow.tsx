/*
 * Draws one option of a choice as a full-width button with a round mark, a title and an optional
 * description. The row keeps no selection: it shows `isSelected` and reports presses through
 * `onSelect`.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';

interface ChoiceRowProps {
  title: string;
  description?: string;
  isSelected: boolean;
  /**
   * Also called when the row is already selected, so the handler must cope with a repeated choice.
   */
  onSelect(): void;
  /**
   * Sits inside the button, so it must not be a control itself: HTML forbids nested buttons, and
   * its clicks would bubble up and select the row.
   */
  trailing?: ReactNode;
}

export function ChoiceRow({ title, description, isSelected, onSelect, trailing }: ChoiceRowProps) {
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      onClick={onSelect}
      className={clsx(
        'flex w-full items-center gap-3.5 rounded-2xl border px-4 py-3 text-left transition-colors duration-200',
        isSelected
          ? 'border-pavu-indigo/60 bg-pavu-indigo/12'
          : 'border-pavu-border bg-white/2.5 hover:border-pavu-border-strong hover:bg-white/5',
      )}
    >
      <span
        className={clsx(
          'size-4 shrink-0 rounded-full border-[1.5px] transition-colors duration-200',
          isSelected
            ? 'border-pavu-indigo bg-pavu-indigo inset-ring-[2.5px] inset-ring-pavu-surface'
            : 'border-white/30',
        )}
      />
      <span className="min-w-0 flex-1">
        <span className="block truncate font-semibold text-[14px] leading-5">{title}</span>
        {description && (
          <span className="block truncate text-[12px] text-pavu-text-secondary leading-[18px]">{description}</span>
        )}
      </span>
      {trailing}
    </button>
  );
}
