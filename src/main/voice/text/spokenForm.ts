/*
 * Turns an English sentence into words by sending the text outside voice markup through a fixed
 * chain of replacements. Doubtful signs are settled first, then numbers and symbols, factorials,
 * powers, fractions, operators and hyphens, and finally percent signs and spacing. Each step
 * relies on what the earlier ones have replaced or left alone, so their order matters.
 */
import { collapseSpaces, mapOutsideVoiceMarkup } from '@common/voice/voiceMarkup';
import { sayDoubtfulSigns, sayHyphens } from './doubtfulSigns';
import { applyReadings, type Reading } from './readings';
import { speakableText } from './speakableText';

const symbolWords: Reading[] = [
  [/±/g, ' plus or minus '],
  [/\bsqrt *\(([^()]{1,40})\)/gi, ' the square root of $1 '],
  [/∞/g, ' infinity '],
  [/θ/g, ' theta '],
  [/Δ/g, ' delta '],
  [/Σ/g, ' the sum of '],
  [/∫/g, ' the integral of '],
  [/→/g, ' to '],
  [/°/g, ' degrees '],
  [/\bi\.e\./gi, ' that is '],
  [/\be\.g\./gi, ' for example '],
  [/\betc\./gi, ' et cetera '],
  [/\bvs\.?(?=\s)/gi, ' versus '],
  [/\s&\s/g, ' and '],
];

const fractionWords: Record<string, string> = {
  '1/2': 'one half',
  '1/3': 'one third',
  '2/3': 'two thirds',
  '1/4': 'one quarter',
  '3/4': 'three quarters',
  '24/7': 'twenty four seven',
};

// Each part keeps its decimals, or "1/2.5" would hold "one half".
const fractionPart = String.raw`(\d{1,3}(?:\.\d+)?)`;
/**
 * The lookarounds reject parts of longer forms, so "12/25/2026" and "1/2,000" stay as written.
 */
const fractionPattern = new RegExp(String.raw`(?<![\d/]|\d[.,])${fractionPart}/${fractionPart}(?![\d/]|[.,]\d)`, 'g');

const datePattern = /\b(?:on|due|until|since) \d\d?\/\d\d?$/i;
/**
 * After "since", "1/2 is" reads as a fraction, though "since 1/2" alone would be a date.
 */
const fractionGoesOnPattern = /^ (?:of|is|equals|plus|minus|times|and \d)\b/;

// A reading leaves its operands as they are, so it only has to see the one character of each that touches the operator.
const operand = String.raw`[\dA-Za-z)\]]`;
const afterOperand = `(?<=${operand})`;
const loneLetter = `(?<![A-Za-z'’])[A-Za-z]`;
/**
 * The colon keeps the mark in "3:45!" from being a factorial, and the apostrophe in `loneLetter`
 * does the same for "isn't!".
 */
const factorialOperand = String.raw`(?<![A-Za-z\d:])\d+|${loneLetter}|[)\]]`;

const factorialPattern = new RegExp(`(?<=${factorialOperand})!(?!!)`, 'g');
/**
 * A single "=" is already "equals" by now, so the word is looked for too.
 */
const mathAroundPattern = /[=×÷^√]|\b(?:factorial|equals?)\b/;
const continuesAsMathPattern = /^\s*(?:[=+\-×÷*/^)\]\d]|(?:is|equals?|means|gives|of)\b)/;
const endsSentencePattern = /^\s*[.,;:?!)A-Z]/;

function following(prefix: string, written: string, spoken: string): Reading {
  return [new RegExp(prefix + written, 'g'), spoken];
}

/**
 * The special cases come first, and their lookahead leaves "x^2.5" to the last, general reading.
 */
const powers: Reading[] = [
  following(afterOperand, String.raw`\^2(?!\w|\.\d)`, ' squared'),
  following(afterOperand, String.raw`\^3(?!\w|\.\d)`, ' cubed'),
  following(afterOperand, String.raw`\^\(([^()]{1,30})\)`, ' to the power of $1'),
  following(afterOperand, String.raw`\^(?=${operand})`, ' to the power of '),
];

/**
 * The spaces around the sign are part of the match, so "a+b" and "a + b" both give "a plus b".
 */
function operator(written: string, words: string): Reading {
  return following(afterOperand, String.raw` *${written} *(?=${operand}|-\d|[(\[])`, ` ${words} `);
}

const operators: Reading[] = [
  operator('==', 'is equal to'),
  operator('!=', 'is not equal to'),
  operator('<=', 'is less than or equal to'),
  operator('>=', 'is greater than or equal to'),
  operator('=', 'is equal to'),
  operator(String.raw`\+`, 'plus'),
];

/** An exclamation mark is a factorial only where the words around it are mathematics. */
function sayFactorials(text: string): string {
  const hasMathAround = mathAroundPattern.test(text);
  return text.replace(factorialPattern, (mark, offset: number) => {
    const rest = text.slice(offset + 1);
    // In "x!=y" the mark belongs to the operator.
    if (/^=(?!=)/.test(rest)) return mark;
    // In "n! is the product, so x! Then" the first mark goes on with "is" and counts, while the
    // second has no mathematics around it and stays.
    const isFactorial = continuesAsMathPattern.test(rest) || (hasMathAround && !endsSentencePattern.test(rest));
    return isFactorial ? ' factorial' : mark;
  });
}

function sayPowers(text: string): string {
  return applyReadings(text, powers);
}

function sayFractions(text: string): string {
  return text.replace(fractionPattern, (fraction, top: string, bottom: string, offset: number) => {
    const end = offset + fraction.length;
    const isDate =
      fraction !== '24/7' && datePattern.test(text.slice(0, end)) && !fractionGoesOnPattern.test(text.slice(end));
    return isDate ? fraction : (fractionWords[fraction] ?? `${top} over ${bottom}`);
  });
}

function sayOperators(text: string): string {
  return sayHyphens(applyReadings(text, operators));
}

function sayPlainSegment(text: string): string {
  // Signs go first because ranges are found by comparing digits. Once "5 - 10 minutes" were in
  // words, it would be read as a subtraction.
  const withSymbols = applyReadings(speakableText(sayDoubtfulSigns(text)), symbolWords);
  // Factorials precede powers because a "^" nearby is one of their clues.
  const withMath = sayOperators(sayFractions(sayPowers(sayFactorials(withSymbols))));
  const words = collapseSpaces(withMath.replace(/(?<=\d)\s*%/g, ' percent')).replace(/ ([,.;:?!])/g, '$1');
  // Only the trimmed part is replaced, which keeps the outer spaces that separate segments. The
  // function stops a "$" in the words from acting as a replacement pattern.
  return text.replace(text.trim(), () => words.trim());
}

/** Reads out the numbers, mathematics and abbreviations of a whole English sentence. Voice markup passes unchanged. */
export function spokenFormOf(text: string): string {
  return mapOutsideVoiceMarkup(text, sayPlainSegment);
}
