import { prefersReducedMotion } from '../hooks/useReducedMotion';

/** A ref for something that unfolds in a scrolling pane, where it may appear below the edge. */
export function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}

/** The same, with a motion that the eye can follow. */
export function glideIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
}

export function scrollBehavior(): ScrollBehavior {
  return prefersReducedMotion() ? 'instant' : 'smooth';
}
