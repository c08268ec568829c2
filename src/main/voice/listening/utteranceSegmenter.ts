import { EventEmitter } from 'node:events';
import { PendingSession } from '../recognition/pendingSession';
import type { TranscriptionProvider } from '../recognition/transcriptionProvider';
import { ownNameKeyterms } from '../vocabulary/keyterms';
import { SpeechDetector } from './speechDetector';

const defaultSpeechEndSilenceChunks = 9;
const maximumUtteranceChunks = 300;
const levelGain = 3;

export interface UtteranceEvents {
  /** The words of one utterance, never empty. */
  utterance: [text: string];
  /** The recognizer failed on an utterance. */
  notHeard: [];
  speechActivityChange: [isSpeaking: boolean];
  levelChange: [level: number];
}

/** Cuts a stream of 100 ms chunks into utterances and has each transcribed in a session of its own. */
export class UtteranceSegmenter extends EventEmitter<UtteranceEvents> {
  private readonly detector: SpeechDetector;
  private utterance: PendingSession | null = null;
  private isPaused = false;

  constructor(
    private readonly provider: TranscriptionProvider,
    private readonly keyterms = ownNameKeyterms,
    private readonly label = 'speech',
    speechEndSilenceChunks = defaultSpeechEndSilenceChunks,
  ) {
    super();
    this.detector = new SpeechDetector({ speechEndSilenceChunks, maximumUtteranceChunks });
  }

  get isSpeechInProgress(): boolean {
    return this.utterance !== null;
  }

  push(chunk: Uint8Array): void {
    if (this.isPaused) return;
    const step = this.detector.push(chunk);
    this.emit('levelChange', this.isSpeechInProgress ? Math.min(1, step.loudness * levelGain) : 0);

    if (step.type === 'started') this.startUtterance();
    for (const heard of step.chunks) this.utterance?.appendPCM16Audio(heard);
    if (step.type === 'ended') this.endUtterance({ shouldTranscribe: step.isLongEnough });
  }

  /** Pausing drops what is being heard, so that Pavu never transcribes its own voice. */
  setPaused(isPaused: boolean): void {
    if (isPaused === this.isPaused) return;
    this.isPaused = isPaused;
    if (isPaused) this.reset();
  }

  reset(): void {
    this.detector.reset();
    this.endUtterance({ shouldTranscribe: false });
  }

  private startUtterance(): void {
    this.utterance = new PendingSession(this.provider, {
      keyterms: this.keyterms,
      onFinalTranscriptReady: (text) => {
        const words = text.trim();
        if (words && !this.isPaused) this.emit('utterance', words);
      },
      onError: (error) => {
        console.warn(`⚠️ Transcription (${this.label}) failed: ${error.message}`);
        if (!this.isPaused && !this.isSpeechInProgress) this.emit('notHeard');
      },
    });
    this.utterance.opened.catch((error) => console.warn(`⚠️ Could not start transcription (${this.label}): ${error}`));
    this.emit('speechActivityChange', true);
  }

  private endUtterance({ shouldTranscribe }: { shouldTranscribe: boolean }): void {
    const { utterance } = this;
    if (!utterance) return;
    this.utterance = null;
    this.emit('speechActivityChange', false);
    if (shouldTranscribe) utterance.requestFinalTranscript();
    else utterance.cancel();
  }
}
