import { escapeRegExp } from '@common/text';
import { comma, isAddress, isUndecided } from './addressing';

const wordCharacter = String.raw`[\p{L}\p{N}_]`;
/** What goes with a name that is cut. The space after a finished sentence is not held, since the voice waits for it. */
const separator = String.raw`${comma}\s*|(?<=\p{L})\s+`;
const followingCommaPattern = new RegExp(String.raw`^\s*${comma}\s*`);
const rememberedLength = 40;

/**
 * A streaming filter that lets the user be addressed by their nickname at most once, and removes every other address
 * with its comma. The same word in any other use stays. What comes out does not depend on where the input was cut.
 */
export class NicknameLimiter {
  usedThisTurn = false;
  private readonly namePattern: RegExp;
  /** An ending that may yet grow into the name. */
  private readonly unfinishedPattern: RegExp;
  private buffer = '';
  private lastEmitted = '';

  constructor(
    nickname: string,
    private readonly isAllowedThisTurn: boolean,
  ) {
    const name = `(?<!${wordCharacter})${escapeRegExp(nickname)}(?!${wordCharacter})`;
    const beginnings = Array.from(nickname, (_, length) => escapeRegExp(nickname.slice(0, length))).join('|');
    this.namePattern = new RegExp(`(${separator})?${name}`, 'giu');
    this.unfinishedPattern = new RegExp(`(?:${separator}|(?<!${wordCharacter}))(?:${beginnings})$`, 'giu');
  }

  /** The text that may be released now, possibly none. */
  push(delta: string): string {
    this.buffer += delta;
    return this.release({ isFinal: false });
  }

  flush(): string {
    return this.release({ isFinal: true });
  }

  private release({ isFinal }: { isFinal: boolean }): string {
    let released = '';
    for (let match = this.find(this.namePattern); match; match = this.find(this.namePattern)) {
      const [whole, separator = ''] = match;
      released += this.emit(match.index - this.lastEmitted.length);
      const surroundings = { before: this.lastEmitted, separator, after: this.buffer.slice(whole.length) };
      if (!isFinal && isUndecided(surroundings)) return released;

      if (!isAddress(surroundings) || this.takeAllowance()) released += this.emit(whole.length);
      else if (separator) this.buffer = surroundings.after.replace(/^ +,/, ',');
      else this.buffer = surroundings.after.replace(followingCommaPattern, '');
    }
    const unfinished = isFinal ? null : this.find(this.unfinishedPattern);
    return released + this.emit(unfinished ? unfinished.index - this.lastEmitted.length : this.buffer.length);
  }

  /** Searches the buffer, with what went out before it in sight. */
  private find(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.lastEmitted.length;
    return pattern.exec(this.lastEmitted + this.buffer);
  }

  private takeAllowance(): boolean {
    if (!this.isAllowedThisTurn || this.usedThisTurn) return false;
    this.usedThisTurn = true;
    return true;
  }

  private emit(length: number): string {
    const text = (this.lastEmitted + this.buffer.slice(0, length)).replace(/ {2,}/g, ' ');
    const released = text.slice(this.lastEmitted.length);
    this.buffer = this.buffer.slice(length);
    this.lastEmitted = text.slice(-rememberedLength);
    return released;
  }
}
