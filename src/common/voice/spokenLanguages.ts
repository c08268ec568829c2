/** Their script does not tell them apart, so they are listened for only when the user asks. */
const latinScriptLanguages = ['en', 'es', 'fr', 'de', 'pt', 'it', 'nl'] as const;

export const spokenLanguageCodes = [
  ...latinScriptLanguages,
  'te',
  'hi',
  'ta',
  'kn',
  'bn',
  'gu',
  'ar',
  'he',
  'ru',
  'el',
  'th',
  'ko',
  'ja',
  'zh',
] as const;

export type SpokenLanguageCode = (typeof spokenLanguageCodes)[number];

export const spokenLanguageNames: Record<SpokenLanguageCode, string> = {
  en: 'English',
  es: 'Spanish',
  fr: 'French',
  de: 'German',
  pt: 'Portuguese',
  it: 'Italian',
  nl: 'Dutch',
  te: 'Telugu',
  hi: 'Hindi',
  ta: 'Tamil',
  kn: 'Kannada',
  bn: 'Bengali',
  gu: 'Gujarati',
  ar: 'Arabic',
  he: 'Hebrew',
  ru: 'Russian',
  el: 'Greek',
  th: 'Thai',
  ko: 'Korean',
  ja: 'Japanese',
  zh: 'Chinese',
};
