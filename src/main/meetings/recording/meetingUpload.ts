import { z } from 'zod';

export const minimumRecordingSeconds = 5;

/** What is known of a recording besides its sound. Times are milliseconds since the epoch. */
export const uploadRecordSchema = z.object({
  mimeType: z.string(),
  durationSeconds: z.number(),
  /** The spans, in seconds from the start, in which the user's microphone carried speech. */
  micActivity: z.array(z.tuple([z.number(), z.number()])),
  isSystemAudioCaptured: z.boolean(),
  startedAt: z.number(),
  endedAt: z.number(),
  keepAudio: z.boolean(),
  title: z.string().nullable(),
  keyterms: z.array(z.string()),
});

export type MeetingUpload = z.infer<typeof uploadRecordSchema> & { filePath: string };

export type RecordedMeeting = Omit<MeetingUpload, 'keepAudio' | 'title' | 'keyterms'>;

export const unsentRecordSchema = uploadRecordSchema.extend({
  userId: z.string().nullable(),
  /** It was still running when this was written: only its file tells how long it became. */
  isUnfinished: z.boolean().optional(),
});

/** A recording that the cloud has not taken yet, with the account that it is for. */
export type UnsentRecording = MeetingUpload & z.infer<typeof unsentRecordSchema>;
