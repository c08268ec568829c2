import { readSayCall } from './sayCall';
import { findTopLevelSays } from './topLevelSays';

/** One spoken line of a drawing program, and the code that draws while it is heard. */
export type DrawBeat = {
  /** 0 for the code before the first top-level say call, k for the k-th call and the code after it. */
  index: number;
  /** Null for beat 0, and for a line that the program computes. */
  say: string | null;
  code: string;
  /** Nothing more can join the code. */
  isComplete: boolean;
};

export function splitProgram(source: string, isFinal: boolean): DrawBeat[] {
  const starts = [0, ...findTopLevelSays(source)];
  return starts.map((start, index) => {
    const text = source.slice(start, starts[index + 1]);
    const isComplete = isFinal || index < starts.length - 1;
    if (index === 0) return { index, say: null, code: text, isComplete };

    const call = readSayCall(text, 0);
    if (call.kind === 'literal') return { index, say: call.text.trim(), code: text.slice(call.codeStart), isComplete };
    // A call that cannot be read here stays in the code, and speaks from the sandbox.
    return { index, say: null, code: call.kind === 'computed' || isComplete ? text : '', isComplete };
  });
}
