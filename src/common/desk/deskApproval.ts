import { z } from 'zod';
import { absentUnless, textIfAny, textOrNull } from '../fieldSchemas';

const deskQuestionSchema = z.object({
  questionId: z.string(),
  header: textIfAny,
  question: z.string(),
  multiSelect: z.boolean().default(false),
  options: z.array(z.object({ label: z.string(), description: textIfAny })).default([]),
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
});
export type DeskApproval = z.infer<typeof deskApprovalSchema>;

export const deskDecisions = ['allow-once', 'allow-always', 'deny', 'answer'] as const;
export type DeskDecision = (typeof deskDecisions)[number];

/** For each question's id, the labels chosen or the user's own words. */
export type DeskAnswers = Record<string, string[]>;
