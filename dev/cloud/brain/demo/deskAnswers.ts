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
      ({ userText }) => toolCall('give_to_desk', { task: userText }),
      ({ toolResults: [result] }) => (result?.isError ? "my desk couldn't take that." : 'my desk is on it.'),
    ],
  },
];

function tellNews({ userText }: BrainAsk): string {
  const [, report, seen] = newsPattern.exec(userText) ?? [];
  const news = report?.replace(/\*\*| ?\[.*?\]\(.*?\)\.?/g, '') ?? `it spotted ${seen}.`;
  return `news from my desk: ${news.toLowerCase()}`;
}
