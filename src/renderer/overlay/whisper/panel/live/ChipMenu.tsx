/*
 * Provides a chip that opens a list of choices above itself, and the plain folding chip it is
 * built on, which also serves on its own. The menu keeps just its open state: the selected value
 * comes from the parent, and a choice is reported through onChange.
 */
import type { Choices } from '@renderer/shared/controls/Segmented';
import { useOutsideClose } from '@renderer/shared/hooks/useOutsideClose';
import { CheckIcon, ChevronDownIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { type ComponentProps, useRef, useState } from 'react';

interface ChipMenuProps<Value extends string> {
  label: string;
  value: Value;
  choices: Choices<Value>;
  onChange(value: Value): void;
}

export function ChipMenu<Value extends string>({ label, value, choices, onChange }: ChipMenuProps<Value>) {
  const [isOpen, setIsOpen] = useState(false);
  const menuRef = useRef<HTMLDivElement>(null);
  // The ref wraps the chip as well as the list, so a click on the chip counts as inside and is
  // left to the chip's own toggle.
  useOutsideClose(menuRef, isOpen, () => setIsOpen(false));

  return (
    <div ref={menuRef} className="relative">
      <FoldChip isOpen={isOpen} aria-haspopup="listbox" onClick={() => setIsOpen(!isOpen)}>
        <span className="text-pavu-text-secondary">{label}</span> {choices.labels[value]}
      </FoldChip>
      {isOpen && (
        <div
          role="listbox"
          aria-label={label}
          className="absolute bottom-full left-0 mb-1.5 flex min-w-36 flex-col rounded-xl border border-pavu-border-strong bg-pavu-surface-raised p-1 shadow-pavu-float motion-safe:animate-pavu-fade-in"
        >
          {choices.values.map((option) => (
            <button
              key={option}
              type="button"
              role="option"
              aria-selected={option === value}
              onClick={() => {
                // Called even when the option is already selected. The chip's label changes once
                // the parent passes the new value back.
                onChange(option);
                setIsOpen(false);
              }}
              className="flex h-7.5 items-center justify-between rounded-lg px-2.5 text-[13px] text-pavu-text-secondary hover:bg-white/8 aria-selected:text-pavu-text-primary"
            >
              {choices.labels[option]}
              {option === value && <CheckIcon className="text-pavu-cyan" />}
            </button>
          ))}
        </div>
      )}
    </div>
  );
}

/**
 * isOpen is taken out of the props so that it does not reach the DOM button. The rest is spread
 * after the defaults, so a className from a caller would replace the chip's styling, not add to
 * it.
 */
export function FoldChip({ isOpen, children, ...buttonProps }: ComponentProps<'button'> & { isOpen: boolean }) {
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      className="flex h-7 items-center gap-1.5 rounded-full bg-white/6 pr-2 pl-3 font-medium text-[12px] transition-colors hover:bg-white/11 aria-expanded:bg-white/13"
      {...buttonProps}
    >
      {children}
      <ChevronDownIcon
        size={12}
        className={clsx('text-pavu-text-tertiary motion-safe:transition', isOpen && 'rotate-180')}
      />
    </button>
  );
}
