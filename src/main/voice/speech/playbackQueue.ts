import type { AudioCommand } from '@common/voice/audioProtocol';
import { cloudSpeechSampleRate } from '@common/voice/pcm';

type Sound = { audioData: Uint8Array } | { text: string; voiceId: string };

/** A place in the queue whose sound is still to come. Once it is ended or speech is stopped, it takes no more. */
export interface PlaybackStream {
  append(pcm16Data: Uint8Array): void;
  end(hasFailed: boolean): void;
}

/** What has been handed to the audio page and has not finished playing. */
export class PlaybackQueue {
  private lastUtteranceId = 0;
  private hasQueuedAudio = false;
  private readonly captionLengthByUtteranceId = new Map<number, number | null>();
  private readonly openStreamIds = new Set<number>();

  constructor(
    private readonly send: (command: AudioCommand) => void,
    private readonly onChange: () => void,
  ) {}

  get nextUtteranceId(): number {
    return this.lastUtteranceId + 1;
  }

  get isBusy(): boolean {
    return this.hasQueuedAudio || this.openStreamIds.size > 0;
  }

  enqueue(captionLength: number, sound: Sound): void {
    this.send({ type: 'enqueueSpeech', utteranceId: this.takePlace(captionLength), ...sound });
    this.onChange();
  }

  beginStream(captionLength: number | null, fallbackText: string, voiceId: string): PlaybackStream {
    const utteranceId = this.takePlace(captionLength);
    this.openStreamIds.add(utteranceId);
    this.send({ type: 'beginSpeechStream', utteranceId, sampleRate: cloudSpeechSampleRate, fallbackText, voiceId });
    this.onChange();
    return {
      append: (pcm16Data) => {
        if (this.openStreamIds.has(utteranceId)) this.send({ type: 'appendSpeechStream', utteranceId, pcm16Data });
      },
      end: (hasFailed) => {
        if (!this.openStreamIds.delete(utteranceId)) return;
        this.send({ type: 'endSpeechStream', utteranceId, hasFailed });
        this.onChange();
      },
    };
  }

  /** Undefined for an utterance that has started before or was stopped. */
  takeCaptionLength(utteranceId: number): number | null | undefined {
    const captionLength = this.captionLengthByUtteranceId.get(utteranceId);
    this.captionLengthByUtteranceId.delete(utteranceId);
    return captionLength;
  }

  /** A report that crossed newer speech on its way here, such as the answer to a stop, says nothing about that. */
  noteDrained(throughUtteranceId: number): void {
    if (throughUtteranceId < this.lastUtteranceId) return;
    this.hasQueuedAudio = false;
    this.captionLengthByUtteranceId.clear();
    this.onChange();
  }

  stop(): void {
    this.send({ type: 'stopSpeech' });
    this.forget();
  }

  /** Nothing that was handed over will be heard, or reported on. */
  forget(): void {
    this.hasQueuedAudio = false;
    this.captionLengthByUtteranceId.clear();
    this.openStreamIds.clear();
    this.onChange();
  }

  private takePlace(captionLength: number | null): number {
    this.hasQueuedAudio = true;
    this.captionLengthByUtteranceId.set(++this.lastUtteranceId, captionLength);
    return this.lastUtteranceId;
  }
}
