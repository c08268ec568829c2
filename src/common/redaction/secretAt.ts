import { describingEnding, descriptions, functionWords, units } from './ordinaryWords';

const digit = String.raw`(?:\d|zero|oh|one|two|three|four|five|six|seven|eight|nine)`;
const digitSequence = new RegExp(
  String.raw`^(?!\d{4}-\d\d-\d\d\b)["'“‘]?${digit}(?:(?:,? |-)?${digit}){3,19}(?![\w%]|[.:/]\d)`,
  'i',
);
const quotation = /^(?!. )(?:"[^"\n]{3,80}"|“[^”\n]{3,80}”|'[^'\n]{3,80}'(?!\w)|‘[^’\n]{3,80}’(?!\w))/;
const lettersWithDigitOrSign = /\p{L}.*\d|\d.*\p{L}|[\p{L}\d][!@#$%^&*+]+[\p{L}\d]|\p{L}[@#$%^&*]$/u;
/** "3pm", "12-character", "base64-encoded", a path, an address or a placeholder. */
const technicalWord = /^[\d:.]+(?:-\p{L}+|\p{L}{1,2})$|-\p{L}+ed$|^[~.]?\/|:\/\/|^\$[A-Z_{]{2}|^[<[({`]/u;
const plainWords = /^[\p{L}\d][\p{L}\p{M}\d'’-]*(?: [\p{L}\d][\p{L}\p{M}\d'’-]*){0,15}/u;
const nameOfMethod = /^(?:WPA|SHA|AES|RSA|UTF|MD)-?\d{1,4}(?=[\s.,;-]|$)/;
/** Plain words that tell what kind of password it is, and not which. */
const setPhrase =
  /^(?:windows hello|\w+ sign[ -](?:in|on)|muscle memory|one(?:-time| word| I| we| that| which))\b(?! ?\d)/i;
/** With these the words before them are part of a remark: "murder to type", "staff only", "one of the old ones". */
const remarkGoesOn = /^ (?:to|of|only|than|against|is|was)\b/;
const wordsOfPassphrase = 4;

/** The password with which the text begins, if it does with one. Each form takes in those before it. */
export function secretAt(text: string, widestForm: 'digits' | 'mixedWord' | 'plainWords'): string | undefined {
  if (widestForm === 'digits') return digitsAt(text);
  if (nameOfMethod.test(text)) return undefined;
  const unmistakable = quotation.exec(text)?.[0] ?? digitsAt(text) ?? mixedWordAt(text);
  return unmistakable ?? (widestForm === 'plainWords' ? plainWordsAt(text) : undefined);
}

function digitsAt(text: string): string | undefined {
  const digits = digitSequence.exec(text)?.[0];
  const nextWord = /^[ -](\w+)/.exec(text.slice(digits?.length))?.[1] ?? '';
  return units.has(nextWord.toLowerCase()) ? undefined : digits;
}

function mixedWordAt(text: string): string | undefined {
  const word = /^\S{3,59}[^\s.,;:!?)"”]/.exec(text)?.[0];
  return word && lettersWithDigitOrSign.test(word) && !technicalWord.test(word) ? word : undefined;
}

/** As a recognizer writes a password down: "sunshine", "tulip forty two", "t u l i p". */
function plainWordsAt(text: string): string | undefined {
  if (setPhrase.test(text)) return undefined;
  const words = plainWords.exec(text)?.[0].split(' ') ?? [];
  const end = words.findIndex((word, place) => functionWords.has(lowered(word)) && (place === 0 || word.length > 1));
  const run = end === -1 ? words : words.slice(0, end);
  const secret = run.join(' ');
  const [first, ...others] = run.map(lowered);
  if (!first || others.some((word) => units.has(word)) || remarkGoesOn.test(text.slice(secret.length)))
    return undefined;
  const isRemark =
    run.length < wordsOfPassphrase
      ? isDescription(first) || (!/\d/.test(secret) && others.some((word) => descriptions.has(word)))
      : isDescription(first) && (!descriptions.has(first) || others.some(isDescription));
  return isRemark ? undefined : secret;
}

function isDescription(word: string): boolean {
  return word
    .split('-')
    .some((part) => [descriptions, functionWords, units].some((list) => list.has(part)) || describingEnding.test(part));
}

function lowered(word: string): string {
  return word.toLowerCase().replaceAll('’', "'");
}
