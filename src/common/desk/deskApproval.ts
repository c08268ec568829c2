import { z } from 'zod';
import { absentUnless, falseUnlessTrue, textIfAny, textOrNull, validItems } from '../fieldSchemas';
import { isRecord } from '../json';

/** Every text of the Desk's overview is cut to this, which leaves room for a job's whole report. */
export const maximumOverviewTextLength = 10_000;

const deskQuestionSchema = z.object({
  questionId: z.string(),
  header: textIfAny,
  question: z.string(),
  multiSelect: falseUnlessTrue,
  options: validItems(z.object({ label: z.string(), description: textIfAny })),
});
export type DeskQuestion = z.infer<typeof deskQuestionSchema>;

const approvalFields = z.object({
  id: z.string(),
  taskId: z.string(),
  title: z.string(),
  summary: textOrNull,
  /** "question", or any other word for a permission. */
  kind: z.string(),
  hasScreenshot: z.boolean(),
  allowedDecisions: z.array(z.string()),
  /** What it wants to do. */
  facts: z.object({
    kind: textIfAny,
    site: textIfAny,
    element: textIfAny,
    action: textIfAny,
    typed: textIfAny,
    url: textIfAny,
    command: textIfAny,
    /** Written to follow the word "It". */
    reason: textIfAny,
    questions: absentUnless(z.array(deskQuestionSchema)),
  }),
  /** Something that it says was cut short or could not be read. It can then be refused, but not allowed. */
  isIncomplete: z.boolean().optional(),
});

/** A question, or a permission that the Desk needs before it acts. */
export const deskApprovalSchema = z.preprocess(
  (sent) => (isRecord(sent) ? { ...sent, isIncomplete: !canBeReadWhole(sent) } : sent),
  approvalFields,
);

/** A text that was cut is as long as the limit, or one less where it would have split an emoji. */
const wholeText = z
  .string()
  .refine((text) => text.length < maximumOverviewTextLength - 1)
  .nullish();

function canBeReadWhole({ title, summary, facts }: Record<string, unknown>): boolean {
  if (!isRecord(facts)) return false;
  const { questions, ...textFacts } = approvalFields.shape.facts.shape;
  const texts = [title, summary, ...Object.keys(textFacts).map((name) => facts[name])];
  const areQuestionsRead = questions.parse(facts.questions ?? []) !== undefined;
  return areQuestionsRead && texts.every((text) => wholeText.safeParse(text).success);
}

export type DeskApproval = z.infer<typeof deskApprovalSchema>;

export const incompleteApprovalNotice = "Part of this request can't be shown, so it can't be allowed.";

export const deskDecisions = ['allow-once', 'allow-always', 'deny', 'answer'] as const;
export type DeskDecision = (typeof deskDecisions)[number];

/** For each question's id, the labels chosen or the user's own words. */
export type DeskAnswers = Record<string, string[]>;
