/*
 * Turns what a click hit, and what came of it, into sentences for the brain and a short line for
 * the log. The functions keep no state: each answer follows from the `ClickOutcome`, the
 * `ElementHit` or the count passed in. Ordinary clicks and outward ones get separate reports,
 * because the first may suggest another try while the second must warn against it.
 */
import type { ElementHit } from '@main/screen/probes/probeRecords';
import type { ClickOutcome } from './performClick';

/** The roles whose own name is not the word for them. */
const controlWords: Readonly<Record<string, string>> = {
  AXMenuItem: 'menu item',
  AXMenuBarItem: 'menu',
  AXRadioButton: 'option',
  AXPopUpButton: 'menu button',
  AXMenuButton: 'menu button',
  AXDisclosureTriangle: 'disclosure',
  AXTextField: 'field',
  AXTextArea: 'text area',
  AXSearchField: 'search field',
  AXComboBox: 'combo box',
  AXIncrementor: 'stepper',
};

/**
 * The control wins over the element inside it: an AXPopUpButton named "Size" gives `menu button
 * "Size"`, whatever text or icon was hit. Without a control, the bare role is used and the word
 * table is not consulted, so a hit on AXTextField reads "textfield".
 */
export function describeHit(element: ElementHit | null): string {
  if (!element) return 'nothing accessibility could name';
  const { control, hit } = element;
  if (control) return `${controlWord(control.role)} "${control.name}"`;
  return hit.name ? `${plainRole(hit.role)} "${hit.name}"` : plainRole(hit.role);
}

function controlWord(role: string): string {
  return controlWords[role] ?? plainRole(role);
}

function plainRole(role: string): string {
  return role.replace(/^AX/, '').toLowerCase();
}

/** What happened, and what the brain should do when that was nothing. */
export function describeOutcome(outcome: ClickOutcome, hit: ElementHit | null): string {
  const { landed, hasFallenShort, hasScreenChanged, wasPressed } = outcome;
  // Comes before the screen check, since a change on screen says nothing about a click that never
  // landed. Without `landed` there are no coordinates to report, and the outcome is described by
  // the screen alone.
  if (hasFallenShort && landed) {
    const press = wasPressed ? ', but the control was pressed through accessibility' : '';
    return `The pointer could not reach that spot (it stopped at ${landed.x}, ${landed.y}), so nothing was clicked${press}. Tell the user the click couldn't land there.`;
  }
  if (hasScreenChanged) {
    return wasPressed
      ? 'The screen changed around it after a press through accessibility (the plain click was ignored).'
      : 'The screen changed around it.';
  }
  const press = wasPressed ? ', nor after a press through accessibility' : '';
  // With no control found, that fact replaces the note about an accessibility press.
  const detail = hit?.control ? press : ' (no button or link was found there)';
  return `Nothing on screen changed around it after the click${detail}: it may not have taken. Look at the screen; if it's unchanged, try a keyboard shortcut or another control.`;
}

/** For a send, a payment or a delete that reached its control. An unchanged screen is no reason to try it again. */
export function describeOutwardOutcome({ hasScreenChanged }: ClickOutcome): string {
  const change = hasScreenChanged ? 'The screen changed around it.' : 'Nothing on screen has changed around it yet.';
  return `${change} It was pressed and may already have gone through. Before anything else, call look_at_screen; if nothing shows, wait a few seconds and look again. Don't press it again, by a click or by keys: if you can't tell whether it went through, tell the user.`;
}

export function outcomeForLog({ hasFallenShort, hasScreenChanged, wasPressed }: ClickOutcome): string {
  const change = hasScreenChanged ? 'the screen changed' : 'nothing changed';
  // Falling short hides whether the screen changed, but a press through accessibility is still
  // added.
  return `${hasFallenShort ? 'THE POINTER FELL SHORT' : change}${wasPressed ? ' (pressed through accessibility)' : ''}`;
}

/**
 * Starts with a space so that it can be appended to a report; a first click adds nothing.
 */
export function repeatedClickHint(clickCount: number): string {
  if (clickCount < 2) return '';
  return ` You've clicked this same spot ${clickCount} times now. If the earlier click changed nothing, don't click it again: look for a keyboard shortcut shown on the page (like ⌘↵ next to a button) and use press_keys, try another control, or tell the user what's stuck.`;
}
