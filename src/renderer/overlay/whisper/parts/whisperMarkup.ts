/**
 * Turns the text of a whisper into paragraph, list and code blocks, and splits text into plain and
 * bold pieces. parseWhisperBlocks goes line by line: it handles fences itself and hands each other
 * nonblank line to addProse, which extends the list at the end or starts a new block. Bold marks
 * stay in a block's text until splitBoldRuns is called on it.
 */
export type WhisperBlock =
  | { kind: 'paragraph'; text: string }
  | { kind: 'list'; items: string[] }
  | { kind: 'code'; language: string | null; lines: string[] };

/**
 * At most one word may follow the ticks, so "``` two words" is no fence. The same pattern opens
 * and closes, so a line like "```js" inside open code ends the block.
 */
const fencePattern = /^\s*```\s*([\w+#.-]*)\s*$/;
const bulletPattern = /^\s*[-•*]\s+/;
const boldRunPattern = /\*\*([^*]+)\*\*/;

/** The little markdown that a whisper may use. A fence left open still makes a block, so code shows as it streams. */
export function parseWhisperBlocks(text: string): WhisperBlock[] {
  const blocks: WhisperBlock[] = [];
  let openCode: string[] | null = null;
  for (const rawLine of text.split('\n')) {
    const fence = fencePattern.exec(rawLine);
    if (openCode) {
      if (fence) openCode = null;
      else openCode.push(rawLine);
    } else if (fence) {
      // The block and openCode share this one array. Lines pushed on later turns therefore land in
      // the block that is already in the result; a copy here would leave every code block empty.
      openCode = [];
      blocks.push({ kind: 'code', language: fence[1] || null, lines: openCode });
    } else if (rawLine.trim()) {
      addProse(blocks, rawLine.trimEnd());
    }
  }
  return blocks;
}

export function splitBoldRuns(text: string): { text: string; isBold: boolean }[] {
  // The capture group makes split keep the bold text, which puts it at the odd indexes: "a **b**
  // c" gives "a ", "b", " c". Text that starts with a bold run gets an empty plain piece first,
  // which keeps the count right.
  return text.split(boldRunPattern).map((piece, index) => ({ text: piece, isBold: index % 2 === 1 }));
}

function addProse(blocks: WhisperBlock[], line: string): void {
  const item = line.replace(bulletPattern, '');
  const last = blocks.at(-1);
  // An unchanged line had no bullet. The pattern wants a space after the mark, so "-no space" is a
  // paragraph. Blank lines never get here, so bullets with a gap between them still join one list.
  if (item === line) blocks.push({ kind: 'paragraph', text: line.trim() });
  else if (last?.kind === 'list') last.items.push(item);
  else blocks.push({ kind: 'list', items: [item] });
}
