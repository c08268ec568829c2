/*
 * Joins a microphone lease to an utterance segmenter and passes the segmenter's events on as its
 * own. Whether it listens is not stored here: it follows from holding the lease. Pausing goes to
 * the segmenter and leaves the lease alone.
 */
import { EventEmitter } from 'node:events';
import type { TranscriptionProvider } from '../recognition/transcriptionProvider';
import { ownNameKeyterms } from '../vocabulary/keyterms';
import { MicrophoneLease } from './microphoneLease';
import { type UtteranceEvents, UtteranceSegmenter } from './utteranceSegmenter';

/** Hands-free listening: keeps the microphone open and reports each thing the user says. */
export class OpenConversationListener extends EventEmitter<UtteranceEvents> {
  private readonly segmenter: UtteranceSegmenter;
  private readonly microphone = new MicrophoneLease((event) => {
    if (event.type === 'microphoneChunk') this.segmenter.push(event.pcm16Data);
    // No quiet will come to end what was being said.
    else if (event.type === 'microphoneError') this.segmenter.reset();
  });

  constructor(
    provider: TranscriptionProvider,
    private readonly getPreferredMicrophoneLabel: () => string | null,
    keyterms = ownNameKeyterms,
  ) {
    super();
    this.segmenter = new UtteranceSegmenter(provider, keyterms, 'open conversation')
      .on('speechActivityChange', (isSpeaking) => this.emit('speechActivityChange', isSpeaking))
      .on('levelChange', (level) => this.emit('levelChange', level))
      .on('notHeard', () => {
        if (this.isListening) this.emit('notHeard');
      })
      .on('utterance', (text) => {
        // Words can arrive after a stop, while recognition finishes; they are dropped here.
        if (this.isListening) this.emit('utterance', text);
      });
  }

  get isListening(): boolean {
    return this.microphone.isMicrophoneRunning;
  }

  start(): void {
    if (this.isListening) return;
    // A pause from before the last stop does not carry over.
    this.segmenter.setPaused(false);
    this.microphone.start({ preferredMicrophoneLabel: this.getPreferredMicrophoneLabel() });
  }

  stop(): void {
    // Comes first so that `isListening` is already false for events that the reset brings.
    this.microphone.stop();
    this.segmenter.reset();
  }

  /** The microphone stays open while paused. */
  setPaused(isPaused: boolean): void {
    this.segmenter.setPaused(isPaused);
  }
}
