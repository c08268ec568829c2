import type { CallSource } from '@common/voice/audioProtocol';
import { Timer } from '@main/shell/timing';
import { SpeechDetector } from '@main/voice/listening/speechDetector';
import type { LiveTranscript } from '@main/voice/recognition/liveMessages';
import { LiveTranscriptionSession } from '@main/voice/recognition/liveTranscriptionSession';
import { isNoise } from './callTranscript';

const gateTailChunks = 6;
const gateSettleMs = 1500;

export interface SideHandlers {
  onUtterance(text: string): void;
  /** Words arrived, whether or not they will make a line. */
  onSpeech(): void;
  onInterimChange(): void;
  /** The live socket started or failed. */
  onLiveChange(): void;
}

/** One side of a call streaming to the live recognizer, behind a gate that keeps silence from it. */
export class LiveSide {
  private readonly session: LiveTranscriptionSession;
  private readonly gate = new SpeechDetector({
    speechEndSilenceChunks: gateTailChunks,
    maximumUtteranceChunks: Infinity,
  });
  private readonly settleTimer = new Timer();
  private settledText = '';
  private interimText = '';
  private isPaused = false;
  private isGateOpen = false;
  private sentFrames = 0;
  private totalFrames = 0;

  constructor(
    private readonly speaker: CallSource,
    keyterms: string[],
    private readonly handlers: SideHandlers,
  ) {
    this.session = new LiveTranscriptionSession(
      keyterms,
      {
        onStarted: () => handlers.onLiveChange(),
        onTranscript: (piece) => this.hear(piece),
        onUtteranceEnd: () => this.finishLiveUtterance(),
        onDone: () => this.fail('CLOSED', 'The live recogniser finished early'),
        onError: ({ code, message }) => this.fail(code, message),
      },
      'whisper',
    );
  }

  get hasFailed(): boolean {
    return !this.session.isOpen;
  }

  get isReady(): boolean {
    return this.session.isReady;
  }

  /** The utterance in progress: its settled words, then the recognizer's guess at the rest. */
  get wordsSoFar(): string {
    return `${this.settledText} ${this.interimText}`.trim();
  }

  push(chunk: Uint8Array): void {
    if (this.isPaused || this.hasFailed) return;
    const { type, chunks } = this.gate.push(chunk);
    this.totalFrames++;
    this.sentFrames += chunks.length;
    for (const frame of chunks) this.session.sendAudio(frame);
    this.isGateOpen = type === 'started' || type === 'continued';
    if (type === 'started') this.settleTimer.stop();
    if (type === 'ended') this.armSettleTimer();
  }

  setPaused(isPaused: boolean): void {
    this.isPaused = isPaused;
    if (!isPaused) return;
    this.gate.reset();
    this.isGateOpen = false;
    if (this.takeWords()) this.handlers.onInterimChange();
  }

  close(): void {
    this.settleTimer.stop();
    this.session.close();
    if (this.totalFrames === 0) return;
    const percent = Math.round((100 * this.sentFrames) / this.totalFrames);
    console.log(`📞 ${this.speaker}: sent ${percent}% of the audio to the recogniser`);
  }

  private hear({ text, isFinal, speechFinal }: LiveTranscript): void {
    if (this.isPaused) return;
    if (!this.isGateOpen) this.armSettleTimer();
    if (isFinal) {
      this.settledText = `${this.settledText} ${text}`.trim();
      this.interimText = '';
    } else if (text) {
      this.interimText = text;
    }
    if (text) this.handlers.onSpeech();

    // Their question is what the user is waiting on, so it does not wait for the pause after it.
    const endsTheirQuestion = isFinal && this.speaker === 'them' && this.settledText.endsWith('?');
    if (speechFinal || endsTheirQuestion) this.finishLiveUtterance();
    else this.handlers.onInterimChange();
  }

  /** Behind a closed gate the recognizer hears no silence, so it may never say that the speech has ended. */
  private armSettleTimer(): void {
    this.settleTimer.start(gateSettleMs, () => this.finishLiveUtterance());
  }

  private finishLiveUtterance(): void {
    const text = this.takeWords();
    // Also with no words left: the recognizer may just have taken back a guess that the panel still shows.
    if (isNoise(this.speaker, text)) this.handlers.onInterimChange();
    else this.handlers.onUtterance(text);
  }

  private takeWords(): string {
    const words = this.wordsSoFar;
    this.settleTimer.stop();
    this.settledText = '';
    this.interimText = '';
    return words;
  }

  private fail(code: string, message: string): void {
    this.finishLiveUtterance();
    console.warn(`⚠️ Live recognition (${this.speaker}) failed, transcribing per utterance instead: ${code} ${message}`);
    this.handlers.onLiveChange();
  }
}
