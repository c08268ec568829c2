import { isNumberWord } from './numberWords';

// "-", "<", ">" and "·" are punctuation as often as they are operators. What stands beside them tells which.

const spacedSignPattern = /(?<=[\w)\]²³°πθ∞])(?:\s+-\s*| *[<>·] *)(?=[\w([$√πθΔ∞])/g;
// Without spaces only single letters and digits subtract: "x-y", but not "e-mail".
const hyphenPattern = /(?<=\d|(?<![A-Za-z])[A-Za-z])-(?=\d|[A-Za-z](?![A-Za-z]))/g;
// After a number, as in "5 -10 minutes", the sign is as doubtful as any other.
const negativePattern = /(?<=^|[\s(=<>≤≥≠≈×÷])(?<![\d%] )-(?=\$?\.?\d|[a-z]\b|[(√])/g;

const lastTermPattern = /[^\s+=<>·×÷-]*$/;
const firstTermPattern = /^[^\s+=<>·×÷-]*/;
/** A time, date, version, ordinal, decade, foreign amount or contraction. */
const proseTermPattern = /\d:\d|\d([./])\d+\1\d|\d(?:[ap]m|st|nd|rd|th)\b|\d0s\b|(?!\$)\p{Sc}|\p{L}['’]\p{L}/iu;
const mathWordPattern = /^(?:(?:sin|cos|tan)h?|log|exp|sqrt|abs|xyz|abc|alpha|beta|theta|infinity|minus)$/i;
const shortWordPattern = /^(?:a[hmnst]|b[ey]|do|go|h[eim]|i[dfnst]|m[ey]|no|o[fhknr]|p[cm]|so|t[ov]|u[ps]|we)$/i;
const mathVerb = String.raw`(?:is|equals?|gives|makes|means|leaves|plus|minus|times|over|squared|cubed|divided)\b`;
const nextWordPattern = new RegExp(`^ (?!${mathVerb})[a-z]`, 'i');
const resultPattern = new RegExp(`^ ?(?:=|(?!is\\b)${mathVerb})`, 'i');
const equationPattern = /=[^,;]*$/;
const linkingWordPattern = /^ (?:and|or|then|so|when|if|where)\b/i;
const variablePattern = /^[xyzn]$/i;
/** A range is followed by what it counts, and these count nothing. */
const afterSumPattern = /^ (?:again|and|as|be(?:cause|comes)|can|comes|first|here|so|then|we|which|will|would|you)\b/i;
const conditionPattern = /\b(?:if|when|whenever|while|unless|because|since) $/i;
const labelPattern = /\b(?:at|step|option|plan|part|item|number|page|chapter|day|week|room|gate|tab|version) $/i;
const rangeOpeningPattern =
  /\b(?:from|between|pages|ages|takes|(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*) $/i;

interface Sides {
  left: string;
  right: string;
  /** What comes before the left term, and after the right one. */
  before: string;
  after: string;
}

function sidesOf(text: string, start: number, length: number): Sides {
  const [head, tail] = [text.slice(0, start), text.slice(start + length)];
  const left = lastTermPattern.exec(head)?.[0] ?? '';
  const right = firstTermPattern.exec(tail)?.[0] ?? '';
  return { left, right, before: head.slice(0, head.length - left.length), after: tail.slice(right.length) };
}

function isMathTerm(term: string): boolean {
  const isSymbol = (word: string) => word.length <= 2 && !shortWordPattern.test(word);
  const words = term.match(/[a-z]+/gi) ?? [];
  return (
    !proseTermPattern.test(term) &&
    words.every((word) => isSymbol(word) || mathWordPattern.test(word) || isNumberWord(word))
  );
}

function goesOnInWords({ right, after }: Sides): boolean {
  return /\w$/.test(right) && nextWordPattern.test(after);
}

/** As in "step 2 - a new tab opens", "gate b - 12 minutes", "this one - ten dollars" and "at 9 - 5 pm". */
function readsAsProse(sides: Sides): boolean {
  const { left, right, before, after } = sides;
  if (!goesOnInWords(sides) || linkingWordPattern.test(after)) return false;
  if (labelPattern.test(before)) return !variablePattern.test(left);
  const beginsPhrase = /^i$/i.test(right) || (/^a$/i.test(right) && !/^[a-z]$/i.test(left));
  return beginsPhrase || /^one$/i.test(left) || /^ [ap]m\b/i.test(after);
}

function standsBetweenTerms(sides: Sides): boolean {
  return isMathTerm(sides.left) && isMathTerm(sides.right) && !readsAsProse(sides);
}

function amountOf(term: string): number {
  return Number(/^\$?([\d,]+(?:\.\d+)?)°?[%.,!?]?$/.exec(term)?.[1]?.replaceAll(',', '') ?? Number.NaN);
}

/** As in "5 - 10 minutes", "june 3 - 5", "$5 - $10" and "1990 - 1995", but not "3 - 5 would be negative". */
function isRange(sides: Sides): boolean {
  const { left, right, before, after } = sides;
  if (!(amountOf(left) < amountOf(right)) || resultPattern.test(after) || equationPattern.test(before)) return false;
  const areYears = [left, right].every((term) => /^(?:1\d|20)\d\d\W?$/.test(term));
  const isCounted = /[$°]/.test(left) || (goesOnInWords(sides) && !afterSumPattern.test(after));
  return areYears || isCounted || rangeOpeningPattern.test(before);
}

/**
 * In "profit = revenue - cost", "revenue - cost = profit" and "5 apples - 2 apples = 3" the words are terms too. In
 * "sure - x = 5" the sign only leads up to the equation.
 */
function isInWordEquation(sign: string, sides: Sides): boolean {
  const { left, right, before, after } = sides;
  if (!/^[a-z]+$/i.test(left) || !/^\w+\W?$/.test(right)) return false;
  if (sign === '·') return `${before}${after}`.includes('=');
  if (equationPattern.test(before)) return !goesOnInWords(sides);
  if (/\d $/.test(before)) return /^\d/.test(right) && /^(?: [a-z]+)? ?=/i.test(after);
  return !isMathTerm(right) && /^(?: [-+] \w+)* ?= ?[a-z]+(?:[.,;!?]|\s*$)/i.test(after);
}

/** As in "x > limit", "if count > limit" and "price > 100", but not at the end of the path "view > zoom > 100%". */
function comparesWithWord({ left, right, before, after }: Sides): boolean {
  const isNumber = /^(?:minus|\$?\d[\d,.]*%?\W?)$/.test(right) && !/^-[a-z]/i.test(after);
  return variablePattern.test(left) || conditionPattern.test(before) || (isNumber && !/[a-z] > [a-z ]*$/i.test(before));
}

function spokenSign(written: string, sides: Sides): string {
  const sign = written.trim();
  const isMath = standsBetweenTerms(sides) || isInWordEquation(sign, sides);
  if (sign === '-') return isMath && !isRange(sides) ? ' minus ' : written;
  if (sign === '·') return isMath ? ' times ' : written;

  if (isMath || comparesWithWord(sides)) return sign === '<' ? ' is less than ' : ' is greater than ';
  // A voice would read the sign of "settings > privacy" out by itself.
  return sign === '>' ? ', ' : written;
}

/** For text whose numbers are still digits. */
export function sayDoubtfulSigns(text: string): string {
  const signed = text.replace(negativePattern, 'minus ');
  return signed.replace(spacedSignPattern, (written, offset: number) =>
    spokenSign(written, sidesOf(signed, offset, written.length)),
  );
}

/** For text whose plain numbers are words by now, so that "5-10" and "f-16" keep their hyphen. */
export function sayHyphens(text: string): string {
  return text.replace(hyphenPattern, (hyphen, offset: number) => {
    const sides = sidesOf(text, offset, hyphen.length);
    const isAmount = /\$/.test(sides.left) || sides.right.includes('%') || /^ ?\p{Sc}/u.test(sides.after);
    return isMathTerm(sides.left) && isMathTerm(sides.right) && !isAmount ? ' minus ' : hyphen;
  });
}
