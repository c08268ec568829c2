/*
 * Describes the error report of a page and checks unknown values against it.
 */
import { z } from 'zod';

const rendererErrorReportSchema = z.object({
  /** The page's name. */
  window: z.string(),
  source: z.enum(['error', 'unhandledrejection']),
  name: z.string(),
  message: z.string(),
  stack: z.string().nullable(),
});
export type RendererErrorReport = z.infer<typeof rendererErrorReportSchema>;

export function isRendererErrorReport(value: unknown): value is RendererErrorReport {
  // `safeParse` reports a mismatch instead of throwing.
  return rendererErrorReportSchema.safeParse(value).success;
}
