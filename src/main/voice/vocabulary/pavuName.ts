const greetings = ['hey', 'hi', 'hello', 'okay', 'ok', 'yo'];

/** What recognizers write for the name. None is an everyday word: "okay, pave the way" must stay as it was said. */
const mishearings = [
  'pavo',
  'pavoo',
  'pahvu',
  'parvu',
  'pabu',
  'pafu',
  'paavo',
  'pavel',
  'pablo',
  'bavu',
  'babu',
  'pa vu',
  'pah voo',
];

const misheardPavuGreetingPattern = new RegExp(
  `^((?:${greetings.join('|')})[,!.]?\\s+)(?:${mishearings.join('|')})(?![\\p{L}\\p{N}])`,
  'iu',
);

/** Puts the companion's name back when the text opens with a greeting and a near miss of it. */
export function normalizePavuName(transcript: string): string {
  return transcript.replace(misheardPavuGreetingPattern, '$1Pavu');
}
