import type { BrainAsk } from '../brainAsk';

export interface ScreenItem {
  /** Such as "#12". */
  ref: string;
  /** Only a control has one. */
  role?: string;
  text: string;
}

/** The items of the screen map that came with the turn. */
export function screenItemsOf({ context }: BrainAsk): ScreenItem[] {
  const lines = context.matchAll(/^(#\d+) (?:([^"\n]+) )?"(.*)" at -?\d+,-?\d+/gm);
  return [...lines].map(([, ref = '', role, text = '']) => ({ ref, role, text }));
}

function wordsOf(text: string): string[] {
  return text.toLowerCase().match(/[\p{L}\d]{3,}/gu) ?? [];
}

/** The item that `words` most nearly name; a control wins over plain text. */
export function findScreenItem(ask: BrainAsk, words = ask.userText): ScreenItem | undefined {
  const named = new Set(wordsOf(words));
  const scored = screenItemsOf(ask).map((item) => {
    const own = wordsOf(item.text);
    return { item, share: own.filter((word) => named.has(word)).length / own.length };
  });
  return scored
    .filter(({ share }) => share >= 0.5)
    .sort((a, b) => b.share - a.share || Number(Boolean(b.item.role)) - Number(Boolean(a.item.role)))[0]?.item;
}
