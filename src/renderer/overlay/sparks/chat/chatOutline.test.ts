/*
 * Checks how a timeline becomes a chat outline, who had the last word, and the wording of the live
 * line and the stop card. The helpers build short timelines, outlineOf runs them through
 * outlineChat, and shapeOf boils a thread down to a string that fits in a table. Since outlineChat
 * calls buildThread, the folding rules are tested through it.
 */
import type { AgentTimelineContent } from '@common/sparks/agentDetail';
import type { AgentStatus } from '@common/sparks/agentsState';
import { sparkSummary } from '@dev/testing/samples/sparkSummary';
import { progress, sparkTimeline, step } from '@dev/testing/samples/sparkTimeline';
import { expect, test } from 'vitest';
import { hasSparkSpokenLast, type ThreadEntry } from './buildThread';
import { liveLineText, outlineChat, stopExplanation } from './chatOutline';

const says = (kind: 'task' | 'user' | 'assistant' | 'summary', text = '…') => ({ kind, text });
const notice = (text: string) => ({ kind: 'notice', tone: 'error', text }) as const;
const question = (answer: string | null) => ({ kind: 'question', question: 'Which?', answer }) as const;

/**
 * Without a statusDetail the stop reason falls back on the status label, as the "Failed" case
 * below relies on.
 */
function outlineOf(status: AgentStatus, contents: AgentTimelineContent[], statusDetail: string | null = null) {
  const summary = { ...sparkSummary('a', status), statusDetail };
  return outlineChat({ summary, timeline: sparkTimeline(...contents) });
}

/** "spark:2" is a spark's line with two items folded under it. */
function shapeOf(thread: ThreadEntry[]): string {
  // User and notice entries have no how, so they appear without a count.
  return thread.map((entry) => ('how' in entry ? `${entry.kind}:${entry.how.length}` : entry.kind)).join(' ');
}

// In the first case the task leaves no entry, the title and the step fold under the message
// (spark:2), the next step under the question (question:1), and nothing is left for the summary.
// In the third, "a" is dropped when the user speaks because no step came with it, while "b"
// survives at the very end. In the last, the step moves to liveSteps, so only spark:0 stays
// settled.
test.each<[string, AgentStatus, AgentTimelineContent[], string]>([
  [
    'steps fold under the message that follows them',
    'done',
    [says('task'), progress('a'), step(), says('assistant'), step(), question('Red'), says('summary')],
    'spark:2 question:1 summary:0',
  ],
  [
    'steps before the user speaks stand alone',
    'done',
    [step(), says('user'), step(), notice('x')],
    'steps:1 user steps:1 notice',
  ],
  [
    'a title with no step shows only at the very end',
    'stopped',
    [progress('a'), says('user'), progress('b')],
    'user steps:1',
  ],
  ['the open question leaves the thread, its steps stay', 'needs_you', [step(), question(null)], 'steps:1'],
  ['a question that a stop cut off stays', 'stopped', [step(), question(null)], 'question:1'],
  ['the last steps of a working spark are live', 'working', [says('assistant'), step()], 'spark:0'],
])('%s', (_name, status, contents, shape) => {
  expect(shapeOf(outlineOf(status, contents).settledThread)).toBe(shape);
});

test('the stop card takes the notices that repeat it, and leaves an earlier failure', () => {
  const stop = notice('Stopped by you.');
  // The same notice stands before and after the failure, and both copies go. The reason has 15
  // characters, fewer than the 20 that are compared, so all of it has to match.
  const { stopReason, settledThread } = outlineOf('stopped', [stop, notice('No credit left'), stop], 'Stopped by you.');
  expect(stopReason).toBe('Stopped by you.');
  expect(settledThread).toMatchObject([{ item: { text: 'No credit left' } }]);
  expect(outlineOf('failed', []).stopReason).toBe('Failed');
});

test('only a finished spark leads with a result, and it is the latest', () => {
  const contents = [says('summary', 'first'), says('user'), says('summary', 'second')];
  // Both summaries are in the timeline, and the later one wins. The working spark below has the
  // same two and still gets no result.
  expect(outlineOf('done', contents).resultText).toBe('second');
  expect(outlineOf('working', contents).resultText).toBeUndefined();
});

test('an answer gives the word to the user, and a notice to nobody', () => {
  const spokeLast = (hadSpoken: boolean, ...contents: AgentTimelineContent[]) =>
    hasSparkSpokenLast(outlineOf('done', contents).settledThread, hadSpoken);
  // The answer outweighs the true that was passed in, because the flag counts only when no entry
  // but notices is present.
  expect(spokeLast(true, question('Red'))).toBe(false);
  expect(spokeLast(false, says('assistant'), notice('x'))).toBe(true);
  // With nothing but a notice, the flag comes back unchanged.
  expect([spokeLast(true, notice('x')), spokeLast(false, notice('x'))]).toEqual([true, false]);
});

test.each([
  ['Reading…', 'Reading…'],
  ['Reading...', 'Reading…'],
  [null, 'Sorting…'],
])('the live line for the step %s is "%s"', (currentStep, text) => {
  // With no current step the newest title, "Sorting", is used, even though a step follows it.
  // Trailing dots in either form are replaced, so the line ends in a single ellipsis.
  const liveSteps = sparkTimeline(progress('Finding'), progress('Sorting'), step());
  expect(liveLineText({ ...sparkSummary('a'), currentStep }, liveSteps)).toBe(text);
});

test.each([
  ['Pavu restarted', "Pavu restarted. Resume and I'll pick up where I left off."],
  ['Stopped by you.', "Stopped by you. Resume and I'll pick up where I left off."],
  ['Out of time. Resume to give it more.', 'Out of time. Resume to give it more.'],
])('"%s" invites to resume once', (reason, explanation) => {
  // The first reason gains a full stop before the advice is added, the second keeps its own, and
  // the third already contains ". Resume to " and stays as it is.
  expect(stopExplanation(reason)).toBe(explanation);
});
