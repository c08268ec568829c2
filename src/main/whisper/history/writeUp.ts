/*
 * Has a language model write up one session, in a single request, and reads the result out of the
 * JSON in its reply. `summarize` pairs a system prompt chosen by lens with a plain-text rendering
 * of the transcript and the replies, then checks the answer field by field. A missing client, a
 * failed request or a reply without usable JSON rejects, and `emptyWriteUp` gives callers the same
 * shape without content under a status they pick.
 */
import { minuteMs } from '@common/durations';
import { validItems } from '@common/fieldSchemas';
import { outermostBraces, tryParseJson } from '@common/json';
import { collapseWhitespace, cutTo } from '@common/text';
import type { WhisperReply, WhisperSession, WhisperSessionDetail } from '@common/whisper/whisperSession';
import { type WhisperLens, whisperLensLabels } from '@common/whisper/whisperSettings';
import { completeText, type ModelClient } from '@main/brain/modelClient';
import { timeoutSignal } from '@main/shell/timing';
import { z } from 'zod';
import { formatTranscriptLine } from '../listening/callBlock';
import writeUpPrompt from '../prompts/writeUp.md?raw';

const maxTokens = 900;
const writeUpTimeoutMs = minuteMs;
const transcriptCharacters = 24_000;
/**
 * The prompt and the newline count too, so fewer than twenty whispers of the full 300 characters
 * fit.
 */
const whispersCharacters = 6000;
const charactersPerWhisper = 300;

const interviewCoaching =
  'two or three sentences for the user on how the interview went: what landed and what to tighten. mention the talk ratio when it tells something.';

export type WriteUp = Pick<WhisperSession, 'title' | 'status' | 'summary' | 'questionsAsked' | 'tasks' | 'coaching'>;

const wording = z.string().trim().min(1);

/**
 * A missing, blank or non-string value becomes null here, so one bad field doesn't cost the whole
 * answer.
 */
function textUpTo(length: number) {
  return wording
    .transform((text): string | null => cutTo(text, length))
    .nullable()
    .catch(null);
}

function listUpTo(length: number) {
  return validItems(wording).transform((items) => items.slice(0, length));
}

const answerSchema = z.object({
  title: textUpTo(80),
  summary: textUpTo(1200),
  questions_asked: listUpTo(20),
  tasks: listUpTo(10),
  coaching: textUpTo(800),
});

/** Has the brain write a session up. Fails when it cannot be asked, or answers with no JSON. */
export async function summarize(
  session: WhisperSessionDetail,
  client: ModelClient | null,
  signal: AbortSignal,
): Promise<WriteUp> {
  if (!client) throw new Error('no brain is set up');
  const reply = await completeText(client, {
    system: systemTextFor(session.lens),
    userText: describeSession(session),
    maxTokens,
    signal: timeoutSignal(writeUpTimeoutMs, signal),
  });
  // `data` is undefined when the parsed value doesn't fit the schema, and the next line turns that
  // into the error.
  const answer = answerSchema.safeParse(tryParseJson(outermostBraces(reply) ?? '')).data;
  if (!answer) throw new Error('no json in the summary');
  const { title, summary, questions_asked: questionsAsked, tasks, coaching } = answer;
  // The session keeps its own title when the model gives none that is usable.
  return { title: title ?? session.title, status: 'ready', summary, questionsAsked, tasks, coaching };
}

export function emptyWriteUp(title: string, status: WriteUp['status']): WriteUp {
  return { title, status, summary: null, questionsAsked: [], tasks: [], coaching: null };
}

/**
 * The coaching line is glued straight onto the prompt text, so it stands on a line of its own only
 * if that text ends in a newline.
 */
function systemTextFor(lens: WhisperLens): string {
  return `${writeUpPrompt}- "coaching": ${lens === 'interview' ? interviewCoaching : 'null.'}`;
}

function describeSession({ lens, durationSeconds, transcript, replies }: WhisperSessionDetail): string {
  return [
    `lens: ${whisperLensLabels[lens]}`,
    `duration: ${Math.round(durationSeconds / 60)} min`,
    '',
    'transcript:',
    endOf(transcript.map(formatTranscriptLine), transcriptCharacters) || '(none)',
    '',
    'what pavu whispered:',
    endOf(replies.map(formatWhisperLine), whispersCharacters) || '(nothing)',
  ].join('\n');
}

/**
 * Keeps the tail, because the end of a call matters more than its start here: of 30,000 transcript
 * characters the first 6000 go, and the first line left may begin mid-word.
 */
function endOf(lines: string[], length: number): string {
  return cutTo(lines.join('\n').slice(-length), length);
}

function formatWhisperLine({ prompt, text }: WhisperReply): string {
  return `- (${prompt}) ${cutTo(collapseWhitespace(text), charactersPerWhisper)}`;
}
