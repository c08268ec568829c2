import { z } from 'zod';
import type { IntegrationId } from '../integrations/integrationCatalog';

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

const briefSourceIds = ['slack', 'google-calendar', 'outlook', 'gmail', 'whatsapp', 'linear', 'github'] as const;
export type BriefSourceId = (typeof briefSourceIds)[number];

/** Those of the apps that can feed the brief, in the order in which it reads them. */
export function briefSourcesAmong(usableIds: readonly IntegrationId[]): BriefSourceId[] {
  return briefSourceIds.filter((id) => usableIds.includes(id));
}
