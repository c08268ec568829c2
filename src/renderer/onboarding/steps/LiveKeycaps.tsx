/*
 * Draws the push-to-talk keys as keycaps that sink while the shortcut is held, with a line of
 * advice beneath them. Everything follows from the companion state passed in: the platform picks
 * the caps and their names, and the pressed flag drives the glow, the caps and the hint together.
 * Nothing here keeps state of its own.
 */
import type { CompanionState } from '@common/companion/companionState';
import { pushToTalkKeysFor } from '@common/companion/pushToTalkKeys';
import clsx from 'clsx';

function hintFor({ platform, hasAccessibilityPermission, isPushToTalkShortcutPressed }: CompanionState): string {
  // Comes before the pressed check, so on macOS a missing permission is named whatever the pressed
  // flag says. Other platforms skip this line even when the flag is false.
  if (platform === 'darwin' && !hasAccessibilityPermission) return 'Needs Accessibility to hear the keys.';
  return isPushToTalkShortcutPressed ? 'That’s it. Hold, ask, let go.' : 'Try holding both keys.';
}

/** The push-to-talk keys, which go down with the real ones. */
export function LiveKeycaps({ companionState }: { companionState: CompanionState }) {
  // The two lists are matched by index, so they must keep the same order; a cap without a name
  // gets an empty label. The symbols also serve as React keys and must differ from one another.
  const { caps, names } = pushToTalkKeysFor(companionState.platform);
  // One flag covers the whole shortcut, so the caps go down together and not one by one.
  const isPressed = companionState.isPushToTalkShortcutPressed;
  return (
    <div className="flex w-52 flex-col items-center">
      <div className="relative flex gap-3">
        <span
          className={clsx(
            'absolute -inset-2 rounded-full bg-pavu-gradient blur-2xl transition-opacity duration-200',
            isPressed ? 'opacity-60' : 'opacity-0',
          )}
        />
        {caps.map((symbol, index) => (
          <Keycap key={symbol} symbol={symbol} label={names[index]} isPressed={isPressed} />
        ))}
      </div>
      <p
        role="status"
        className={clsx('mt-5 text-center text-[12px]', isPressed ? 'text-pavu-cyan' : 'text-pavu-text-secondary')}
      >
        {hintFor(companionState)}
      </p>
    </div>
  );
}

function Keycap({ symbol, label, isPressed }: { symbol: string; label?: string; isPressed: boolean }) {
  return (
    <kbd
      className={clsx(
        'relative flex h-[68px] w-[76px] flex-col justify-between rounded-[14px] border bg-pavu-surface-raised bg-linear-to-b px-2.5 py-2 font-sans duration-100 motion-safe:transition',
        isPressed
          ? 'translate-y-[3px] border-pavu-periwinkle/80 from-pavu-indigo/60 to-pavu-violet/40 text-white shadow-[0_1px_0_#04050b]'
          : 'border-white/14 from-white/9 to-transparent text-pavu-text-secondary shadow-[0_4px_0_#04050b,0_10px_18px_-6px_black,inset_0_1px_0_rgb(255_255_255/0.1)]',
      )}
    >
      <span className="self-end font-medium text-[16px] text-pavu-text-primary leading-5">{symbol}</span>
      <span className="text-[11px]">{label}</span>
    </kbd>
  );
}
