export type MicCheckPhase = 'idle' | 'starting' | 'listening' | 'transcribing' | 'heard' | 'problem';

export type MicCheckProblem = 'no-permission' | 'silent' | 'too-quiet' | 'nothing-heard' | 'unclear' | 'error';

export interface MicCheckState {
  phase: MicCheckPhase;
  /** The meter, from 0 to 1. */
  level: number;
  isSpeechDetected: boolean;
  /** Three seconds in, the loudest sound is still very faint. */
  isLevelLow: boolean;
  transcript: string | null;
  /** The words heard hold one that the user was asked to say. */
  isMatch: boolean;
  problem: MicCheckProblem | null;
  microphoneLabel: string | null;
  /** The silent microphone that the audio page gave up on. */
  switchedFromLabel: string | null;
}

export const idleMicCheckState: MicCheckState = {
  phase: 'idle',
  level: 0,
  isSpeechDetected: false,
  isLevelLow: false,
  transcript: null,
  isMatch: false,
  problem: null,
  microphoneLabel: null,
  switchedFromLabel: null,
};
