/*
 * Answers greetings and thanks with fixed lines, and other spoken turns by pointing at the screen.
 * pointOrExplain goes from the most exact target to the least: the item the user named, then a
 * labelled control or the first item, then the middle of the image. With no point_at tool or
 * nothing to aim at, only the scripted line is spoken.
 */
import type { BrainAsk } from '../brainAsk';
import { type BrainReply, toolCall } from '../replyParts';
import type { ScriptedAnswer } from '../scriptedAnswer';
import { findScreenItem, type ScreenItem, screenItemsOf } from './screenItems';

const maximumLabelLength = 40;
const scriptedLine = 'this is the demo, so my answers are scripted.';

export const smallTalk: ScriptedAnswer[] = [
  {
    when: /^(hi|hello|hey)\b[\s\w,]{0,10}[.!]?$|who are you|what can you do/i,
    rounds: [`i'm pavu. ${scriptedLine} ask me where something is on your screen, or what i can draw.`],
  },
  { when: /^thank(s| you)\b/i, rounds: ['any time.'] },
];

export const pointAtSomething: ScriptedAnswer = { when: (ask) => !ask.purpose, rounds: [pointOrExplain] };

function pointOrExplain(ask: BrainAsk): BrainReply {
  if (!ask.toolNames.includes('point_at')) return scriptedLine;

  const named = findScreenItem(ask);
  if (named) return [`${named.text.toLowerCase()} is right here.`, pointAt(named)];

  const items = screenItemsOf(ask);
  const example = items.find(({ role, text }) => role && text) ?? items[0];
  if (example) return [`${scriptedLine} i can still point: here's ${example.text.toLowerCase()}.`, pointAt(example)];

  const [, width, height] = /image dimensions: (\d+)x(\d+)/.exec(ask.context) ?? [];
  if (!width) return scriptedLine;
  // An image of 1440x900 gives 720, 450. These are image coordinates, while a screen item is
  // pointed at by its ref.
  const middle = { x: Number(width) / 2, y: Number(height) / 2, label: 'the middle' };
  return [`${scriptedLine} i can still point: here's the middle of your screen.`, toolCall('point_at', middle)];
}

function pointAt({ ref, text }: ScreenItem) {
  const label = text.slice(0, maximumLabelLength);
  return toolCall('point_at', { ref, label, target: label });
}
