/*
 * Staggers the entrance of a view's blocks with CSS transitions alone, without timers.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';

const revealStaggerMs = 70;
const revealDurationMs = 240;
const riseDurationMs = revealDurationMs + 80;
const leaveTransition = 'opacity 120ms ease-in, translate 120ms ease-in';

interface RevealPartProps extends ComponentProps<'div'> {
  isVisible: boolean;
  order: number;
}

/** A block that fades and rises in at its turn. All of them leave together. */
export function RevealPart({ isVisible, order, className, style, ...blockProps }: RevealPartProps) {
  // Order 2 waits 140ms, so its fade ends at 380ms and its rise at 460ms.
  const delayMs = order * revealStaggerMs;
  const arriveTransition = [
    `opacity ${revealDurationMs}ms ease-out ${delayMs}ms`,
    `translate ${riseDurationMs}ms cubic-bezier(0.22, 1, 0.36, 1) ${delayMs}ms`,
  ].join(', ');
  // A `style` from the caller is spread last, so a `transition` in it would replace both the
  // entrance and the exit.
  return (
    <div
      className={clsx(!isVisible && 'opacity-0 motion-safe:translate-y-2.5', className)}
      style={{ transition: isVisible ? arriveTransition : leaveTransition, ...style }}
      {...blockProps}
    />
  );
}
