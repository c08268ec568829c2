import type { KeyboardEvent } from 'react';

/** Tab goes round the box instead of leaving it for the empty overlay. */
export function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab' || event.defaultPrevented) return;
  const box = event.currentTarget;
  const stops = [
    ...box.querySelectorAll<HTMLElement>('a, button, input, select, textarea, summary, [tabindex]'),
  ].filter(isTabStop);
  if (event.shiftKey) stops.reverse();
  const isLeaving = event.target === stops.at(-1) || (event.shiftKey && event.target === box);
  if (!isLeaving) return;
  event.preventDefault();
  stops[0]?.focus();
}

function isTabStop(element: HTMLElement): boolean {
  // A group of radio buttons is one stop, at the one that is chosen.
  const isPassedOver = element.matches(':disabled, [inert] *, [type="radio"]:not(:checked)');
  return element.tabIndex >= 0 && !isPassedOver && element.checkVisibility({ visibilityProperty: true });
}
