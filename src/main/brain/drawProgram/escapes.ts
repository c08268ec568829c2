const jsonEscapes: Record<string, string> = { n: '\n', t: '\t', r: '\r', b: '\b', f: '\f' };
const maximumCodePoint = 0x10ffff;
const bracedCodePoint = /\\u\{([0-9a-f]{1,6})\}/iy;

/** Decoded text, and the position just after what it was read from. */
export type Decoded = { text: string; end: number };

/** The escape whose backslash is at `start`, or null while the rest of it has not arrived. */
export function readJsonEscape(source: string, start: number): Decoded | null {
  const letter = source[start + 1];
  if (letter === undefined) return null;
  if (letter === 'u') return readCodeUnit(source, start + 2, 4);
  return { text: jsonEscapes[letter] ?? letter, end: start + 2 };
}

/** Like `readJsonEscape`, with the forms that only a program's string literals have. */
export function readLiteralEscape(source: string, start: number): Decoded | null {
  const letter = source[start + 1];
  if (letter === '\n') return { text: '', end: start + 2 };
  if (letter === 'x') return readCodeUnit(source, start + 2, 2);

  bracedCodePoint.lastIndex = start;
  const digits = bracedCodePoint.exec(source)?.[1];
  if (!digits) return readJsonEscape(source, start);
  const codePoint = Math.min(Number.parseInt(digits, 16), maximumCodePoint);
  return { text: String.fromCodePoint(codePoint), end: bracedCodePoint.lastIndex };
}

function readCodeUnit(source: string, start: number, digitCount: number): Decoded | null {
  const end = start + digitCount;
  if (end > source.length) return null;
  const digits = /^[0-9a-f]+/i.exec(source.slice(start, end))?.[0] ?? '0';
  return { text: String.fromCharCode(Number.parseInt(digits, 16)), end };
}
