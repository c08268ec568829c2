/*
 * Holds the logic of the approval form apart from its components: it turns an approval's facts
 * into labelled rows, and the user's clicks and words into answers. Drafts are never changed in
 * place; a toggle returns a new one, which makes the shared `emptyDraft` usable as a start for
 * every question.
 */
import type { DeskAnswers, DeskApproval, DeskQuestion } from '@common/desk/deskApproval';

/** What the user has given for one question so far. */
export interface AnswerDraft {
  /** In the order in which they were chosen. */
  picked: string[];
  ownWords: string;
}

export const emptyDraft: AnswerDraft = { picked: [], ownWords: '' };

const blankRunPattern = /[\s\u2800\p{Default_Ignorable_Code_Point}]+/gu;
const maximumBlankLength = 60;
const maximumBlankLines = 5;

/**
 * A Map finds only its own entries, so an action named like an inherited object property still
 * falls back to "Use".
 */
const actionWords = new Map([
  ['click', 'Click'],
  ['type', 'Type into'],
  ['fill', 'Fill'],
  ['press', 'Press a key on'],
]);

export function factRows({ facts }: Pick<DeskApproval, 'facts'>): { label: string; value: string }[] {
  const { site, action = '', element, typed, url, command, reason } = facts;
  // The order here is the order on screen; missing and empty values drop out below.
  return Object.entries({
    Site: site,
    'It will': element && `${actionWords.get(action) ?? 'Use'} ${element}`,
    Typing: typed && `“${typed}”`,
    Page: url,
    Command: command,
    'Why it asks': reason && `It ${reason}`,
  }).flatMap(([label, value]) => (value ? [{ label, value: withPaddingNamed(value) }] : []));
}

/** A long blank would pass for the end of the fact. */
function withPaddingNamed(text: string): string {
  return text.replace(blankRunPattern, (run) => {
    // Either limit is enough: 61 spaces are named for their length, and five line breaks because
    // they split into six parts.
    const isPadding = run.length > maximumBlankLength || run.split(/[\n\r\f\u2028\u2029]/).length > maximumBlankLines;
    return isPadding ? ` [${run.length} blank characters] ` : run;
  });
}

export function withOptionToggled({ multiSelect }: DeskQuestion, draft: AnswerDraft, label: string): AnswerDraft {
  // A second press takes the pick back, for single choice too.
  if (draft.picked.includes(label)) return { ...draft, picked: draft.picked.filter((other) => other !== label) };
  return { ...draft, picked: multiSelect ? [...draft.picked, label] : [label] };
}

/** Null until every question has an answer. */
export function answersOf(questions: DeskQuestion[], drafts: ReadonlyMap<string, AnswerDraft>): DeskAnswers | null {
  // A question without a draft counts as unanswered. An empty list of questions gives an empty
  // object and not null.
  const answers = questions.map(({ questionId, multiSelect }) => {
    const { picked, ownWords } = drafts.get(questionId) ?? emptyDraft;
    const own = ownWords.trim();
    return [questionId, own ? [...(multiSelect ? picked : []), own] : picked] as const;
  });
  return answers.every(([, answer]) => answer.length > 0) ? Object.fromEntries(answers) : null;
}
