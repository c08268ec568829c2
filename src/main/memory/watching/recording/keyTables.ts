/**
 * Translates the hook's key names for readKeyPress: which keys are modifiers and ignored, which
 * are logged by name, and which write a character. A key found in none of the tables is a letter
 * or digit, or else writes nothing.
 */
export const modifierKeyNames = new Set([
  ...['Ctrl', 'Alt', 'Shift', 'Meta'].flatMap((name) => [name, `${name}Right`]),
  'CapsLock',
  'NumLock',
  'ScrollLock',
]);

/**
 * Backspace is named here only for shortcuts such as cmd+backspace; pressed alone, it edits the
 * pending text instead.
 */
export const spokenKeyNames: Partial<Record<string, string>> = {
  Enter: 'enter',
  NumpadEnter: 'enter',
  Tab: 'tab',
  Escape: 'escape',
  Backspace: 'backspace',
  Delete: 'delete',
  ArrowUp: 'up',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  ArrowRight: 'right',
  PageUp: 'page up',
  PageDown: 'page down',
  Home: 'home',
  End: 'end',
};

/** By digit, on a US keyboard. For other layouts, what the field reads afterwards tells the truth. */
export const shiftedDigits = ')!@#$%^&*(';

export const punctuationByKeyName: Partial<Record<string, [unshifted: string, shifted: string]>> = {
  Space: [' ', ' '],
  Comma: [',', '<'],
  Period: ['.', '>'],
  Slash: ['/', '?'],
  Semicolon: [';', ':'],
  Quote: ["'", '"'],
  Minus: ['-', '_'],
  Equal: ['=', '+'],
  Backquote: ['`', '~'],
  BracketLeft: ['[', '{'],
  BracketRight: [']', '}'],
  Backslash: ['\\', '|'],
  NumpadDecimal: ['.', '.'],
  NumpadAdd: ['+', '+'],
  NumpadSubtract: ['-', '-'],
  NumpadMultiply: ['*', '*'],
  NumpadDivide: ['/', '/'],
};
