/*
 * Keeps and recalls facts in conversation, and also serves two turns whose reply is JSON instead
 * of speech: an empty object for background turns that start with "# now", and the write-up of a
 * demonstrated task. Facts and log entries are read from the context by patterns tied to line
 * starts, so they depend on its layout.
 */
import { capitalize } from '@common/text';
import type { BrainAsk } from '../brainAsk';
import { toolCall } from '../replyParts';
import type { ScriptedAnswer } from '../scriptedAnswer';

const rememberPattern = /^(?:please )?remember that (.{3,400})$/i;

export const memoryAnswers: ScriptedAnswer[] = [
  { when: ({ context }) => context.startsWith('<demonstration>'), rounds: [writeDownDemonstration] },
  { when: ({ purpose, userText }) => purpose === 'background' && userText.startsWith('# now'), rounds: ['{}'] },
  {
    when: rememberPattern,
    rounds: [
      ({ userText }) => toolCall('remember', { statement: capitalize(rememberPattern.exec(userText)?.[1] ?? '') }),
      ({ toolResults }) =>
        toolResults.some(({ isError }) => isError) ? "i couldn't keep that." : "got it, i'll remember that.",
    ],
  },
  { when: /^what do you (remember|know) about/i, rounds: [tellFirstFact] },
];

function tellFirstFact({ context }: BrainAsk): string {
  // Only the first fact under the heading is read, because the pattern needs the heading on the
  // line just before it.
  const statement = /^relevant facts:\n- \[\w+\] (.+)$/m.exec(context)?.[1];
  return statement ? `this is what i have: ${statement.toLowerCase()}` : "i don't have anything on that yet.";
}

/** With no model to make sense of it, each action of the log becomes a step. */
function writeDownDemonstration({ context }: BrainAsk): string {
  const title = /^the user called it: "(.+)"$/m.exec(context)?.[1]?.toLowerCase() ?? 'the thing i showed you';
  // "09:15 double-click Save [button]" becomes "double-click Save", since the match stops at a
  // semicolon or bracket. Lines that begin with "switched to" are not steps; the first of them
  // names the app.
  const actions = Array.from(
    context.matchAll(/^\d\d:\d\d ((?:\S*click|typed|pressed|scrolled) [^;[\n]*)/gm),
    ([, action]) => action?.trim(),
  );
  return JSON.stringify({
    title,
    app: /^\d\d:\d\d switched to (.+)$/m.exec(context)?.[1] ?? null,
    steps: actions.map((action, index) => `${index + 1}. ${action}`).join('\n'),
  });
}
