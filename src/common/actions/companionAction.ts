/*
 * Describes the messages with which a page changes the companion's settings or answers a consent
 * request. The union picks one schema by `type` and then checks that schema's fields, so an
 * unknown type or a value outside its enum fails the parse. A nullable field must still be sent,
 * as `null` if need be, whereas `scope` may be left out.
 */
import { z } from 'zod';
import { brainIds } from '../brain/brainState';
import { consentScopes } from '../screen/consentRequest';
import { apiKeyProviders } from '../shell/apiKeys';
import { speechProviderIds } from '../voice/voices';
import { action } from './action';

/** The brain, the voice, the orb and acting. */
export const companionActionSchema = z.discriminatedUnion('type', [
  action('closeSettingsBox'),
  action('setPreferredBrain', { brainId: z.enum(brainIds) }),
  action('clearApiKey', { provider: z.enum(apiKeyProviders) }),
  action('setBrainModelOverride', { provider: z.enum(apiKeyProviders), model: z.string().nullable() }),
  action('setSpeechProvider', { providerId: z.enum(speechProviderIds) }),
  action('setVoice', { voiceId: z.string() }),
  action('setMicrophone', { microphoneLabel: z.string().nullable() }),
  action('previewVoice', { voiceId: z.string() }),
  action('setShapeshiftEnabled', { enabled: z.boolean() }),
  action('setOrbEnabled', { enabled: z.boolean() }),
  action('setStealthModeEnabled', { enabled: z.boolean() }),
  action('resetOrbPosition'),
  action('setCaptionsEnabled', { enabled: z.boolean() }),
  action('setPortalGestureEnabled', { enabled: z.boolean() }),
  action('setAskBeforeActing', { enabled: z.boolean() }),
  action('respondToActionConsent', {
    requestId: z.number(),
    isAllowed: z.boolean(),
    scope: z.enum(consentScopes).optional(),
  }),
]);
/**
 * Inferred from the schema, so a new action above extends this type too.
 */
export type CompanionAction = z.infer<typeof companionActionSchema>;
