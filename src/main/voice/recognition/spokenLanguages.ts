/*
 * Learns which languages are spoken from the script of the text that was heard, and keeps them in
 * the settings beside a pinned one. rememberSpokenText stamps the languages found with the current
 * time, and languageHints later puts the freshest behind the pinned language and English. Age is
 * judged on reading, so an outdated entry stays stored until the next write.
 */
import { dayMs } from '@common/durations';
import type { SpokenLanguageCode } from '@common/voice/spokenLanguages';
import { getSetting, setSetting } from '@main/shell/settingsStore';

const languageMemoryMs = dayMs;
const maximumLearnedLanguages = 2;
const minimumLettersInScript = 4;
const minimumShareOfLetters = 0.5;

/** The languages that their script gives away. Those written in Latin letters can only be pinned. */
const languageByScript: [SpokenLanguageCode, RegExp][] = [
  ['te', /\p{Script=Telugu}/u],
  ['hi', /\p{Script=Devanagari}/u],
  ['ta', /\p{Script=Tamil}/u],
  ['kn', /\p{Script=Kannada}/u],
  ['bn', /\p{Script=Bengali}/u],
  ['gu', /\p{Script=Gujarati}/u],
  ['ar', /\p{Script=Arabic}/u],
  ['he', /\p{Script=Hebrew}/u],
  ['ru', /\p{Script=Cyrillic}/u],
  ['el', /\p{Script=Greek}/u],
  ['th', /\p{Script=Thai}/u],
  ['ko', /\p{Script=Hangul}/u],
  ['ja', /[\p{Script=Hiragana}\p{Script=Katakana}]/u],
  ['zh', /\p{Script=Han}/u],
];

export function languagesInText(text: string): SpokenLanguageCode[] {
  const letters = text.match(/\p{L}/gu) ?? [];
  // A script needs four letters and half of all letters. "καλημέρα hello" has 13 letters, so 6.5
  // are needed and the 8 Greek ones suffice; three letters alone are too few, whatever their
  // share.
  const lettersNeeded = Math.max(minimumLettersInScript, letters.length * minimumShareOfLetters);
  const found = languageByScript
    .map(([code, script]) => ({ code, count: letters.filter((letter) => script.test(letter)).length }))
    .filter(({ count }) => count >= lettersNeeded)
    .sort((first, second) => second.count - first.count)
    .map(({ code }) => code);
  // Japanese is partly written in Han characters.
  return found.includes('ja') ? found.filter((code) => code !== 'zh') : found;
}

export function rememberSpokenText(text: string): void {
  const seenNow = languagesInText(text).map((code) => [code, Date.now()]);
  // The new pairs come last because a later pair wins in Object.fromEntries, which gives a
  // language heard again its new time.
  if (seenNow.length > 0) setSetting('recentSpokenLanguages', Object.fromEntries([...recentLanguages(), ...seenNow]));
}

/** The languages that the recognizer should expect, likeliest first. English is always among them. */
export function languageHints(): string[] {
  // A set keeps its order and drops repeats: a pinned "hi" gives hi, en, while "en" or no pin
  // gives en alone.
  const certain = new Set([pinnedSpokenLanguage() ?? 'en', 'en']);
  const learned = recentLanguages()
    .filter(([code]) => !certain.has(code))
    .sort(([, first], [, second]) => second - first)
    .map(([code]) => code);
  return [...certain, ...learned.slice(0, maximumLearnedLanguages)];
}

export function pinSpokenLanguage(code: SpokenLanguageCode): void {
  setSetting('pinnedSpokenLanguage', code);
  // What was learned before is forgotten, so the hints begin again with just the pinned language
  // and English.
  setSetting('recentSpokenLanguages', {});
}

export function pinnedSpokenLanguage(): string | null {
  return getSetting('pinnedSpokenLanguage');
}

function recentLanguages(): [code: string, seenAt: number][] {
  return Object.entries(getSetting('recentSpokenLanguages')).filter(
    ([, seenAt]) => Date.now() - seenAt <= languageMemoryMs,
  );
}
