/*
 * Offers a row of choices as native radio inputs under styled labels, which brings the keyboard
 * behaviour of a radio group. The chosen value belongs to the caller: a click reports an option,
 * and the highlight moves once `value` changes.
 */
import clsx from 'clsx';
import { useId } from 'react';

const sizeClassNames = { sm: 'h-6.5 px-3 text-[12px]', xs: 'h-6 px-1 text-[10.5px] tracking-tight' };

export interface Choices<Value extends string> {
  /** In the order in which they are offered. */
  values: readonly Value[];
  /**
   * Needs a label for each possible value, also for those that `values` leaves out.
   */
  labels: Record<Value, string>;
}

interface SegmentedProps<Value extends string> {
  label: string;
  value: Value;
  choices: Choices<Value>;
  /** Also for a click on the one that is already chosen. */
  onChange(value: Value): void;
  size?: keyof typeof sizeClassNames;
  /** Fills its width. */
  isFluid?: boolean;
}

export function Segmented<Value extends string>(props: SegmentedProps<Value>) {
  const { label, value, choices, onChange, size = 'sm', isFluid = false } = props;
  // Radios with the same name exclude one another, so each control on a page needs a name of its
  // own.
  const groupName = useId();
  // The inputs use `onClick` because a radio fires no change event when it is already checked.
  // `readOnly` tells React that `checked` without `onChange` is meant. Each input lies invisibly
  // over its whole label, and the label shows the focus outline for it.
  return (
    <div
      role="radiogroup"
      aria-label={label}
      className={clsx('flex shrink-0 rounded-[10px] border border-pavu-border bg-black/25 p-0.5', !isFluid && 'w-fit')}
    >
      {choices.values.map((option) => (
        <label
          key={option}
          className={clsx(
            'relative flex min-w-0 items-center justify-center rounded-lg font-medium outline-pavu-periwinkle transition-colors has-focus-visible:outline-2',
            option === value
              ? 'bg-white/13 text-pavu-text-primary shadow-sm'
              : 'text-pavu-text-secondary hover:text-pavu-text-primary',
            sizeClassNames[size],
            isFluid && 'flex-auto',
          )}
        >
          <input
            type="radio"
            name={groupName}
            checked={option === value}
            readOnly
            onClick={() => onChange(option)}
            className="absolute inset-0 cursor-pointer appearance-none outline-none"
          />
          <span className="truncate">{choices.labels[option]}</span>
        </label>
      ))}
    </div>
  );
}
