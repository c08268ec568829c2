/*
 * Plays a spark's whole run without a model, one entry of steps per turn: progress reports, a
 * table, a question to the user, a report and the finish. Nothing is stored between calls, since
 * both the position and the user's answer are read back from ask.messages. Inserting or removing a
 * step therefore shifts what a conversation already under way gets next.
 */
import type { BrainAsk } from '../brainAsk';
import { type BrainReply, pause, toolCall } from '../replyParts';
import { play, type ReplyScript } from '../scriptedAnswer';

/** Long enough to watch it work. */
const stepPause = pause(400);

const headers = ['Desk', 'Price', 'Top', 'Warranty'];
/**
 * The finish summary and pickFor repeat facts from these rows, such as $319, $689 and the largest
 * top, so change them together.
 */
const desks = [
  ['Larch Rise', '$429', '140 × 70 cm bamboo', '10 years'],
  ['Northfield Duo', '$549', '160 × 80 cm oak', '15 years'],
  ['Tern Compact', '$319', '120 × 60 cm laminate', '5 years'],
  ['Halden Pro', '$689', '180 × 80 cm walnut', '15 years'],
];

const steps: ReplyScript[] = [
  [
    'This is the demo, so whatever the task, I compare a few made-up standing desks.',
    toolCall('report_progress', { step: 'Collecting desks and their prices', role: 'Shopping scout' }),
  ],
  toolCall('write_csv', { path: 'desks.csv', headers, rows: desks }),
  [
    toolCall('report_progress', { step: 'Sorting them by price' }),
    toolCall('run_command', { command: 'tail -n +2 desks.csv | sort -t, -k2' }),
  ],
  toolCall('ask_user', { question: 'What matters more to you, a low price or a large top?' }),
  toolCall('report_progress', { step: 'Writing up the comparison' }),
  (ask) => toolCall('write_file', { path: 'report.md', content: report(pickFor(ask)) }),
  (ask) =>
    toolCall('finish', {
      summary: `I compared four sample desks from $319 to $689. ${pickFor(ask)}`,
      artifacts: ['report.md', 'desks.csv'],
    }),
];

const followUp = toolCall('finish', { summary: 'The demo has no model behind it, so the comparison stays as it was.' });

/** Counts its replies over the whole conversation, so that it goes on where it was after a message or a resume. */
export function sampleSpark(ask: BrainAsk): BrainReply {
  // No reply yet plays steps[0]. After seven replies the index runs past the last step, and
  // followUp is given from then on.
  const replyCount = ask.messages.filter(({ role }) => role === 'assistant').length;
  return [stepPause, ...play(steps[replyCount] ?? followUp, ask)];
}

function pickFor({ messages }: BrainAsk): string {
  // The answer is found through the id of the first ask_user call, so results of other tools can't
  // be mistaken for it.
  const question = messages.flatMap(({ calls }) => calls).find(({ name }) => name === 'ask_user');
  const answer = messages.flatMap(({ results }) => results).find(({ id }) => id === question?.id);
  // "a large top" picks the Halden Pro. "a low price" picks the Tern Compact, and so does having
  // no answer. The report and the summary both call this, so they agree.
  return /\b(large|larger|big|bigger|top|size)\b/i.test(answer?.text ?? '')
    ? 'The Halden Pro has the largest top.'
    : 'The Tern Compact is the cheapest.';
}

function report(pick: string): string {
  // The row of dashes after the headers is what makes Markdown read these lines as a table.
  const table = [headers, headers.map(() => '---'), ...desks].map((cells) => `| ${cells.join(' | ')} |`);
  return ['# Standing desks', '', `Sample data from the demo. **${pick}**`, '', ...table, ''].join('\n');
}
