import { z } from 'zod';
import { absentUnless, textOrNull } from '../fieldSchemas';

const optionalText = absentUnless(z.string());

const deskQuestionSchema = z.object({
  questionId: z.string(),
  header: optionalText,
  question: z.string(),
  multiSelect: z.boolean().default(false),
  options: z.array(z.object({ label: z.string(), description: optionalText })).default([]),
});
export type DeskQuestion = z.infer<typeof deskQuestionSchema>;

/** A question, or a permission that the Desk needs before it acts. */
export const deskApprovalSchema = z.object({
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
    kind: optionalText,
    site: optionalText,
    element: optionalText,
    action: optionalText,
    typed: optionalText,
    url: optionalText,
    command: optionalText,
    /** Written to follow the word "It". */
    reason: optionalText,
    questions: absentUnless(z.array(deskQuestionSchema)),
  }),
});
export type DeskApproval = z.infer<typeof deskApprovalSchema>;

export const deskDecisions = ['allow-once', 'allow-always', 'deny', 'answer'] as const;
export type DeskDecision = (typeof deskDecisions)[number];

/** For each question's id, the labels chosen or the user's own words. */
export type DeskAnswers = Record<string, string[]>;
