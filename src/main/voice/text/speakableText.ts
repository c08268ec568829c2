import { integerInWords, numberInWords } from './numberWords';
import { applyReadings, type Reading } from './readings';

const spokenSymbols: Reading[] = [
  [/×/g, ' times '],
  [/÷/g, ' divided by '],
  [/≠/g, ' is not equal to '],
  [/≈/g, ' is about '],
  [/≤/g, ' is at most '],
  [/≥/g, ' is at least '],
  [/(?<![=!<>])=(?!=)/g, ' equals '],
  [/−/g, ' minus '],
  [/√/g, ' the square root of '],
  [/²/g, ' squared'],
  [/³/g, ' cubed'],
  [/π/g, 'pi'],
  [/(?<=\d) *\+ *(?=\d)/g, ' plus '],
];

const scale = String.raw`(?:hundred|thousand|[mb]illion|trillion)\b`;
const figure = String.raw`\d+(?:(?:[.,'’]|\s(?=\d{3}\b))\d+)*`;
const range = `${figure}(?:[-–]${figure})?`;

/** The voice does better with these whole than with a half in words. */
const leftAsWritten = [
  String.raw`(?:(?!\$)\p{Sc} ?|\$ )${range}`,
  String.raw`${range} ?\p{Sc}(?! ?\d)`,
  String.raw`\$${figure}(?:[-–]${figure}|(?:[-–]| to | or | and )\$?${figure} ${scale}| (?:k|m|bn|mil)\b)`,
  String.raw`(?:\d+:\d\d[-–]\d+(?::\d\d)?|\d+[-–]\d+(?::\d\d|[ap]m\b|%))`,
].join('|');

// Times, versions and ordinals stay as written. So do the digits of "1/2", "x^2" and "50%", which `spokenFormOf` reads.
const standaloneNumber = String.raw`(?<![\w.,:$^])(\$)?(?<!\d/)(\d{1,3}(?:,\d{3})+|\d+)(?:\.(\d+))?(?![\w:%]|[.,/]\d)`;
const numberPattern = new RegExp(`${leftAsWritten}|${standaloneNumber}((?:[ -]${scale})*)`, 'giu');

function dollarsInWords(digits: string, fraction: string | undefined, scales: string): string {
  if (scales || (fraction && fraction.length !== 2)) return `${numberInWords(digits, fraction)}${scales} dollars`;
  const cents = Number(fraction ?? 0);
  const dollars = `${numberInWords(digits)} ${digits === '1' ? 'dollar' : 'dollars'}`;
  return cents > 0 ? `${dollars} ${integerInWords(cents)}` : dollars;
}

/** Turns numbers, dollar amounts and the symbols that are always mathematics into English words. */
export function speakableText(text: string): string {
  return applyReadings(text, spokenSymbols).replace(
    numberPattern,
    (written, dollarSign?: string, whole?: string, fraction?: string, scales = '') => {
      if (!whole) return written;
      const digits = whole.replaceAll(',', '');
      return dollarSign ? dollarsInWords(digits, fraction, scales) : numberInWords(digits, fraction) + scales;
    },
  );
}
