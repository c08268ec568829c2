export interface PushToTalkKeys {
  /** The key caps to draw. */
  caps: readonly string[];
  names: readonly string[];
  /** The shortcut as it is written. */
  label: string;
  /** The shortcut as Pavu says it. */
  spoken: string;
}

const macKeys: PushToTalkKeys = {
  caps: ['⌃', '⌥'],
  names: ['control', 'option'],
  label: 'Control + Option',
  spoken: 'control and option',
};

const windowsKeys: PushToTalkKeys = {
  caps: ['Ctrl', 'Alt'],
  names: ['control', 'alt'],
  label: 'Ctrl + Alt',
  spoken: 'control and alt',
};

export function pushToTalkKeysFor(platform: string): PushToTalkKeys {
  return platform === 'darwin' ? macKeys : windowsKeys;
}

/** The phrase is captured, so splitting a caption on the pattern leaves it at every odd index. */
export const spokenShortcutPattern = /(control (?:and|\+) (?:option|alt)|ctrl \+ alt)/i;
