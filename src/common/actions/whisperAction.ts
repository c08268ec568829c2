/*
 * Checks the requests that run a whisper session, from its start and questions to its settings and
 * deletion. Lenses, formats and nudges come from shared lists, so a value added there is accepted
 * here too.
 */
import { z } from 'zod';
import { absentUnless, changesTo, falseUnlessTrue, nonBlankText, shortText } from '../fieldSchemas';
import { whisperNudges } from '../whisper/whisperSession';
import { whisperFormats, whisperLenses, whisperSettingsSchema } from '../whisper/whisperSettings';
import { action } from './action';

/**
 * The limit is inclusive: a text of 2000 characters passes and one of 2001 is refused.
 */
export const maximumWhisperAskLength = 2000;

/**
 * `startWhisper` can go without a lens, but `setWhisperLens` needs a listed one.
 */
export const whisperActionSchema = z.discriminatedUnion('type', [
  action('startWhisper', { lens: absentUnless(z.enum(whisperLenses)) }),
  action('stopWhisper'),
  action('whisperAsk', { text: nonBlankText.max(maximumWhisperAskLength) }),
  action('whisperNudge', { nudge: z.enum(whisperNudges) }),
  action('setWhisperLens', { lens: z.enum(whisperLenses) }),
  action('setWhisperFormat', { format: z.enum(whisperFormats) }),
  action('setWhisperPrep', { text: z.string() }),
  action('setWhisperPaused', { isPaused: falseUnlessTrue }),
  action('setWhisperSettings', { changes: changesTo(whisperSettingsSchema) }),
  action('setWhisperNotes', { enabled: falseUnlessTrue }),
  action('dismissWhisperReply'),
  action('dismissWhisperOffer'),
  action('dismissWhisperEndCard'),
  action('deleteWhisperSession', { sessionId: shortText }),
]);
export type WhisperAction = z.infer<typeof whisperActionSchema>;
