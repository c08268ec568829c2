/*
 * Reads a say call from program text that may still be growing, and tells whether its line can be
 * spoken at once. The call is walked from bracket to argument to closing bracket, and each step
 * that fails decides between 'computed' and 'incomplete'.
 */
import { type Decoded, readLiteralEscape } from './escapes';

type SayCall = { kind: 'literal'; text: string; codeStart: number } | { kind: 'computed' | 'incomplete' };

const quotes = new Set('\'"`');
const whitespace = /\s*/y;
const statementEnd = /[ \t]*;?/y;

/** Reads the say call at `start`. Only a lone string literal can be spoken before the program runs. */
export function readSayCall(source: string, start: number): SayCall {
  // Text that stops here may still turn into a literal call; any other character settles that it
  // will not.
  const notLiteral = (position: number): SayCall => ({ kind: position < source.length ? 'computed' : 'incomplete' });

  const opening = skip(whitespace, source, start + 'say'.length);
  if (source[opening] !== '(') return notLiteral(opening);
  const argument = skip(whitespace, source, opening + 1);
  if (!quotes.has(source.charAt(argument))) return notLiteral(argument);

  const literal = readStringLiteral(source, argument);
  if (literal === null) return { kind: 'incomplete' };
  if (literal === 'computed') return { kind: 'computed' };

  const closing = skip(whitespace, source, literal.end);
  if (source[closing] !== ')') return notLiteral(closing);
  // For `say("hi") ;box()` the closing bracket is at 8, and skipping " ;" puts `codeStart` at 11,
  // where `box()` begins.
  return { kind: 'literal', text: literal.text, codeStart: skip(statementEnd, source, closing + 1) };
}

/** "computed" for a template with a substitution; null for a literal that does not end. */
function readStringLiteral(source: string, start: number): Decoded | 'computed' | null {
  const quote = source[start];
  const isTemplate = quote === '`';
  let text = '';
  let index = start + 1;
  while (index < source.length) {
    const character = source.charAt(index);
    if (character === quote) return { text, end: index + 1 };
    if (isTemplate && source.startsWith('${', index)) return 'computed';
    // Only a template may span lines. A line break after a backslash does not get here, because
    // `readLiteralEscape` consumes both.
    if (!isTemplate && character === '\n') return null;

    const piece = character === '\\' ? readLiteralEscape(source, index) : { text: character, end: index + 1 };
    if (!piece) return null;
    text += piece.text;
    index = piece.end;
  }
  return null;
}

/**
 * The patterns are sticky, so they match exactly at `lastIndex`; it is shared state and must be
 * set before every test.
 */
function skip(pattern: RegExp, source: string, start: number): number {
  pattern.lastIndex = start;
  return pattern.test(source) ? pattern.lastIndex : start;
}
