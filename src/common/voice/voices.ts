/**
 * Lists the speech providers and voices that can be chosen, with the texts that describe them. The
 * id tuple is the source of the provider types: the union is derived from it, and the cloud
 * providers are that union without the on-device one.
 */
export const speechProviderIds = ['kokoro', 'deepgram', 'fish', 'elevenlabs'] as const;
export type SpeechProviderId = (typeof speechProviderIds)[number];
export type CloudSpeechProviderId = Exclude<SpeechProviderId, 'kokoro'>;

/** The cloud voices that act out directions written into the text. */
export type ExpressiveSpeechProviderId = 'fish' | 'elevenlabs';

/**
 * Takes any string, so an unchecked id can be narrowed with it. The compiler does not compare the
 * body with the type above, so a new expressive provider must be added to both.
 */
export function isExpressiveSpeechProvider(providerId: string): providerId is ExpressiveSpeechProviderId {
  return providerId === 'fish' || providerId === 'elevenlabs';
}

/** The voice that a pre-rendered clip must have to sound like the speech around it. */
export interface VoiceClipProfile {
  providerId: SpeechProviderId;
  voiceId: string;
}

interface VoiceOption {
  label: string;
  description: string;
}

/**
 * The type checks each id but not that all of them are present: a new provider compiles without an
 * entry here.
 */
export const speechProviderOptions: readonly (VoiceOption & { providerId: SpeechProviderId })[] = [
  { providerId: 'kokoro', label: 'Pavu Voice', description: 'Free, private, runs on your Mac' },
  { providerId: 'deepgram', label: 'Deepgram Aura-2', description: 'Pavu Cloud · fastest start' },
  { providerId: 'fish', label: 'Fish Audio', description: 'Pavu Cloud · most expressive' },
  { providerId: 'elevenlabs', label: 'ElevenLabs', description: 'Pavu Cloud · most expressive' },
];

export const defaultKokoroVoiceId = 'af_heart';

/** The speakers of the on-device voice. */
export const kokoroVoiceOptions: readonly (VoiceOption & { voiceId: string })[] = [
  { voiceId: defaultKokoroVoiceId, label: 'Heart', description: 'Warm, natural (US)' },
  { voiceId: 'af_bella', label: 'Bella', description: 'Bright, friendly (US)' },
  { voiceId: 'am_michael', label: 'Michael', description: 'Calm, steady (US)' },
  { voiceId: 'bf_emma', label: 'Emma', description: 'Clear, composed (UK)' },
  { voiceId: 'bm_george', label: 'George', description: 'Deep, measured (UK)' },
];
