/*
 * Defines the shapes of meetings, their speakers and their transcripts as schemas, and infers the
 * types from them, so that the runtime check and the compiler agree. The detail builds on the
 * plain meeting and adds what was made of it.
 */
import { z } from 'zod';
import { textOrNull } from '../fieldSchemas';
import { taskSchema } from './task';

const meetingSpeakerSchema = z.object({
  id: z.string(),
  label: z.string(),
  isUser: z.boolean(),
  /** A name that the cloud proposes for an unnamed voice. */
  suggestedName: textOrNull,
  sampleQuote: textOrNull,
});
export type MeetingSpeaker = z.infer<typeof meetingSpeakerSchema>;

/** Times are ISO texts. */
export const meetingSchema = z.object({
  id: z.string(),
  title: z.string(),
  status: z.enum(['processing', 'ready', 'failed']),
  startedAt: z.string(),
  endedAt: z.string(),
  durationSeconds: z.number(),
  openTaskCount: z.number(),
  speakers: z.array(meetingSpeakerSchema),
});
export type Meeting = z.infer<typeof meetingSchema>;

/**
 * One task that fails `taskSchema` fails the whole detail, but an unknown task source doesn't:
 * that schema reads it as "manual".
 */
export const meetingDetailSchema = meetingSchema.extend({
  summary: textOrNull,
  decisions: z.array(z.string()),
  tasks: z.array(taskSchema),
  failureReason: textOrNull,
});
export type MeetingDetail = z.infer<typeof meetingDetailSchema>;

export const transcriptSegmentSchema = z.object({ speakerId: z.string(), startSeconds: z.number(), text: z.string() });
export type TranscriptSegment = z.infer<typeof transcriptSegmentSchema>;

/**
 * Each bound can be left out on its own.
 */
export interface MeetingRange {
  from?: string;
  to?: string;
  limit?: number;
}
