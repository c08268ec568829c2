import { z } from 'zod';

export const morningBriefSettingsSchema = z.object({
  isEnabled: z.boolean(),
  /** Local time of day, "HH:MM". */
  time: z.string().regex(/^([01]\d|2[0-3]):[0-5]\d$/),
  days: z.enum(['weekdays', 'everyday']),
});
export type MorningBriefSettings = z.infer<typeof morningBriefSettingsSchema>;

export const defaultMorningBriefSettings: MorningBriefSettings = { isEnabled: true, time: '09:00', days: 'weekdays' };

export interface MorningBriefState {
  settings: MorningBriefSettings;
  /** Local date, "YYYY-MM-DD". */
  lastBriefDate: string | null;
  /** At least one connected app can feed the brief. */
  hasSources: boolean;
}

export const emptyMorningBriefState: MorningBriefState = {
  settings: defaultMorningBriefSettings,
  lastBriefDate: null,
  hasSources: false,
};
