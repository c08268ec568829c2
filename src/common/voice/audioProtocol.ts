/**
 * What the main process and the hidden audio page say to each other. Every message is one-way: an answer is an
 * event, tied to its command by an id. Each requester counts its own `requestId`s, so a reply is matched by its
 * `type` together with the id, never by the id alone.
 */

export type CallSource = 'you' | 'them';

export type EmbeddingPurpose = 'query' | 'document';

/** Seconds from the start of a recording. */
export type SpeechSpan = [start: number, end: number];

export const recordingMimeType = 'audio/webm;codecs=opus';

type MicrophoneCommand =
  | {
      type: 'startMicrophone';
      preferredMicrophoneLabel: string | null;
      /** Whether a device that gives only digital silence may be swapped for another; absent means yes. */
      allowSilentDeviceRescue?: boolean;
    }
  | { type: 'stopMicrophone' }
  | { type: 'listMicrophones' };

type RecordingCommand =
  | { type: 'startMeetingRecording'; recordingId: string; preferredMicrophoneLabel: string | null }
  | { type: 'stopMeetingRecording'; recordingId: string };

type CallCommand =
  { type: 'startCallListening'; preferredMicrophoneLabel: string | null } | { type: 'stopCallListening' };

export type SpeechCommand =
  /** `audioData` is a whole MP3 or WAV file. */
  | { type: 'enqueueSpeech'; utteranceId: number; audioData: Uint8Array }
  | { type: 'enqueueSpeech'; utteranceId: number; text: string; voiceId: string }
  /** `fallbackText` is spoken in the on-device voice when the stream fails before any sound came. */
  | { type: 'beginSpeechStream'; utteranceId: number; sampleRate: number; fallbackText: string; voiceId: string }
  | { type: 'appendSpeechStream'; utteranceId: number; pcm16Data: Uint8Array }
  | { type: 'endSpeechStream'; utteranceId: number; hasFailed: boolean }
  | { type: 'stopSpeech' }
  | { type: 'holdSpeech' }
  | { type: 'releaseSpeech' };

export type ModelCommand =
  | { type: 'preloadTranscriber'; modelId: string }
  | { type: 'transcribe'; requestId: number; modelId: string; pcm16Data: Uint8Array }
  | { type: 'preloadVoice'; voiceId: string }
  | { type: 'renderKokoroClip'; requestId: number; text: string; voiceId: string }
  | { type: 'embedTexts'; requestId: number; texts: string[]; purpose: EmbeddingPurpose };

export type AudioCommand = MicrophoneCommand | RecordingCommand | CallCommand | SpeechCommand | ModelCommand;

type MicrophoneEvent =
  | { type: 'microphoneStarted'; microphoneLabel: string }
  /** 100 ms of sound; only the last chunk after a stop may be shorter. */
  | { type: 'microphoneChunk'; pcm16Data: Uint8Array }
  | { type: 'microphoneLevel'; level: number }
  | { type: 'microphoneSwitched'; fromLabel: string; toLabel: string }
  | { type: 'microphoneError'; message: string }
  | { type: 'microphonesChanged'; microphoneLabels: string[] };

type RecordingEvent =
  | { type: 'meetingRecordingStarted'; recordingId: string; isSystemAudioCaptured: boolean }
  /** Appended in the order they arrive, the pieces make one WebM file. */
  | { type: 'meetingAudioChunk'; recordingId: string; data: Uint8Array }
  | { type: 'meetingMicActivity'; recordingId: string; spans: SpeechSpan[] }
  /** The recording goes on with the microphone alone. */
  | { type: 'meetingSystemAudioEnded'; recordingId: string }
  /** Always the last event of its recording. */
  | { type: 'meetingRecordingStopped'; recordingId: string; durationSeconds: number; mimeType: string }
  | { type: 'meetingRecordingError'; recordingId: string; message: string };

type CallEvent =
  | { type: 'callListeningStarted'; isSystemAudioCaptured: boolean }
  | { type: 'callAudioChunk'; source: CallSource; pcm16Data: Uint8Array }
  | { type: 'callSystemAudioEnded' }
  | { type: 'callListeningError'; message: string }
  | { type: 'callListeningStopped' };

type SpeechEvent =
  /** `durationMs` is there when the whole length of the utterance is already known. */
  | { type: 'speechStarted'; utteranceId: number; durationMs?: number }
  | { type: 'speechEnded'; utteranceId: number }
  /** `lastUtteranceId` is the newest utterance the page was given; any later one is still on its way there. */
  | { type: 'speechQueueDrained'; lastUtteranceId: number }
  | { type: 'speechLevel'; level: number }
  | { type: 'voiceError'; message: string };

type ModelEvent =
  | { type: 'transcriptionResult'; requestId: number; text: string }
  | { type: 'transcriptionError'; requestId: number; message: string }
  | { type: 'voiceReady'; voiceId: string }
  | { type: 'kokoroClipRendered'; requestId: number; wavData: Uint8Array | null; error?: string }
  /** Each buffer holds the bytes of 256 32-bit floats of unit length, in the order of the texts. */
  | { type: 'embeddingResult'; requestId: number; embeddings: Uint8Array[] | null; error?: string };

export type AudioEvent = MicrophoneEvent | RecordingEvent | CallEvent | SpeechEvent | ModelEvent;

export type SendAudioEvent = (event: AudioEvent) => void;
