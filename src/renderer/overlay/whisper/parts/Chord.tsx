/*
 * Draws a keyboard shortcut as a row of keycaps, with size and tone picked from class tables. To
 * assistive technology the row is one image, named by its keys joined with spaces.
 */
import clsx from 'clsx';

const sizeClassNames = {
  sm: 'h-5 min-w-5 rounded-md px-1 text-[11px]',
  xs: 'h-4 min-w-4 rounded-[5px] px-0.5 text-[10px]',
};

const toneClassNames = {
  dark: 'border-white/12 bg-white/7 text-pavu-text-secondary',
  light: 'border-white/30 bg-white/18 text-white',
  paper: 'border-whisper-ink/18 bg-white text-whisper-ink shadow-xs',
};

interface ChordProps {
  /**
   * One keycap per entry. The text is also the React key, so a chord must not repeat an entry.
   */
  keys: string[];
  size?: keyof typeof sizeClassNames;
  /** Of the surface that it stands on; "light" is for the gradient button. */
  tone?: keyof typeof toneClassNames;
}

export function Chord({ keys, size = 'sm', tone = 'dark' }: ChordProps) {
  return (
    <span role="img" aria-label={keys.join(' ')} className="inline-flex shrink-0 gap-0.75 align-middle">
      {keys.map((key) => (
        <kbd
          key={key}
          className={clsx(
            'grid place-items-center border font-medium font-sans leading-none [font-variant-emoji:text]',
            sizeClassNames[size],
            toneClassNames[tone],
          )}
        >
          {key}
        </kbd>
      ))}
    </span>
  );
}
