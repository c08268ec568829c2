import type { HookKeyEvent, Modifiers } from '@platform/api/input';
import type { ModifierName } from '../demonstration';
import { modifierKeyNames, punctuationByKeyName, shiftedDigits, spokenKeyNames } from './keyTables';

type KeyPress =
  | { type: 'shortcut'; keys: string }
  | { type: 'backspace' }
  | { type: 'named'; key: string }
  /** Empty for a key that writes nothing. */
  | { type: 'character'; character: string };

/** `null` for a modifier, an unknown key, and whatever is pressed with the push-to-talk keys held. */
export function readKeyPress(event: HookKeyEvent): KeyPress | null {
  const { key, ctrlKey, altKey, metaKey, shiftKey } = event;
  if (!key || modifierKeyNames.has(key) || (ctrlKey && altKey)) return null;

  const spokenName = spokenKeyNames[key];
  if (metaKey || ctrlKey) {
    // The space bar's own character would leave the shortcut ending in a blank.
    const label = spokenName ?? (punctuationByKeyName[key]?.[0].trim() || key.toLowerCase());
    return { type: 'shortcut', keys: [...heldModifiers(event), label].join('+') };
  }
  if (key === 'Backspace') return { type: 'backspace' };
  return spokenName
    ? { type: 'named', key: spokenName }
    : { type: 'character', character: characterFor(key, shiftKey) };
}

export function heldModifiers({ metaKey, ctrlKey, altKey, shiftKey }: Modifiers): ModifierName[] {
  const modifiers: [ModifierName, boolean][] = [
    ['cmd', metaKey],
    ['ctrl', ctrlKey],
    ['option', altKey],
    ['shift', shiftKey],
  ];
  return modifiers.filter(([, isHeld]) => isHeld).map(([name]) => name);
}

function characterFor(key: string, isShifted: boolean): string {
  if (/^[A-Z]$/.test(key)) return isShifted ? key : key.toLowerCase();
  if (/^\d$/.test(key)) return isShifted ? shiftedDigits.charAt(Number(key)) : key;
  if (/^Numpad\d$/.test(key)) return key.slice(-1);
  return punctuationByKeyName[key]?.[isShifted ? 1 : 0] ?? '';
}
