/*
 * A controlled checkbox with its label around it. A click reports the wanted value through
 * `onChange`, and the box changes only when the caller passes a new `isChecked`.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { CheckIcon } from '../icons';

interface CheckboxProps {
  isChecked: boolean;
  onChange(isChecked: boolean): void;
  className?: string;
  /** Its label, which takes clicks too. */
  children: ReactNode;
}

export function Checkbox({ isChecked, onChange, className, children }: CheckboxProps) {
  // `appearance-none` removes the native tick, so the icon draws it. The icon ignores the pointer,
  // which leaves clicks to the input beneath.
  return (
    <label className={clsx('flex cursor-pointer items-center gap-2', className)}>
      <span className="relative grid shrink-0 place-items-center">
        <input
          type="checkbox"
          checked={isChecked}
          onChange={({ target }) => onChange(target.checked)}
          className="size-4 cursor-pointer appearance-none rounded-[5px] border border-white/30 transition-colors checked:border-pavu-indigo checked:bg-pavu-indigo"
        />
        {isChecked && <CheckIcon className="pointer-events-none absolute text-white" />}
      </span>
      {children}
    </label>
  );
}
