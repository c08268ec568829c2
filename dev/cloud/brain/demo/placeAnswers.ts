/*
 * Looks after the shopping list and the user's mail. In each answer the first round calls a tool
 * and the second turns the result into a spoken line. Mail goes through withGmail, which speaks a
 * hint to connect Gmail in place of the call when the system prompt doesn't show it as connected.
 */
import { tryParseJson } from '@common/json';
import { countOf } from '@common/text';
import { z } from 'zod';
import type { BrainAsk } from '../brainAsk';
import { type BrainReply, toolCall } from '../replyParts';
import type { ScriptedAnswer } from '../scriptedAnswer';

const addPattern = /\b(?:add|put) (.+?) (?:to|on) (?:my|the) (?:shopping|grocery) list/i;
const emailPattern = /^(?:please )?email maya(?: that| to say|:|,)? (.+)/i;
const connectFirst = "gmail isn't connected yet. click me, open the settings and connect it under integrations.";

const inbox = z.object({ messages: z.array(z.object({ sender: z.string(), subject: z.string() })) });

export const placeAnswers: ScriptedAnswer[] = [
  { when: addPattern, rounds: [addToShoppingList, unlessFailed("it's on the shopping list, in groceries.")] },
  {
    when: /what(?:['’]s| is) on (?:my|the) (?:shopping|grocery) list/i,
    rounds: [toolCall('show_place', { place: 'Groceries' }), readOutList],
  },
  {
    when: /\bmy inbox\b|\bany (?:new )?e?mails?\b/i,
    rounds: [(ask) => withGmail(ask, 'GMAIL_FETCH_EMAILS', {}), summarizeInbox],
  },
  { when: emailPattern, rounds: [emailMaya, unlessFailed('sent.', "okay, it didn't go out.")] },
];

function addToShoppingList({ userText }: BrainAsk): BrainReply {
  // "milk, eggs, and bread" gives three items. The longer alternative must come first, or the
  // split at ", " would leave "and bread".
  const add = addPattern.exec(userText)?.[1]?.split(/,? and |, /);
  return toolCall('update_list', { place: 'Groceries', new_place: true, list: 'Shopping', add });
}

function readOutList({ toolResults: [place] }: BrainAsk): BrainReply {
  // Only lines with an empty box are read, so ticked items are left out.
  const items = [...(place?.text ?? '').matchAll(/\[ \] (.+)/g)].map(([, item = '']) => item.toLowerCase());
  return items.length > 0 ? `${new Intl.ListFormat('en').format(items)}.` : 'there is nothing on it.';
}

function summarizeInbox({ toolResults: [result] }: BrainAsk): BrainReply {
  // Text that doesn't fit the schema leaves data undefined and is told as a failure, while an
  // empty messages array passes and is counted as zero.
  const messages = inbox.safeParse(tryParseJson(result?.text ?? '')).data?.messages;
  if (!messages) return "i couldn't read your mail.";
  // The sender loses everything from " <" on. The full stop is added only after a word character,
  // so "Lunch" becomes "Lunch." and "Lunch?" stays as it is.
  const lines = messages.map(
    ({ sender, subject }) => `${sender.replace(/ <.*/, '')} wrote: ${subject.replace(/\b$/, '.')}`,
  );
  return [`${countOf(messages.length, 'new email')}.`, ...lines].join(' ').toLowerCase();
}

function emailMaya(ask: BrainAsk): BrainReply {
  const body = emailPattern.exec(ask.userText)?.[1];
  return withGmail(ask, 'GMAIL_SEND_EMAIL', { recipient_email: 'maya@example.com', subject: 'A quick note', body });
}

function withGmail({ system }: BrainAsk, tool: string, input: object): BrainReply {
  // The match can't cross a line break, so Gmail has to be named on the same line as "has
  // connected".
  return /has connected [^\n]*Gmail/.test(system) ? toolCall(tool, input) : connectFirst;
}

/**
 * Builds a second round. One failed result among several is enough to choose the failed line.
 */
function unlessFailed(done: string, failed = "that didn't work."): (ask: BrainAsk) => string {
  return ({ toolResults }) => (toolResults.some(({ isError }) => isError) ? failed : done);
}
