/*
 * Shows a text block and folds it when it is long; once opened, it has no way back to the folded
 * view.
 */
import { useState } from 'react';

const foldedOutputLines = 8;
/** A button that hides fewer lines than this would save no room. */
const minimumHiddenLines = 3;

export function FoldedOutput({ text }: { text: string }) {
  const [isWhole, setIsWhole] = useState(false);
  const lines = text.split(/\r?\n/);
  // Folding starts at 8 + 3 = 11 lines: ten are shown in full, while eleven become eight and a
  // button. A line break at the end counts as one more, empty line.
  const isFolded = !isWhole && lines.length >= foldedOutputLines + minimumHiddenLines;

  return (
    <div className="mt-1.5 overflow-clip rounded-xl border border-white/6 bg-black/35 text-[11px] text-pavu-text-secondary">
      <pre className="wrap-anywhere max-h-65 select-text overflow-y-auto whitespace-pre-wrap px-3 py-2 leading-[17px]">
        {isFolded ? lines.slice(0, foldedOutputLines).join('\n') : text}
      </pre>
      {isFolded && (
        <button
          type="button"
          onClick={() => setIsWhole(true)}
          className="h-7 w-full border-white/6 border-t font-medium -outline-offset-2 transition-colors hover:bg-white/5 hover:text-pavu-text-primary"
        >
          Show all {lines.length} lines
        </button>
      )}
    </div>
  );
}
