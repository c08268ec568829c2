/*
 * Hands orders and table bookings to the desk, and reads out the desk's news when a bracketed
 * notice arrives as the user's text.
 */
import type { BrainAsk } from '../brainAsk';
import { toolCall } from '../replyParts';
import type { ScriptedAnswer } from '../scriptedAnswer';

const jobPattern = /^(?:please )?(?:(?:re)?order .*\b(?:coffee|beans)\b|book .*\btable\b)/i;
const newsPattern = /^\(your desk .*?(?:what it (?:reported|said): (.*)|what it saw: (.*?)\. its note)/;

export const deskAnswers: ScriptedAnswer[] = [
  { when: ({ userText }) => newsPattern.test(userText), rounds: [tellNews] },
  {
    when: jobPattern,
    rounds: [
      ({ userText }) => ['my desk is on it.', toolCall('give_to_desk', { task: userText })],
      // Asked for only when the hand-off failed.
      "my desk couldn't take that after all.",
    ],
  },
];

function tellNews({ userText }: BrainAsk): string {
  const [, report, seen] = newsPattern.exec(userText) ?? [];
  // A report and a sighting fill different groups, so a missing report means the desk saw
  // something. Markdown is stripped for speech: "**Done** [log](x)." becomes "Done".
  const news = report?.replace(/\*\*| ?\[.*?\]\(.*?\)\.?/g, '') ?? `it spotted ${seen}.`;
  return `news from my desk: ${news.toLowerCase()}`;
}
