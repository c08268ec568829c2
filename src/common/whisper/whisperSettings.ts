/*
 * Defines the choices for call kind and answer shape, and the settings built on them. The tuples
 * feed both the static types and the zod schema, so the two cannot drift apart.
 */
import { z } from 'zod';

/** The kind of call. */
export const whisperLenses = ['interview', 'sales', 'client', 'standup', 'custom'] as const;
export type WhisperLens = (typeof whisperLenses)[number];

/**
 * The Record type makes a lens without a label a compile error.
 */
export const whisperLensLabels: Record<WhisperLens, string> = {
  interview: 'Interview',
  sales: 'Sales',
  client: 'Client',
  standup: 'Standup',
  custom: 'Any call',
};

/** The shape of the answers. */
export const whisperFormats = ['line', 'bullets', 'script'] as const;
export type WhisperFormat = (typeof whisperFormats)[number];

export const whisperSettingsSchema = z.object({
  autoStartOnCall: z.boolean(),
  /** When a question of the other side gets an answer unasked. */
  autoSuggest: z.enum(['off', 'interview_sales', 'always']),
  defaultLens: z.enum(whisperLenses),
  defaultFormat: z.enum(whisperFormats),
  keepTranscripts: z.boolean(),
  isHotkeysEnabled: z.boolean(),
});
export type WhisperSettings = z.infer<typeof whisperSettingsSchema>;

export const defaultWhisperSettings: WhisperSettings = {
  autoStartOnCall: false,
  autoSuggest: 'interview_sales',
  defaultLens: 'custom',
  defaultFormat: 'bullets',
  keepTranscripts: false,
  isHotkeysEnabled: true,
};

/**
 * The lens of the call decides only under "interview_sales". With the default settings the lens is
 * "custom", so nothing is suggested until it changes to interview or sales.
 */
export function isAutoSuggestOn({ autoSuggest }: WhisperSettings, lens: WhisperLens): boolean {
  return autoSuggest === 'always' || (autoSuggest === 'interview_sales' && (lens === 'interview' || lens === 'sales'));
}
