/*
 * Checks the words that `wordsFor` gives by platform, phase and number of presses, first for a
 * packaged app and then for one run from the source. The patterns match fragments, so the rest of
 * a sentence can be reworded.
 */
import { expect, it } from 'vitest';
import { wordsFor } from './guideWords';

// The first and third rows differ only in `attempts`: one earlier press turns "Allow" into "Open"
// on macOS.
it.each([
  ['darwin', 'ask', 0, /Control \+ Option\.$/, 'Allow'],
  ['darwin', 'waiting', 1, /macOS prompt/, 'Allow'],
  ['darwin', 'ask', 1, /^macOS said no earlier/, 'Open'],
  ['win32', 'ask', 0, /Ctrl \+ Alt\.$/, 'Allow'],
  ['win32', 'ask', 1, /^In the Settings page/, 'Open again'],
  ['win32', 'waiting', 1, /^In the Settings page/, 'Open again'],
] as const)(
  'asks for the microphone on %s in phase %s after %i presses',
  (platform, phase, attempts, words, button) => {
    const subtitle = expect.stringMatching(words);
    expect(wordsFor('microphone', { phase, attempts }, { platform, isPackaged: true })).toMatchObject({
      subtitle,
      button,
    });
  },
);

// The Windows row expects the ordinary words, even though the app is not packaged.
it.each([
  ['darwin', 'microphone', 'waiting', true],
  ['darwin', 'accessibility', 'ask', true],
  ['darwin', 'screen-recording', 'waiting', true],
  ['darwin', 'screen-recording', 'needs-relaunch', true],
  ['win32', 'microphone', 'waiting', false],
] as const)('run from the source on %s, %s in phase %s names the terminal: %s', (platform, step, phase, isNamed) => {
  const { subtitle } = wordsFor(step, { phase, attempts: 1 }, { platform, isPackaged: false });
  expect(subtitle.includes('terminal or editor')).toBe(isNamed);
});
