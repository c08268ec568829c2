/*
 * Draws a small round dot coloured by a fixed table of tones, where a new key is at once a valid
 * `tone`, and pulses only if the user's motion settings allow it.
 */
import clsx from 'clsx';

const toneClassNames = {
  blue: 'bg-pavu-ink',
  amber: 'bg-pavu-amber',
  green: 'bg-pavu-success',
  red: 'bg-pavu-danger',
  grey: 'bg-pavu-text-tertiary',
};

interface DotProps {
  tone: keyof typeof toneClassNames;
  isPulsing?: boolean;
  className?: string;
}

export function Dot({ tone, isPulsing = false, className }: DotProps) {
  return (
    <span
      className={clsx(
        'size-1.5 shrink-0 rounded-full',
        toneClassNames[tone],
        isPulsing && 'motion-safe:animate-pulse',
        className,
      )}
    />
  );
}
