import type { CallSource } from '../voice/audioProtocol';

/** One line of a call's transcript. */
export interface CallSegment {
  speaker: CallSource;
  text: string;
  /** When its last words were added. */
  at: number;
}

export interface CallListeningState {
  phase: 'idle' | 'starting' | 'listening';
  startedAt: number | null;
  /** False means that only the microphone is heard. */
  isSystemAudioCaptured: boolean;
  recentSegments: CallSegment[];
  /** The words that each side is still speaking. */
  interim: Record<CallSource, string>;
  /** At least one side has a working live socket. */
  isLive: boolean;
  error: string | null;
}

export const idleCallListeningState: CallListeningState = {
  phase: 'idle',
  startedAt: null,
  isSystemAudioCaptured: false,
  recentSegments: [],
  interim: { you: '', them: '' },
  isLive: false,
  error: null,
};
