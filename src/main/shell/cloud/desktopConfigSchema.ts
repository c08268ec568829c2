/*
 * Reads the cloud's configuration so that damage stays as small as possible. The leniency is
 * applied at each level: an odd flag costs only itself, while a section that is no object is lost
 * as a whole. The same schema serves the network answer and the cached file.
 */
import { absentUnless, textIfAny } from '@common/fieldSchemas';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import { speechProviderIds } from '@common/voice/voices';
import { z } from 'zod';

// A member that is null or of another type counts as absent, so that one odd value does not cost the rest.
const section = <Shape extends z.ZodRawShape>(shape: Shape) => absentUnless(z.object(shape));
const flag = absentUnless(z.boolean());
const amount = absentUnless(z.number());

/**
 * The outermost object is not wrapped, so an answer that is no object at all still fails. In
 * `available` the list is wrapped and not its items, so a single entry that is no text drops the
 * whole list.
 */
export const desktopConfigSchema: z.ZodType<DesktopConfig> = z.object({
  featureFlags: section({
    portalSummon: flag,
    computerUse: flag,
    dreaming: flag,
    cloudTranscription: flag,
    backgroundAgents: flag,
  }),
  agents: section({
    enabled: flag,
    defaultMaxRuntimeMinutes: amount,
    webSearchUnits: amount,
    webFetchUnits: amount,
    maxSearchesPerRequest: amount,
    maxFetchesPerRequest: amount,
  }),
  integrations: section({ available: absentUnless(z.array(z.string())) }),
  meetings: section({ enabled: flag, isConfigured: flag, maxRecordingMinutes: amount }),
  voice: section({
    defaultProvider: absentUnless(z.enum(speechProviderIds)),
    liveStreaming: flag,
    fingerprint: textIfAny,
  }),
  byok: section({ anthropicModel: textIfAny, openaiModel: textIfAny, allowAnthropic: flag, allowOpenAI: flag }),
  brain: section({ spokenThinking: textIfAny }),
  defaults: section({ askBeforeActing: flag, showCaptions: flag }),
  announcement: textIfAny,
  minimumAppVersion: textIfAny,
  latestAppVersion: textIfAny,
  downloadUrl: textIfAny,
});
