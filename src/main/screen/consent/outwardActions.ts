import { chordIncludes } from '../input/keyNames';
import type { FocusedElement } from '../probes/probeRecords';

/** A longer name is a sentence on the page, not a control. */
const maximumControlWords = 6;

const outwardControlPattern =
  /^(?:send|post|tweet|publish|submit|pay|invite|delete|unsend|retweet|repost|reply all|buy now|place (?:your )?order|order now|confirm (?:order|payment|purchase|delete|deletion|send))\b/i;

/** Post, send and send request in Hindi and Telugu, scripts in which `\b` finds no boundary. */
const outwardControlOpenings = ['पोस्ट', 'भेज', 'పంపు', 'పోస్ట్', 'अनुरोध भेजें'];

const outwardDescriptionPatterns = [
  /\b(?:send|post|tweet|publish|submit|pay|buy now|place (?:the |my |your )?order|unsend|delete)\b/i,
  /\b(?:sends|sending) (?:it|this|the (?:message|email|mail|reply|invite|tweet|post)|button|icon|arrow)/i,
  /\bpaper plane/i,
];

const composerPattern = /\b(?:message|reply|comment|post|tweet|what['’]?s happening|say something|chat)\b/i;
/** In "Message to general" or "Message #search", what follows says who gets it and not what the field is. */
const addresseePattern = new RegExp(String.raw`(?<=${composerPattern.source}) (?:to (?!address\b)|[#@])\S.*`, 'is');
const otherFieldPattern = /\b(?:search|find|address|url|filter|name|subject|to|cc|bcc|body|note|title|password)\b/i;

/** The label under which a click sends, posts, pays or deletes, or null. The screen's word counts before the brain's. */
export function outwardClickOf(names: (string | undefined)[], description = ''): string | null {
  const controlName = names.map((name = '') => name.trim()).find(isOutwardControl);
  if (controlName) return controlName;
  return outwardDescriptionPatterns.some((pattern) => pattern.test(description)) ? description.trim() : null;
}

function isOutwardControl(name: string): boolean {
  if (name.split(/\s+/).length > maximumControlWords) return false;
  return outwardControlPattern.test(name) || outwardControlOpenings.some((opening) => name.startsWith(opening));
}

function pressesEnter(keys: string[]): boolean {
  return chordIncludes(keys, 'enter', 'return');
}

function holdsShortcutModifier(keys: string[]): boolean {
  return chordIncludes(keys, 'cmd', 'command', 'ctrl', 'control');
}

/** Enter, or a Space that is not part of a shortcut: the keys that set off whatever has the focus. */
export function activatesFocus(keys: string[]): boolean {
  return pressesEnter(keys) || (chordIncludes(keys, 'space') && !holdsShortcutModifier(keys));
}

type Focus = Pick<FocusedElement, 'isEditable' | 'label' | 'role'>;

/** The label under which a chord sends, posts, pays or deletes, or null. One that names a recipient always does. */
export function outwardKeyPressOf(keys: string[], focused: Focus | null, sendsTo = ''): string | null {
  const chord = keys.join('+');
  const isOnControl = activatesFocus(keys) && focused?.isEditable === false;
  const controlName = isOnControl && outwardClickOf([focused.label ?? '']);
  if (controlName) return `${controlName} (${chord})`;
  const hasRecipient = sendsTo.trim() !== '';
  if (pressesEnter(keys)) return hasRecipient || sendsFromField(keys, focused) ? `Send (${chord})` : null;
  return hasRecipient ? `Press ${chord}` : null;
}

/** Enter sends from a field that looks like a composer, and with the shortcut modifier from whatever may be a field. */
function sendsFromField(keys: string[], focused: Focus | null): boolean {
  if (holdsShortcutModifier(keys)) return !focused?.role || focused.isEditable;
  const label = (focused?.isEditable && focused.label?.replace(addresseePattern, '')) || '';
  return composerPattern.test(label) && !otherFieldPattern.test(label);
}
