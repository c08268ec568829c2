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

/** Scripted lines name the keys of a Mac. */
export function localizeShortcutPhrase(text: string, platform: string): string {
  if (platform === 'darwin') return text;
  return text
    .replace(new RegExp(macKeys.spoken, 'gi'), windowsKeys.spoken)
    .replaceAll(macKeys.label, windowsKeys.label);
}
