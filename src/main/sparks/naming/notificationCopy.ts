import { cutTo, uncapitalize } from '@common/text';

const maximumSentenceLength = 220;
const cutSentenceLength = 217;
const maximumHeadlineLength = 90;

const reportVerb =
  /^(?:found|made|compared|wrote|built|put|collected|picked|checked|listed|pulled|gathered|ranked|summari[sz]ed|drafted|got|rounded up|shortlisted|mapped|sorted|planned|tracked down|dug up|turned up)\b/i;
const innerCapital = /^\p{L}\p{Ll}*\p{Lu}/u;

type NotificationKind = 'done' | 'needs-you' | 'failed';

export function firstSentenceOf(text: string): string {
  const trimmed = text.trim();
  const sentence = trimmed.match(/^.*?[.!?](?=\s|$)/s)?.[0] ?? trimmed;
  return sentence.length > maximumSentenceLength ? `${cutTo(sentence, cutSentenceLength)}…` : sentence;
}

/** A result that reads as a report ("I found 5 grinders.") becomes the title itself. */
export function notificationCopyFor(
  kind: NotificationKind,
  role: string,
  task: string,
  firstSentence: string | null = null,
): { title: string; body: string | null } {
  const subject = `Your ${phraseForSpark(role, task)}`;
  if (kind === 'needs-you') return { title: `${subject} has a question`, body: null };
  if (kind === 'failed') return { title: `${subject} couldn't finish`, body: null };

  const report = (firstSentence ?? '').trim().replace(/^I (?=\w)/, '');
  if (report.length > maximumHeadlineLength || !reportVerb.test(report)) {
    return { title: `${subject} is done`, body: firstSentence || null };
  }
  return { title: `${subject} ${uncapitalize(report).replace(/[.!]+$/, '')}`, body: 'Open it to see everything.' };
}

/** A spark's name inside a sentence: in lower case, unless it begins with a name or an abbreviation. */
function phraseForSpark(title: string, task: string): string {
  const name = title.trim().replace(/[.!?]+$/, '');
  const [firstWord = ''] = name.split(/\s/, 1);
  return innerCapital.test(firstWord) || isProperNoun(firstWord, task) ? name : uncapitalize(name);
}

/** The task writes the word with its capital in the middle of a sentence. */
function isProperNoun(word: string, task: string): boolean {
  if (!/^\p{Lu}./u.test(word)) return false;
  const letters = word.replace(/[^\p{L}\p{N}]/gu, '');
  return new RegExp(String.raw`[^.!?\n]\s${letters}(?![\p{L}\p{N}_])`, 'u').test(task);
}
