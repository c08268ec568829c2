/*
 * Translates the key names the brain uses into the keys the platform can press, and answers
 * questions about chords written in those names. Names are compared without regard to case or
 * surrounding spaces. The command key stands outside the tables, because what it resolves to
 * depends on the operating system.
 */
import type { SynthesisKey } from '@platform/api/input';
import { desktop } from '@platform/desktop';

// biome-ignore format: a row for each kind of key
const keysKnownByTheirOwnName: SynthesisKey[] = [
  'Enter', 'Return', 'Escape', 'Tab', 'Space', 'Backspace', 'Delete',
  'Up', 'Down', 'Left', 'Right', 'PageUp', 'PageDown',
  'A', 'B', 'C', 'D', 'E', 'F', 'G', 'H', 'I', 'J', 'K', 'L', 'M',
  'N', 'O', 'P', 'Q', 'R', 'S', 'T', 'U', 'V', 'W', 'X', 'Y', 'Z',
  'F1', 'F2', 'F3', 'F4', 'F5', 'F6', 'F7', 'F8', 'F9', 'F10', 'F11', 'F12',
  'F13', 'F14', 'F15', 'F16', 'F17', 'F18', 'F19', 'F20', 'F21', 'F22', 'F23', 'F24',
];

const digits = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9] as const;

const modifierKeys = new Map<string, SynthesisKey>([
  ['win', 'LeftWin'],
  ['windows', 'LeftWin'],
  ['super', 'LeftSuper'],
  ['ctrl', 'LeftControl'],
  ['control', 'LeftControl'],
  ['alt', 'LeftAlt'],
  ['option', 'LeftAlt'],
  ['shift', 'LeftShift'],
]);

/**
 * Digits need their own row because the name and the key differ: "1" becomes Num1.
 */
const keyNamesToSynthesisKeys = new Map<string, SynthesisKey>([
  ...modifierKeys,
  ['esc', 'Escape'],
  ...keysKnownByTheirOwnName.map((key) => [key.toLowerCase(), key] as const),
  ...digits.map((digit) => [String(digit), `Num${digit}`] as const),
]);

/** The modifier of the system's shortcuts, which the brain calls "cmd" everywhere. */
export function pasteModifierKey(): SynthesisKey {
  return desktop().os === 'darwin' ? 'LeftCmd' : 'LeftControl';
}

/**
 * Takes one key at a time: " Shift " gives LeftShift, but "ctrl+a" is unknown and throws.
 */
export function resolveKey(name: string): SynthesisKey {
  const plainName = name.trim().toLowerCase();
  if (plainName === 'cmd' || plainName === 'command') return pasteModifierKey();
  const key = keyNamesToSynthesisKeys.get(plainName);
  if (!key) throw new Error(`Unknown key "${name}". Use names like cmd, shift, enter, a, 1, f5.`);
  return key;
}

/** Whether one of the chord's keys goes by any of these lowercase names. */
export function chordIncludes(keys: string[], ...names: string[]): boolean {
  // Compares names, not the keys they resolve to, so a caller has to list each synonym, such as
  // both "enter" and "return".
  return keys.some((key) => names.includes(key.trim().toLowerCase()));
}

export function isModifier(name: string): boolean {
  // The two command names are added by hand, since the modifier table lacks them.
  return chordIncludes([name], 'cmd', 'command', ...modifierKeys.keys());
}
