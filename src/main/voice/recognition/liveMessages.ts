import { absentUnless, falseUnlessTrue } from '@common/fieldSchemas';
import { tryParseJson } from '@common/json';
import { z } from 'zod';

const liveTranscriptSchema = z.object({
  text: z.string().catch(''),
  /** These words will not change. */
  isFinal: falseUnlessTrue,
  /** The speaker has paused after them. */
  speechFinal: falseUnlessTrue,
  confidence: absentUnless(z.number()),
});

const serverMessageSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('started') }),
  liveTranscriptSchema.extend({ type: z.literal('transcript') }),
  z.object({ type: z.literal('utteranceEnd') }),
  z.object({ type: z.literal('done') }),
  z.object({
    type: z.literal('error'),
    code: z.string().catch('ERROR'),
    message: z.string().catch('The live recogniser failed'),
  }),
]);

export type LiveTranscript = z.infer<typeof liveTranscriptSchema>;
export type LiveServerMessage = z.infer<typeof serverMessageSchema>;

/** Undefined for whatever is not a message of the live recognizer. */
export function parseLiveServerMessage(text: string): LiveServerMessage | undefined {
  return serverMessageSchema.safeParse(tryParseJson(text)).data;
}
