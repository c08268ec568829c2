import { escapeRegExp } from '@common/text';

const wordCharacter = String.raw`[\p{L}\p{N}_]`;
/** The word being written, with the white space and the separator before it. */
const unfinishedTail = /[,;:]?\s+\S*$/;

/**
 * A streaming filter that lets the user's nickname through at most once, and removes every other use with the
 * commas and spaces around it. What comes out does not depend on where the input was cut.
 */
export class NicknameLimiter {
  usedThisTurn = false;
  private readonly pattern: RegExp;
  private buffer = '';
  private lastEmittedChar = '';

  constructor(
    nickname: string,
    private readonly isAllowedThisTurn: boolean,
  ) {
    // "sam's file" and "james' file" speak of the user rather than to them, and make no sense without the name.
    const possessive = /s$/i.test(nickname) ? `['’]` : String.raw`['’]\p{L}`;
    const name = `(?<!${wordCharacter})${escapeRegExp(nickname)}(?!${wordCharacter}|${possessive})`;
    this.pattern = new RegExp(String.raw`(,\s*|\s+)?${name}(\s*,\s*)?`, 'giu');
  }

  /** The text that may be released now, possibly none. */
  push(delta: string): string {
    this.buffer += delta;
    let end = Math.max(0, this.buffer.search(unfinishedTail));
    // A name is judged together with the comma that may yet follow it.
    for (const match of [...this.buffer.matchAll(this.pattern)].reverse()) {
      if (match.index < end && match.index + match[0].length >= end) end = match.index;
    }
    return this.release(end);
  }

  flush(): string {
    return this.release(this.buffer.length);
  }

  private release(end: number): string {
    const text = this.buffer.slice(0, end);
    this.buffer = this.buffer.slice(end);

    let released = '';
    let position = 0;
    for (const match of text.matchAll(this.pattern)) {
      released += this.emit(text.slice(position, match.index));
      released += this.emit(this.replacementFor(match));
      position = match.index + match[0].length;
    }
    return released + this.emit(text.slice(position));
  }

  private replacementFor([whole, leading, trailing]: RegExpExecArray): string {
    if (this.isAllowedThisTurn && !this.usedThisTurn) {
      this.usedThisTurn = true;
      return whole;
    }
    if (!leading || !trailing) return '';
    return /^[.!?:;]?$/.test(this.lastEmittedChar) ? ' ' : ', ';
  }

  private emit(text: string): string {
    const spaced = (this.lastEmittedChar + text).replace(/ {2,}/g, ' ').slice(this.lastEmittedChar.length);
    this.lastEmittedChar = spaced.at(-1) ?? this.lastEmittedChar;
    return spaced;
  }
}
