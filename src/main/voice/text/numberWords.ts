/**
 * Spells digits as English words, either as an amount or digit by digit. Amounts are split by
 * scale into groups below one thousand, and the same word tables serve both ways as well as the
 * check for number words.
 */
const ones = [
  ...['zero', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine'],
  ...['ten', 'eleven', 'twelve', 'thirteen', 'fourteen', 'fifteen', 'sixteen', 'seventeen', 'eighteen', 'nineteen'],
];
/**
 * The two empty entries keep each index equal to its tens digit, as values below 20 come from
 * `ones`.
 */
const tens = ['', '', 'twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety'];
/**
 * Largest first, because `integerInWords` passes only the remainder on to the next scale.
 */
const scales = [
  { size: 1_000_000_000, word: 'billion' },
  { size: 1_000_000, word: 'million' },
  { size: 1_000, word: 'thousand' },
];
/**
 * Twelve digits reach at most 999 billion, so the count before "billion" still fits
 * `belowThousandInWords`.
 */
const maximumAmountDigits = 12;

function belowThousandInWords(value: number): string {
  const hundreds = Math.floor(value / 100);
  const rest = value % 100;
  const parts: (string | undefined)[] = hundreds > 0 ? [ones[hundreds], 'hundred'] : [];
  if (rest >= 20) parts.push(`${tens[Math.floor(rest / 10)]}${rest % 10 > 0 ? `-${ones[rest % 10]}` : ''}`);
  else if (rest > 0 || hundreds === 0) parts.push(ones[rest]);
  return parts.join(' ');
}

export function integerInWords(value: number): string {
  const parts: string[] = [];
  let remaining = value;
  for (const { size, word } of scales) {
    if (remaining >= size) parts.push(belowThousandInWords(Math.floor(remaining / size)), word);
    remaining %= size;
  }
  // Zero gives "zero", while 1000 leaves nothing over and stays "one thousand".
  if (remaining > 0 || parts.length === 0) parts.push(belowThousandInWords(remaining));
  return parts.join(' ');
}

export function isNumberWord(word: string): boolean {
  const lowerCase = word.toLowerCase();
  return [...ones, ...tens, 'hundred', ...scales.map((scale) => scale.word)].includes(lowerCase);
}

function digitsInWords(digits: string): string {
  return [...digits].map((digit) => ones[Number(digit)]).join(' ');
}

/** Digits that look like a code ("007", a card number) are read one by one, all others as an amount. */
export function numberInWords(digits: string, fraction?: string): string {
  const isCodeLike = /^0\d/.test(digits) || digits.length > maximumAmountDigits;
  const whole = isCodeLike ? digitsInWords(digits) : integerInWords(Number(digits));
  return fraction ? `${whole} point ${digitsInWords(fraction)}` : whole;
}
