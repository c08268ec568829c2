import { countOf } from '@common/text';
import type { BrainAsk } from '../brainAsk';
import { toolCall } from '../replyParts';
import type { ReplyScript } from '../scriptedAnswer';

/** With no model to read the apps, the brief holds what its task already lists: tasks and places that are due. */
export const sampleBrief: ReplyScript[] = [
  (ask) => [
    toolCall('report_progress', { step: 'Gathering what is due today' }),
    toolCall('write_file', { path: 'brief.md', content: ['## Needs you', '', ...dueLines(ask), ''].join('\n') }),
  ],
  (ask) =>
    toolCall('finish', {
      summary: `Morning. This sample brief comes from your tasks and places, and has ${countOf(dueLines(ask).length, 'thing')} for you.`,
      artifacts: ['brief.md'],
    }),
];

function dueLines({ userText }: BrainAsk): string[] {
  return userText.match(/^- .+ \((?:overdue|due today|new since).*/gm) ?? [];
}
