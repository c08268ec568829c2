/*
 * Covers both sides of a spark: the turns of the spark itself, known by its tools and played from
 * the sample scripts, and the user's turns that start, steer, stop or ask about one. The spark's
 * own entries come first, so a task that reads like a user's command is still played as spark
 * work. Most commands go through useTool, which adds the second round that speaks a refusal.
 */
import { capitalize, truncate } from '@common/text';
import type { BrainAsk } from '../brainAsk';
import { type BrainReply, toolCall } from '../replyParts';
import type { ReplyScript, ScriptedAnswer } from '../scriptedAnswer';
import { sampleBrief } from './sampleBrief';
import { sampleSpark } from './sampleSpark';

const titleLength = 60;
const sendPattern = /\b(?:send|start|have|get) a spark (?:to |on )?(.{8,}?)[.!]?$/i;
const replyPattern = /^tell (?:it|the spark)[,:]? (.+)/i;
const followUpPattern =
  /what did (?:it|the spark) find|^(?:compare the top two|which one would you pick|tell me more about it)/i;

/** Told by its tools, since a request made with the user's own key names no purpose. */
const isSpark = ({ toolNames }: BrainAsk) => toolNames.includes('report_progress');

export const sparkAnswers: ScriptedAnswer[] = [
  { when: (ask) => isSpark(ask) && ask.userText.includes("Prepare the user's brief"), rounds: sampleBrief },
  { when: isSpark, rounds: sampleSpark },
  { when: /^\(your spark/, rounds: [tellNews] },
  {
    // The user's words need not match sendPattern at this step, and sendSpark then takes all of
    // them as the task.
    when: ({ context }) => context.includes("the tour's sparks step"),
    rounds: useTool(sendSpark),
  },
  { when: sendPattern, rounds: useTool(sendSpark) },
  { when: /\bbrief me\b/i, rounds: useTool(["i'll pull it together.", toolCall('start_daily_brief')]) },
  {
    when: replyPattern,
    rounds: useTool(({ userText }) => [
      "i'll pass it on.",
      toolCall('reply_to_spark', { text: replyPattern.exec(userText)?.[1] }),
    ]),
  },
  { when: /\bstop (?:the|my|all|all the) sparks?\b/i, rounds: useTool(stopSparks) },
  { when: /^open the (?:full )?report/i, rounds: useTool(toolCall('open_spark_result', { file: 'md' }), "it's open.") },
  { when: followUpPattern, rounds: [toolCall('spark_details'), tellResult] },
];

/** A refusal is passed on in its own first sentence. A hand-off that worked gets no second round to confirm it in. */
function useTool(call: ReplyScript, confirmation: BrainReply = []): ReplyScript[] {
  // "Couldn't start. Try later." is spoken as "couldn't start.", and the s flag lets the cut run
  // over line breaks. The default confirmation is an empty reply.
  return [
    call,
    ({ toolResults: [result] }) => (result?.isError ? result.text.replace(/\. .*/s, '.').toLowerCase() : confirmation),
  ];
}

function sendSpark({ userText }: BrainAsk): BrainReply {
  // "send a spark to compare desks" gives the task "Compare desks". Only the title is shortened;
  // the task goes out whole.
  const task = capitalize(sendPattern.exec(userText)?.[1] ?? userText);
  return ['a spark is on it.', toolCall('start_background_agent', { title: truncate(task, titleLength), task })];
}

function stopSparks({ userText }: BrainAsk): BrainReply {
  // "stop the sparks" and "stop all sparks" stop them all, while "stop the spark" stops the
  // latest.
  return ['okay.', toolCall('stop_spark', { spark: /\b(?:all|sparks)\b/i.test(userText) ? 'all' : 'latest' })];
}

function tellNews({ userText }: BrainAsk): BrainReply {
  // One notice can tell of several sparks, and each gets its own line. A scout that just finished
  // with "Found four." is spoken as "your scout is done. found four."
  const news = userText.matchAll(/your spark, the (.+?) on .+?\], (just finished|needs an answer): "(.*?)"/g);
  const lines = Array.from(
    news,
    ([, role, what, words]) => `your ${role} ${what === 'just finished' ? 'is done.' : 'has a question:'} ${words}`,
  );
  if (userText.includes("it's on their screen")) lines.push("it's on your screen.");
  return lines.join(' ').toLowerCase();
}

function tellResult({ toolResults: [details] }: BrainAsk): BrainReply {
  // Reads the first line that starts with "result: ", and falls back when the details are missing
  // or hold no such line.
  return /^result: (.+)/m.exec(details?.text ?? '')?.[1]?.toLowerCase() ?? "there's no result yet.";
}
