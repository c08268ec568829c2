/*
 * Turns the way a request arrived into short notes for the brain: from the phone, from a
 * follow-up, or heard with low confidence. Several can apply at once, and a plain request yields
 * an empty list.
 */
import followUpPillHint from './followUpPillHint.md?raw';
import type { TurnRequest } from './turnRecord';

const lowHeardConfidence = 0.6;

const phoneRequestHint = `this request was sent from the user's phone, so they may not be at this computer. \
do it as if they had said it here: show or do it on screen yourself when that is what it asks, or start a spark for longer work.`;

function lowConfidenceHint(confidence: number): string {
  return `<heard confidence="${confidence.toFixed(2)}">
these words may be garbled (a wrong language, noise). when they do not read as a clear request, do not act on them \
and do not write a message or a reply from them: say in a few words what you heard, and ask.
</heard>`;
}

/** What the brain should know of how the request reached it. */
export function requestHints({ trigger, heardConfidence = null }: TurnRequest): string[] {
  const hints: string[] = [];
  if (trigger === 'phone') hints.push(phoneRequestHint);
  if (trigger === 'follow_up') hints.push(followUpPillHint.trim());
  // No score means no hint, and neither does exactly 0.6. A score of 0.598 does add one, though it
  // is printed as 0.60.
  if (heardConfidence !== null && heardConfidence < lowHeardConfidence) hints.push(lowConfidenceHint(heardConfidence));
  return hints;
}
