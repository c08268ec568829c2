/** What Pavu is doing, as the orb shows it. */
export type VoiceState = 'idle' | 'listening' | 'acting' | 'responding' | 'watching' | 'processing';
