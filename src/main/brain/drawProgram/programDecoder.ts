import { readJsonEscape } from './escapes';

const programValueOpening = /"program"\s*:\s*"/;

/** Decodes the `program` string out of a draw call's JSON while that grows, each character once. */
export class ProgramDecoder {
  private raw = '';
  private readIndex: number | null = null;
  private decoded = '';
  private isClosed = false;

  /** The program so far, or null while its value has not begun. */
  read(partialJSON: string): { program: string; isClosed: boolean } | null {
    if (this.readIndex === null || !continues(partialJSON, this.raw)) {
      const opening = programValueOpening.exec(partialJSON);
      this.readIndex = opening && opening.index + opening[0].length;
      this.decoded = '';
      this.isClosed = false;
    }
    if (this.readIndex === null) return null;

    this.raw = partialJSON;
    this.readIndex = this.decodeFrom(this.readIndex);
    return { program: this.decoded, isClosed: this.isClosed };
  }

  private decodeFrom(start: number): number {
    let index = start;
    while (!this.isClosed && index < this.raw.length) {
      const character = this.raw.charAt(index);
      const piece = character === '\\' ? readJsonEscape(this.raw, index) : { text: character, end: index + 1 };
      if (!piece) break;
      if (character === '"') this.isClosed = true;
      else this.decoded += piece.text;
      index = piece.end;
    }
    return index;
  }
}

/** `text.startsWith(earlier)`, which V8 runs a character at a time; comparing a slice is many times faster. */
export function continues(text: string, earlier: string): boolean {
  return text.slice(0, earlier.length) === earlier;
}
