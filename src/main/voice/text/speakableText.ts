import { integerInWords, numberInWords } from './numberWords';
import { applyReadings, type Reading } from './readings';
import { collapseSpaces } from './voiceMarkup';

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
  [/(?<=\d) *\* *(?=\d)/g, ' times '],
];

// Times, versions and ordinals stay as written. So do the digits of "1/2", "x^2" and "50%", which `spokenFormOf` reads.
const standaloneNumberPattern = /(?<![\w.,:$^])(\$)?(?<!\d\/)(\d{1,3}(?:,\d{3})+|\d+)(?:\.(\d+))?(?![\w:%]|[.,/]\d)/g;

/** An ending whose reading depends on what comes next: a number or a sum, a lone "$", or the first half of "==". */
const undecidedTailPattern = /(?:\$?\d(?:[\d,./]|(?<=\d) *[+*] *(?=\d))*[\s+*×÷=−]*|\$|=+)$/;

function dollarsInWords(digits: string, fraction: string | undefined): string {
  if (fraction?.length !== 2) return `${numberInWords(digits, fraction)} dollars`;
  const cents = Number(fraction);
  return `${numberInWords(digits)} dollars${cents > 0 ? ` ${integerInWords(cents)}` : ''}`;
}

function speakableText(text: string): string {
  return applyReadings(text, spokenSymbols).replace(
    standaloneNumberPattern,
    (_number, dollarSign: string | undefined, whole: string, fraction: string | undefined) =>
      (dollarSign ? dollarsInWords : numberInWords)(whole.replaceAll(',', ''), fraction),
  );
}

/** Turns numbers and symbols into words as a reply streams in. The reading is the same wherever the stream is cut. */
export class SpeakableTextStream {
  private heldTail = '';
  private lastWrittenCharacter = '';
  private isAfterSpace = false;

  push(textDelta: string): string {
    const text = this.heldTail + textDelta;
    const tailStart = undecidedTailPattern.exec(text)?.index ?? text.length;
    this.heldTail = text.slice(tailStart);
    return this.release(text.slice(0, tailStart));
  }

  flush(): string {
    const words = this.release(this.heldTail);
    this.reset();
    return words;
  }

  reset(): void {
    this.heldTail = '';
    this.lastWrittenCharacter = '';
    this.isAfterSpace = false;
  }

  private release(text: string): string {
    if (text === '') return '';
    // The character before decides whether a number or "=" stands alone, so it is read along and then cut off again.
    const before = this.lastWrittenCharacter;
    const words = collapseSpaces(speakableText(before + text).slice(speakableText(before).length));
    const released = this.isAfterSpace ? words.replace(/^ /, '') : words;
    this.lastWrittenCharacter = text.slice(-1);
    this.isAfterSpace = words.endsWith(' ');
    return released;
  }
}
