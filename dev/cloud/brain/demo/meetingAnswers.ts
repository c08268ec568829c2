/*
 * Plays meeting notes, tasks and reminders by matching the user's words, or a bracketed notice
 * that arrives in their place. Handlers run the same patterns again to pull out titles and times,
 * so a pattern's groups and the code that reads them must change together. In answers with two
 * rounds, the first calls a tool and the second replies once it has come back.
 */
import { minuteMs } from '@common/durations';
import { capitalize } from '@common/text';
import type { BrainAsk } from '../brainAsk';
import { type BrainReply, toolCall } from '../replyParts';
import type { ScriptedAnswer } from '../scriptedAnswer';

const remindPattern = /\bremind me (?:in (a|one|\d+) minutes? )?to (.+?)(?: in (a|one|\d+) minutes?)?[.!]?$/i;
const searchPattern = /\bwhat did we (?:decide|say) about (?:the )?(.+?)\??$/i;
const notesReadyPattern = /^\(your meeting notes for "(.+?)" are ready\..*open tasks from it: (.+?)\. say in/s;
const reminderDuePattern = /^\(the user's reminder "(.+)" is due now/;

export const meetingAnswers: ScriptedAnswer[] = [
  { when: ({ userText }) => notesReadyPattern.test(userText), rounds: [tellOfNotes] },
  {
    when: ({ userText }) => reminderDuePattern.test(userText),
    rounds: [({ userText }) => `it's time to ${reminderDuePattern.exec(userText)?.[1]?.toLowerCase()}.`],
  },
  // After these three tools the brain is asked again only when they failed, so its word comes before the call.
  {
    when: /\bstop (?:taking |the |meeting )*notes\b/i,
    rounds: [["okay, i'm stopping.", toolCall('stop_meeting_notes')], repeatResult],
  },
  {
    when: /\b(?:start|take) (?:taking |meeting )*notes\b/i,
    rounds: [["i'm taking notes.", toolCall('start_meeting_notes')], repeatResult],
  },
  { when: remindPattern, rounds: [addTask, "that didn't work."] },
  {
    when: /\bmy tasks\b|\bwhat(?:['’]s| is) due\b/i,
    rounds: [toolCall('get_tasks', { range: 'today' }), readOutTasks],
  },
  {
    when: searchPattern,
    rounds: [
      ({ userText }) => toolCall('search_meetings', { query: searchPattern.exec(userText)?.[1] }),
      quoteFirstHit,
    ],
  },
];

function addTask({ userText }: BrainAsk): BrainReply {
  // The time may stand on either side of the task: "in 5 minutes to call sam" fills before, and
  // "to call sam in 5 minutes" fills after.
  const [, before, title = '', after] = remindPattern.exec(userText) ?? [];
  const minutes = before ?? after;
  // Number turns "a" and "one" into NaN, so both fall back to 1 minute. With no time in the
  // sentence, remindAt stays undefined.
  const remindAt = minutes && new Date(Date.now() + (Number(minutes) || 1) * minuteMs).toISOString();
  return ["i'm putting it on your list.", toolCall('add_task', { title: capitalize(title), remind_at: remindAt })];
}

function tellOfNotes({ userText }: BrainAsk): BrainReply {
  const [, title, tasks = 'none'] = notesReadyPattern.exec(userText) ?? [];
  // "send slides (due friday); book a room" loses its due note, is split at the semicolon and is
  // spoken as "you need to send slides and book a room".
  const toDo =
    tasks === 'none'
      ? 'nothing in them is for you'
      : `you need to ${inWords(tasks.replace(/ \(due .*?\)/g, '').split('; '))}`;
  return `the notes for ${title} are ready. ${toDo}.`.toLowerCase();
}

function readOutTasks({ toolResults: [result] }: BrainAsk): BrainReply {
  if (result?.isError) return "i couldn't read your tasks.";
  // A line such as "[t1] Call Sam (today)" yields "Call Sam". A missing result counts as empty
  // text, so it is reported as nothing due.
  const titles = [...(result?.text ?? '').matchAll(/^\[.+?\] (.+?) \(/gm)].map(([, title = '']) => title);
  return titles.length > 0 ? `today: ${inWords(titles)}.`.toLowerCase() : 'nothing is due today.';
}

function quoteFirstHit(ask: BrainAsk): BrainReply {
  // Without the m flag, only the start of the text can match, which is the first hit. "Budget
  // (Monday):\nWe cut travel" is spoken as "that came up in budget: we cut travel"; text in
  // another shape is repeated as it is.
  const [, title, snippet] = /^(.+) \(.+\):\n(.+)/.exec(ask.toolResults[0]?.text ?? '') ?? [];
  return snippet ? `that came up in ${title}: ${snippet}`.toLowerCase() : repeatResult(ask);
}

function repeatResult({ toolResults: [result] }: BrainAsk): BrainReply {
  return result?.text.toLowerCase() ?? '';
}

function inWords(items: string[]): string {
  return new Intl.ListFormat('en').format(items);
}
