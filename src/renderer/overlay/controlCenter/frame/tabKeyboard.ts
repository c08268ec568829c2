/*
 * Defines what a tab list needs and moves the focus between its buttons; it doesn't select a tab.
 */
import { arrowStep } from '@renderer/shared/dom/inputEvents';
import type { KeyboardEvent } from 'react';
import type { ControlCenterTab } from '../availability';

export interface TabListProps {
  tabs: ControlCenterTab[];
  current: ControlCenterTab;
  onSelect(tab: ControlCenterTab): void;
}

/** The arrow keys go round a tab list. */
export function moveTabFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = arrowStep(event);
  if (!step) return;
  event.preventDefault();
  const tabs = [...event.currentTarget.querySelectorAll('button')];
  const index = tabs.findIndex((tab) => tab.matches(':focus'));
  // `at` counts negative indexes from the end: of four tabs, -1 from the first gives the last, and
  // +1 from the last gives 4 % 4 = 0.
  tabs.at((index + step) % tabs.length)?.focus();
}
