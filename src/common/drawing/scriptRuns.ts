export type ScriptLevel = 'base' | 'super' | 'sub';

export interface ScriptRun {
  text: string;
  level: ScriptLevel;
}

function scriptMap(scripts: string, bases: string): Map<string, string> {
  return new Map([...scripts].map((script, index) => [script, bases.charAt(index)]));
}

const superscripts = scriptMap('⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿⁱ', '0123456789+-=()ni');
const subscripts = scriptMap('₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₙᵢₐₑₒₓ', '0123456789+-=()niaeox');

const groupPattern = /^(?:\{([^}]*)\}|\(([^)]*)\))/;
const shortScriptPattern = /^[+\-−]?(?:\d+|[A-Za-z])/;
const numberPattern = /^[+\-−]?\d+/;
const loneLetterPattern = /(?:^|[^A-Za-z])[A-Za-z]$/;

/** Cuts `x^2`, `e^{x+1}`, `a_i` or `H₂O` into what stands on, above and below the line. */
export function scriptRuns(text: string): ScriptRun[] {
  const runs: ScriptRun[] = [];
  for (let index = 0; index < text.length; ) {
    const { length, ...piece } = pieceAt(text, index);
    const last = runs.at(-1);
    if (last?.level === piece.level) last.text += piece.text;
    else if (piece.text) runs.push(piece);
    index += length;
  }
  return runs;
}

/** `length` is how much of the text the piece takes up, markers included. */
function pieceAt(text: string, index: number): ScriptRun & { length: number } {
  const character = text.charAt(index);
  const raised = superscripts.get(character);
  if (raised) return { text: raised, level: 'super', length: 1 };
  const lowered = subscripts.get(character);
  if (lowered) return { text: lowered, level: 'sub', length: 1 };

  if (character === '^' || character === '_') {
    const rest = text.slice(index + 1);
    // The underscore of `a_i` lowers the letter; that of `file_name` is only an underscore.
    const takesLetter = character === '^' || loneLetterPattern.test(text.slice(0, index));
    const match = groupPattern.exec(rest) ?? (takesLetter ? shortScriptPattern : numberPattern).exec(rest);
    const level = character === '^' ? 'super' : 'sub';
    if (match) return { text: match[1] ?? match[2] ?? match[0], level, length: 1 + match[0].length };
  }
  return { text: character, level: 'base', length: 1 };
}
