/*
 * Plays speech one utterance at a time, whether it comes as encoded bytes, as text to synthesize
 * or as PCM16 pieces that are still arriving. Each kind becomes a closure in `speechQueue`, and
 * one loop works through that queue and sends the started, ended and drained events. Stopping
 * replaces the queue and the abort controller together, so an old loop winds down on its own pair
 * while new speech gets a fresh one. Stream pieces find their utterance through the map of
 * streams, so `beginStream` must come before the first `appendToStream`.
 */
import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { SendAudioEvent } from '@common/voice/audioProtocol';
import type { SynthesizedSpeech } from '../models/modelContracts';
import { Speaker } from './speaker';
import { SpeechStream } from './speechStream';

type Synthesize = (text: string, voiceId: string) => Promise<SynthesizedSpeech>;

/** Plays one utterance to its end. The signal aborts when speech is stopped. */
type Utterance = (stopSignal: AbortSignal) => Promise<void>;

interface StreamOptions {
  sampleRate: number;
  fallbackText: string;
  voiceId: string;
}

/** Plays utterances one after another, in the order they were queued. */
export class SpeechPlayer {
  private speechQueue: Utterance[] = [];
  private readonly streamsByUtteranceId = new Map<number, SpeechStream>();
  private lastUtteranceId = 0;
  private stopController = new AbortController();
  private heldUntil: PromiseWithResolvers<void> | null = null;
  private kokoroSynthesisChain: Promise<unknown> = Promise.resolve();
  private speaker: Speaker | null = null;

  constructor(
    private readonly send: SendAudioEvent,
    private readonly synthesize: Synthesize,
  ) {}

  /**
   * Decoding starts now, not at the utterance's turn. A failure is reported and becomes null,
   * which `playSound` skips, so the queue moves on.
   */
  enqueueEncodedSpeech(utteranceId: number, audioData: Uint8Array): void {
    const sound = this.ensureAudioGraph()
      .decode(audioData)
      .catch((error) => this.reportFailure(`Couldn't decode speech audio: ${errorMessage(error)}`));
    this.enqueue(utteranceId, (stopSignal) => this.playSound(utteranceId, sound, stopSignal));
  }

  enqueueKokoroSpeech(utteranceId: number, text: string, voiceId: string): void {
    const sound = this.synthesizeKokoroBuffer(text, voiceId);
    this.enqueue(utteranceId, (stopSignal) => this.playSound(utteranceId, sound, stopSignal));
  }

  beginStream(utteranceId: number, { sampleRate, fallbackText, voiceId }: StreamOptions): void {
    const stream = new SpeechStream(sampleRate);
    // Registered before its turn comes, so pieces that arrive while earlier speech plays are kept.
    this.streamsByUtteranceId.set(utteranceId, stream);
    this.enqueue(utteranceId, async (stopSignal) => {
      // Waits for 0.12 s of sound or the end of the stream. The fallback text is spoken only when
      // the stream failed without a single sample; one that fails midway just plays what came.
      await stream.gather();
      if (stopSignal.aborted) return;
      if (stream.receivedAnyAudio) {
        await this.playStream(utteranceId, stream, stopSignal);
      } else if (stream.hasFailed && fallbackText !== '') {
        await this.playSound(utteranceId, this.synthesizeKokoroBuffer(fallbackText, voiceId), stopSignal);
      }
      this.streamsByUtteranceId.delete(utteranceId);
    });
  }

  /**
   * Pieces for an utterance that is unknown, ended or already played are dropped without an error.
   */
  appendToStream(utteranceId: number, pcm16Data: Uint8Array): void {
    this.openStream(utteranceId)?.append(pcm16Data);
  }

  endStream(utteranceId: number, hasFailed: boolean): void {
    this.openStream(utteranceId)?.end(hasFailed);
  }

  /** Keeps the next utterance from starting. The one that is playing plays on. */
  hold(): void {
    this.heldUntil ??= Promise.withResolvers();
  }

  release(): void {
    this.heldUntil?.resolve();
    this.heldUntil = null;
  }

  stop(): void {
    // The abort comes first, because dropping the streams and releasing the hold wake the old
    // loop, which must then find its signal aborted.
    this.stopController.abort();
    this.stopController = new AbortController();
    // The old loop keeps the old queue, so new speech never waits for it, say for a voice that is still downloading.
    this.speechQueue = [];
    for (const stream of this.streamsByUtteranceId.values()) stream.drop();
    this.streamsByUtteranceId.clear();
    this.release();
    this.speaker?.silence();
    // Sent even when nothing was queued. The old loop returns on its aborted signal without
    // sending a second one.
    this.reportDrained();
  }

  private ensureAudioGraph(): Speaker {
    this.speaker ??= new Speaker((level) => this.send({ type: 'speechLevel', level }));
    return this.speaker;
  }

  private openStream(utteranceId: number): SpeechStream | undefined {
    const stream = this.streamsByUtteranceId.get(utteranceId);
    return stream?.isEnded ? undefined : stream;
  }

  private enqueue(utteranceId: number, utterance: Utterance): void {
    this.lastUtteranceId = utteranceId;
    this.speechQueue.push(utterance);
    // A length of 1 after the push means that no loop is running on this queue. A second utterance
    // makes it 2 and is left to the running loop.
    if (this.speechQueue.length === 1) void this.runPlaybackLoop(this.speechQueue, this.stopController.signal);
  }

  /** An utterance stays at the head of the queue until it is over, so a loop runs exactly while the queue has any. */
  private async runPlaybackLoop(queue: Utterance[], stopSignal: AbortSignal): Promise<void> {
    for (let utterance = queue[0]; utterance; utterance = queue[0]) {
      try {
        // Inside the `try`, so a failure to resume is reported and costs this utterance only.
        await this.ensureAudioGraph().resume();
        await this.waitForRelease(stopSignal);
        if (!stopSignal.aborted) await utterance(stopSignal);
      } catch (error) {
        this.reportFailure(errorMessage(error));
      }
      if (stopSignal.aborted) return;
      queue.shift();
    }
    this.reportDrained();
  }

  private async waitForRelease(stopSignal: AbortSignal): Promise<void> {
    // Checked again after each wake-up, since a new hold may have been set between the release and
    // this line.
    while (this.heldUntil && !stopSignal.aborted) await this.heldUntil.promise;
  }

  private async playSound(
    utteranceId: number,
    audioBufferPromise: Promise<AudioBuffer | null>,
    stopSignal: AbortSignal,
  ): Promise<void> {
    const sound = await audioBufferPromise;
    if (!sound || stopSignal.aborted) return;
    this.send({ type: 'speechStarted', utteranceId, durationMs: Math.round(sound.duration * secondMs) });
    await this.ensureAudioGraph().playBuffer(sound);
    if (!stopSignal.aborted) this.send({ type: 'speechEnded', utteranceId });
  }

  private async playStream(utteranceId: number, stream: SpeechStream, stopSignal: AbortSignal): Promise<void> {
    // The length is known only if the stream ended before playback began; otherwise `durationMs`
    // is left out.
    const knownLength = stream.isEnded ? { durationMs: Math.round(stream.totalSeconds * secondMs) } : {};
    this.send({ type: 'speechStarted', utteranceId, ...knownLength });
    await stream.playOn(this.ensureAudioGraph());
    if (!stopSignal.aborted) this.send({ type: 'speechEnded', utteranceId });
  }

  /** Sentences are synthesized one at a time, ahead of their turn. One that is stopped before then is skipped. */
  private synthesizeKokoroBuffer(text: string, voiceId: string): Promise<AudioBuffer | null> {
    // Taken when the text is queued. Read inside the chain, it could be the fresh signal that
    // `stop` put in place, and stopped text would still be synthesized.
    const stopSignal = this.stopController.signal;
    const sound = this.kokoroSynthesisChain
      .then(async () => {
        if (stopSignal.aborted) return null;
        const { samples, sampleRate } = await this.synthesize(text, voiceId);
        return this.ensureAudioGraph().soundOf(samples, sampleRate);
      })
      .catch((error) => this.reportFailure(errorMessage(error)));
    // The chain holds the caught promise, so one failed synthesis yields null and the next still
    // runs.
    this.kokoroSynthesisChain = sound;
    return sound;
  }

  private reportFailure(message: string): null {
    this.send({ type: 'voiceError', message });
    return null;
  }

  /**
   * Carries the id queued last, not the one played last, and 0 if nothing was ever queued.
   */
  private reportDrained(): void {
    this.send({ type: 'speechQueueDrained', lastUtteranceId: this.lastUtteranceId });
  }
}
