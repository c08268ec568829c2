import type { CallSource } from '@common/voice/audioProtocol';
import { UtteranceSegmenter } from '@main/voice/listening/utteranceSegmenter';
import type { TranscriptionProvider } from '@main/voice/recognition/transcriptionProvider';
import { LiveSide, type SideHandlers } from './liveSide';

const callEndSilenceChunks = 6;

export interface CallRecognition {
  transcriptionProvider: TranscriptionProvider;
  canStreamLive(): boolean;
  keyterms(): string[];
}

/** Turns one side's sound into words: live while its socket works, and utterance by utterance before and after. */
export class CallSide {
  private readonly segmenter: UtteranceSegmenter;
  private readonly live: LiveSide | null = null;

  constructor(speaker: CallSource, recognition: CallRecognition, handlers: SideHandlers) {
    const keyterms = () => recognition.keyterms();
    const provider = offTheRecord(recognition.transcriptionProvider);
    this.segmenter = new UtteranceSegmenter(provider, keyterms, `call, ${speaker}`, callEndSilenceChunks);
    this.segmenter.on('utterance', handlers.onUtterance);
    if (!recognition.canStreamLive()) return;

    this.live = new LiveSide(speaker, keyterms(), {
      ...handlers,
      onLiveChange: () => {
        // The socket has queued the same sound that the segmenter was collecting.
        if (this.live?.isReady) this.segmenter.reset();
        handlers.onLiveChange();
      },
    });
  }

  get isLive(): boolean {
    return this.live?.hasFailed === false;
  }

  get interim(): string {
    return this.live?.wordsSoFar ?? '';
  }

  push(chunk: Uint8Array): void {
    this.live?.push(chunk);
    if (!this.live?.isReady) this.segmenter.push(chunk);
  }

  setPaused(isPaused: boolean): void {
    this.segmenter.setPaused(isPaused);
    this.live?.setPaused(isPaused);
  }

  /** An utterance that is still being transcribed must not turn up in the next call. */
  close(): void {
    this.segmenter.removeAllListeners().reset();
    this.live?.close();
  }
}

function offTheRecord(provider: TranscriptionProvider): TranscriptionProvider {
  return {
    displayName: provider.displayName,
    isConfigured: provider.isConfigured,
    startStreamingSession: (callbacks) => provider.startStreamingSession({ ...callbacks, isOffTheRecord: true }),
  };
}
