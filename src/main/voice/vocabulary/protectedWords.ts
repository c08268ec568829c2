import { listedWords } from '@common/text';
import { everydayWords } from './everydayWords';
import { lettersOf } from './phonetics';

const commonShortWords = listedWords(`
  the a an and or but so if then that this these those there their they them he she it its we you your our my me i
  is are was were be been have has had do does did will would can could should may might must in on at to for from
  with by of about into over after before under between through what when where which who why how not no yes also
  only just very more most much many some any all both few other new old one two three four five six seven eight
  nine ten first last next good bad big up down out off now here please thanks thank okay ok
`);

/** Everyday words that sound like a fixed key term. Unprotected, "open my mail" would become "OpenAI my mail". */
const soundalikesOfFixedTerms = listedWords(`
  pave peeve
  accolade called clad cloud cloudy clued coiled collide collude cooled culled keeled killed occlude quelled
  open opine pain pane pawn penny peony piano pine pony puny upon
  asked cicada sacked skid skied soaked socked squad squid sucked
  oversell
  likeliest
`);

const calendarAndNumberWords = new Set(
  listedWords(`
    monday tuesday wednesday thursday friday saturday sunday
    january february march april may june july august september october november december
    zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
    eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand million billion trillion
    first second third fourth fifth sixth seventh eighth ninth tenth eleventh twelfth thirteenth fourteenth fifteenth
    sixteenth seventeenth eighteenth nineteenth twentieth thirtieth fortieth fiftieth sixtieth seventieth eightieth
    ninetieth hundredth thousandth millionth dozen half quarter
  `),
);

const protectedWords = new Set([...commonShortWords, ...soundalikesOfFixedTerms, ...everydayWords]);

/** Each ending, and what its word may have lost to it: "notes", "replies", "signed", "moved", "saving". */
const inflections: [ending: RegExp, stemEnding: string][] = [
  [/(?:s|ed|ing)$/, ''],
  [/es$/, ''],
  [/(?:ed|ing)$/, 'e'],
  [/ie[sd]$/, 'y'],
];

/** Such a word is never replaced by a key term when it stands alone. */
export function isProtectedWord(letters: string): boolean {
  return isFormOf(protectedWords, letters);
}

/** Such a word is never replaced, not even beside the rest of a name. "twenty-one" and "3rd" count. */
export function isCalendarOrNumberWord(word: string): boolean {
  return word.split('-').some((part) => /^\d/.test(part) || isFormOf(calendarAndNumberWords, lettersOf(part)));
}

function isFormOf(words: ReadonlySet<string>, letters: string): boolean {
  const stems = inflections.map(([ending, stemEnding]) => letters.replace(ending, stemEnding));
  return [letters, ...stems].some((word) => words.has(word));
}
