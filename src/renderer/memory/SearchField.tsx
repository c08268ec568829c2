/*
 * Draws a small search box whose text is held by the parent, which gets the raw value at every
 * change; trimming and letter case are left to the matching. The surrounding label makes a click
 * on the icon focus the input.
 */
import { SearchIcon } from '@renderer/shared/icons';

export function SearchField({ value, onChange }: { value: string; onChange(value: string): void }) {
  return (
    <label className="flex h-7 w-36 min-w-0 items-center gap-1.5 rounded-full border border-pavu-border bg-white/4 px-2.5 transition focus-within:border-pavu-periwinkle">
      <SearchIcon size={12} className="text-pavu-text-tertiary" />
      <input
        type="search"
        aria-label="Search memory"
        placeholder="Search memory"
        value={value}
        onChange={({ target }) => onChange(target.value)}
        className="w-full min-w-0 text-[12px] outline-none"
      />
    </label>
  );
}
