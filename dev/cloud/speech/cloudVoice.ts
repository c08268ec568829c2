import { cloudSpeechSampleRate } from '@common/voice/pcm';
import type { CloudSpeechProviderId } from '@common/voice/voices';
import type { UserState } from '../frame/cloudStore';

/** A fault of the live voice, which strikes once `afterFlushes` flushes have been voiced. */
interface LiveFault {
  kind: 'error' | 'close' | 'silence';
  afterFlushes: number;
}

export interface CloudVoice {
  /** Every text that was voiced, in order, markup included. */
  spoken: { provider: CloudSpeechProviderId; text: string; via: 'stream' | 'live' | 'file' }[];
  /** Raise it to make the sound short. */
  charactersPerSecond: number;
  /** How long the voice takes over a text before any of its sound goes out. */
  firstSoundDelayMs: number;
  /** The pause between tenths of a second of sound; above 100 ms the listener runs dry. */
  pieceDelayMs: number;
  /** The rate that is announced with the sound. */
  announcedSampleRate: number;
  liveFault: LiveFault | null;
}

export const cloudVoice: UserState<CloudVoice> = {
  name: 'cloud-voice',
  initial: () => ({
    spoken: [],
    charactersPerSecond: 15,
    firstSoundDelayMs: 0,
    pieceDelayMs: 5,
    announcedSampleRate: cloudSpeechSampleRate,
    liveFault: null,
  }),
};
