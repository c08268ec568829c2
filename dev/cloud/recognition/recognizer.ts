import type { UserState } from '../frame/cloudStore';

/** One socket or upload, as the recognizer received it. */
export interface ReceivedSpeech {
  via: 'live' | 'upload';
  purpose: 'transcription' | 'whisper';
  keyterms: string[];
  languageHints: string[];
  /** One for each binary message; an upload's samples are a single chunk. */
  chunks: Uint8Array[];
  /** Live only: the ways to speak into the socket without any sound. */
  socket?: {
    isOpen: boolean;
    /** Sends settled words followed by a pause. For a call, the first socket is "you" and the second "them". */
    say(text: string): void;
    /** Sends any message of the protocol as it stands. */
    send(message: object): void;
  };
}

export interface Recognizer {
  /** The words of the coming utterances, in order. A line is used up once it has been given as final. */
  script: string[];
  /** What is heard when the script is empty. */
  defaultLine: string;
  confidence: number;
  /** How long the live recognizer takes over the last words once the audio has ended. */
  finalWordsDelayMs: number;
  received: ReceivedSpeech[];
}

const maximumRemembered = 100;

/** The stand-in cannot understand speech: it tells sound from silence, and answers sound with scripted words. */
export const recognizer: UserState<Recognizer> = {
  name: 'recognizer',
  initial: () => ({
    script: [],
    defaultLine: 'What can you do?',
    confidence: 0.97,
    finalWordsDelayMs: 0,
    received: [],
  }),
};

export function peekLine(state: Recognizer): string {
  return state.script[0] ?? state.defaultLine;
}

export function takeLine(state: Recognizer): string {
  return state.script.shift() ?? state.defaultLine;
}

export function remember(state: Recognizer, speech: ReceivedSpeech): void {
  if (state.received.push(speech) > maximumRemembered) state.received.shift();
}
