import type { Readable } from 'node:stream';
import { StringDecoder } from 'node:string_decoder';

const maximumOutputCharacters = 16_000;
const maximumCapturedBytes = 4_000_000;

/** The login shell's complaints about the user's start-up files have nothing to do with the command. */
const startUpComplaint = /^\/Users\/.*\.(?:zprofile|zshrc|zlogin|zshenv).*\n/gm;

/** A command's standard output and standard error as one text, in the order in which they arrive. */
export class CommandOutput {
  private text = '';
  private byteCount = 0;

  constructor(private readonly onOverflow: () => void) {}

  follow(stream: Readable | null): void {
    // A character can be split between two pieces of one stream.
    const decoder = new StringDecoder('utf8');
    stream?.on('data', (piece: Buffer) => {
      if (this.hasOverflowed) return;
      this.byteCount += piece.length;
      if (!this.hasOverflowed) {
        this.text += decoder.write(piece);
        return;
      }
      this.addLine('… (output limit reached, command stopped)');
      this.onOverflow();
    });
  }

  addLine(line: string): void {
    this.text += `\n${line}`;
  }

  toString(): string {
    return trimOutput(this.text.replace(startUpComplaint, '').trim());
  }

  private get hasOverflowed(): boolean {
    return this.byteCount > maximumCapturedBytes;
  }
}

function trimOutput(text: string): string {
  const excess = text.length - maximumOutputCharacters;
  if (excess <= 0) return text;
  const half = maximumOutputCharacters / 2;
  return `${text.slice(0, half)}\n… (${excess} characters cut) …\n${text.slice(-half)}`;
}
