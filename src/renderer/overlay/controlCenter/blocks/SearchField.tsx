/*
 * Draws a controlled search input: it keeps no text of its own and hands each edit to the caller.
 */
import { SearchIcon } from '@renderer/shared/icons';
import clsx from 'clsx';

interface SearchFieldProps {
  /** Its placeholder and its accessible name. */
  hint: string;
  value: string;
  onChange(value: string): void;
  className?: string;
}

export function SearchField({ hint, value, onChange, className }: SearchFieldProps) {
  // The icon lies over the input, so it ignores the pointer to let clicks through, and `pl-8`
  // keeps the text clear of it.
  return (
    <div className={clsx('relative', className)}>
      <SearchIcon className="pointer-events-none absolute top-3 left-3 text-pavu-text-tertiary" />
      <input
        aria-label={hint}
        placeholder={hint}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        className="text-field w-full pr-2 pl-8"
      />
    </div>
  );
}
