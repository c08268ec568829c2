/*
 * Checks how languages are recognized by their script, and how the hints change with pinning,
 * order and age.
 */
import { hourMs } from '@common/durations';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { afterEach, expect, test, vi } from 'vitest';
import { languageHints, languagesInText, pinSpokenLanguage, rememberSpokenText } from './spokenLanguages';

afterEach(() => vi.useRealTimers());

test.each([
  ['καλημέρα hello', ['el']],
  ['नमस्ते', ['hi']],
  ['कमल', []],
  ['please say привет to everyone', []],
  ['שלום سلام', ['ar', 'he']],
  ['ひらがな漢字漢字', ['ja']],
  ['123', []],
])('"%s" is written in %j', (text, codes) => expect(languagesInText(text)).toEqual(codes));

test('the hints are the pinned language, English, and the two heard last within a day', () => {
  installFakeDesktop();
  vi.useFakeTimers();
  expect(languageHints()).toEqual(['en']);

  pinSpokenLanguage('hi');
  // Russian is heard at hour 0, Greek at 1, Hebrew at 2 and Hindi at 3. Hindi is pinned already,
  // so Hebrew and Greek take both learned places.
  for (const text of ['привет', 'καλημέρα', 'שלום', 'नमस्ते']) {
    rememberSpokenText(text);
    vi.advanceTimersByTime(hourMs);
  }
  expect(languageHints()).toEqual(['hi', 'en', 'he', 'el']);
  // It is now hour 25.5: Greek is 24.5 hours old and drops out, while Hebrew, at 23.5, stays.
  vi.advanceTimersByTime(21.5 * hourMs);
  expect(languageHints()).toEqual(['hi', 'en', 'he']);
  pinSpokenLanguage('en');
  expect(languageHints()).toEqual(['en']);
});
