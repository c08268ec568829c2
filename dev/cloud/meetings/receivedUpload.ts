/*
 * Reads the form sent with a recording and checks it against one strict schema, which turns its
 * text fields into numbers, booleans and parsed JSON.
 */
import { jsonText } from '@common/fieldSchemas';
import { z } from 'zod';
import { validate } from '../frame/replies';
import type { CloudContext } from '../frame/routeGroup';

const uploadForm = z.strictObject({
  audio: z.file().min(1),
  startedAt: z.iso.datetime(),
  endedAt: z.iso.datetime(),
  durationSeconds: z.string().regex(/^\d+$/).transform(Number),
  timeZone: z.string().min(1),
  micActivity: jsonText(z.array(z.tuple([z.number(), z.number()]))),
  isSystemAudioCaptured: z.stringbool(),
  keepAudio: z.stringbool(),
  title: z.string().min(1).optional(),
  keyterms: jsonText(z.array(z.string()).min(1)).optional(),
});

export type ReceivedUpload = z.infer<typeof uploadForm>;

export async function readUpload(context: CloudContext): Promise<ReceivedUpload> {
  // When a field name is repeated, Object.fromEntries keeps the last value, so two titles leave
  // the second.
  return validate(uploadForm, Object.fromEntries(await context.req.formData()));
}
