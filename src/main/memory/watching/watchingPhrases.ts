import { maximumTitleCharacters } from './compiledProcedure';

const howIDoIt = 'how i do (?:this|it|that)';
const trigger = `watch (?:this|me|${howIDoIt})|(?:let me|i'?ll) show you(?: ${howIDoIt})?`;
// The trigger has to end with its word, or "watch meetings" would start recording keys.
const endOfWord = "(?![\\p{L}\\p{N}'’])";
const watchThisPattern = new RegExp(
  `^(?:(?:hey|hi|ok|okay) )?(?:pavu[,.!]? +)?(?:${trigger})${endOfWord}[,.!:]?(.*)$`,
  'isu',
);
const watchTitlePattern = /^(?:this is|it'?s|that's|(?:i )?call (?:this|it)) +(?:how i +)?(.+?)[.!]?$/is;

const wholeUtterance = (phrases: string) =>
  new RegExp(`^(?:(?:(?:hey|ok|okay) )?pavu[,.!]? +)?(?:${phrases})[.!?]*$`, 'i');

export const stopWatchingPattern = wholeUtterance(
  "that(?:'s| is) it|that's all|(?:all|i'?m|i am) done|finished|stop watching|you can stop(?: watching| now)?|end of (?:the )?demo(?:nstration)?",
);

export const cancelWatchingPattern = wholeUtterance(
  "never ?mind|forget (?:it|that|this)|cancel(?: that| this| watching)?|scrap (?:that|this)|don'?t save (?:that|this|it)",
);

interface WatchRequest {
  title: string | null;
  firstNarration: string | null;
}

/** What follows "watch this" either names the task or already tells of its first step. */
export function matchWatchRequest(text: string): WatchRequest | null {
  const remainder = watchThisPattern.exec(text.trim())?.[1]?.trim();
  if (remainder === undefined) return null;
  const title = watchTitlePattern.exec(remainder)?.[1]?.trim().slice(0, maximumTitleCharacters);
  return title ? { title, firstNarration: null } : { title: null, firstNarration: remainder || null };
}
