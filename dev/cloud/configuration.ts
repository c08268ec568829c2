/*
 * Serves the desktop app its configuration, which starts from one of two fixed sets, depending on
 * the way the cloud runs, and is then kept in the store under the user's id.
 */
import { integrationIds } from '@common/integrations/integrationCatalog';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import type { CloudWay, UserState } from './frame/cloudStore';
import { reply } from './frame/replies';
import type { RouteGroup } from './frame/routeGroup';

/**
 * Both ways point to this same object, so a shallow copy of a configuration would still share it.
 */
const ownKeysAllowed = { allowAnthropic: true, allowOpenAI: true };

const configurations: Record<CloudWay, DesktopConfig> = {
  // What only the real service can do is switched off.
  personal: {
    featureFlags: { cloudTranscription: false },
    integrations: { available: [] },
    // Tasks and reminders come with meetings; no recording is taken.
    meetings: { enabled: true, isConfigured: true, maxRecordingMinutes: 0 },
    voice: { defaultProvider: 'kokoro', liveStreaming: false },
    byok: ownKeysAllowed,
  },
  demo: {
    integrations: { available: [...integrationIds] },
    meetings: { enabled: true, isConfigured: true, maxRecordingMinutes: 180 },
    voice: { defaultProvider: 'fish', liveStreaming: true, fingerprint: 'demo-voice' },
    byok: ownKeysAllowed,
    announcement: 'This is a demo: the answers are scripted and the data is sample data.',
  },
};

export const configuration: UserState<DesktopConfig> = {
  name: 'configuration',
  // The deep copy keeps a change to one stored configuration from reaching the table that later
  // ones start from.
  initial: (way) => structuredClone(configurations[way]),
};

export const configurationRoutes: RouteGroup = ({ api, store }) => {
  api.get('/desktop/config', (context) => reply(store.of(configuration, context.var.user.id)));
};
