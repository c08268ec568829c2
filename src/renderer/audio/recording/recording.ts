/*
 * Records the mixed sound and sends it in pieces, while a timer samples the microphone's level to
 * find when its user spoke. `start` builds the mix and the recorder, and `watchSides` then follows
 * changes of device. `finish` stops the recorder and waits for its pieces before it gives anything
 * back, whereas `releaseResources` alone is enough when the recording has failed. The spans and
 * the duration are measured from the same starting moment.
 */
import { secondMs } from '@common/durations';
import { recordingMimeType, type SendAudioEvent } from '@common/voice/audioProtocol';
import { closeAudioContext } from '@renderer/shared/audio/captureGraph';
import type { BothSides } from '../capture/bothSides';
import { type Mix, mixBothSides, mixSampleRate } from './mixingGraph';
import { SpeechSpanTracker, vadFrameMs } from './speechSpanTracker';

const recordingBitsPerSecond = 32_000;
const chunkIntervalMs = 5000;
const micActivityReportIntervalMs = 10_000;

/** One meeting being recorded. It owns both streams, and `releaseResources` gives back all that it holds. */
export class Recording {
  private readonly spanTracker = new SpeechSpanTracker();
  private readonly recorderStopped = Promise.withResolvers<unknown>();
  private audioContext: AudioContext | null = null;
  private mix: Mix | null = null;
  private recorder: MediaRecorder | null = null;
  private speechWatchTimer: number | undefined;
  private activityReportTimer: number | undefined;
  private startedAtMs = 0;
  /** Reading a piece's bytes waits, and the pieces must leave in order. */
  private chunkSendChain = Promise.resolve();

  constructor(
    readonly recordingId: string,
    private readonly sides: BothSides,
    private readonly send: SendAudioEvent,
  ) {}

  async start(onFailure: (reason: string) => void): Promise<void> {
    // Checked before an audio context exists. The caller releases the sides, and
    // `releaseResources` copes with whatever was not yet created.
    if (!MediaRecorder.isTypeSupported(recordingMimeType)) throw new Error(`${recordingMimeType} isn't supported`);
    this.audioContext = new AudioContext({ sampleRate: mixSampleRate });
    await this.audioContext.resume();
    const mix = mixBothSides(this.audioContext, this.sides);
    this.mix = mix;

    this.recorder = new MediaRecorder(mix.stream, {
      mimeType: recordingMimeType,
      audioBitsPerSecond: recordingBitsPerSecond,
    });
    this.recorder.ondataavailable = ({ data }) => this.sendPiece(data);
    this.recorder.onerror = (event) => onFailure(String(event.error ?? event.type));
    this.recorder.onstop = this.recorderStopped.resolve;
    // A piece comes about every 5 seconds; at 32,000 bits a second that is roughly 20,000 bytes.
    this.recorder.start(chunkIntervalMs);
    this.startedAtMs = performance.now();
    this.startMicActivityDetector(mix);
  }

  /** Carries on with another microphone when this one ends; `onMicrophoneLost` hears when there is none. */
  watchSides(onMicrophoneLost: (message: string) => void): void {
    this.sides.watch({
      // Only the mix's input changes, so the recorder keeps its stream and the recording stays in
      // one run.
      onMicrophoneReplaced: (stream) => this.mix?.replaceMicrophone(stream),
      onMicrophoneLost,
      onSystemAudioEnded: () => this.send({ type: 'meetingSystemAudioEnded', recordingId: this.recordingId }),
    });
  }

  /** Sends the last piece and the last spans, and gives the length in seconds. */
  async finish(): Promise<number> {
    // Read before the stop, so the time spent waiting for the last pieces isn't counted.
    const durationSeconds = this.elapsedSeconds;
    this.recorder?.stop();
    // The recorder delivers its last data before it fires `onstop`. After this wait that piece is
    // already on the chain, and the next line waits until it is sent.
    await this.recorderStopped.promise;
    await this.chunkSendChain;

    // Clearing the timers first means that no later frame can open a span after the last one is
    // closed and reported.
    this.releaseResources();
    this.spanTracker.closeOpenSpan();
    this.reportMicActivity();
    return durationSeconds;
  }

  releaseResources(): void {
    clearInterval(this.speechWatchTimer);
    clearInterval(this.activityReportTimer);
    this.sides.release();
    if (this.audioContext) closeAudioContext(this.audioContext);
  }

  private get elapsedSeconds(): number {
    return (performance.now() - this.startedAtMs) / secondMs;
  }

  private startMicActivityDetector(mix: Mix): void {
    // Timers can fire late, so each frame carries the clock's time instead of a count of frames.
    const watchFrame = () => this.spanTracker.pushFrame(mix.readMicLevel(), this.elapsedSeconds);
    this.speechWatchTimer = window.setInterval(watchFrame, vadFrameMs);
    this.activityReportTimer = window.setInterval(() => this.reportMicActivity(), micActivityReportIntervalMs);
  }

  private sendPiece(piece: Blob): void {
    if (piece.size === 0) return;
    // The `catch` is part of the chain, so a piece that cannot be read is logged and the later
    // ones still go out.
    this.chunkSendChain = this.chunkSendChain
      .then(async () => {
        const data = new Uint8Array(await piece.arrayBuffer());
        this.send({ type: 'meetingAudioChunk', recordingId: this.recordingId, data });
      })
      .catch((error) => console.warn(`⚠️ Meeting recording: a chunk failed to send: ${error}`));
  }

  private reportMicActivity(): void {
    // Taking the spans empties the tracker, so each is sent once; an interval without speech sends
    // nothing.
    const spans = this.spanTracker.takeSpans();
    if (spans.length > 0) this.send({ type: 'meetingMicActivity', recordingId: this.recordingId, spans });
  }
}
