import { bytesPerSample, convertPCM16ToFloatSamples, joinChunks } from '@common/voice/pcm';
import type { Speaker } from './speaker';

const streamStartBufferSeconds = 0.12;
const schedulingLeadSeconds = 0.02;
const underrunRebufferMaxMs = 300;

/** One utterance whose samples arrive while it plays. */
export class SpeechStream {
  totalSeconds = 0;
  isEnded = false;
  hasFailed = false;
  private pendingChunks: Float32Array[] = [];
  private pendingSeconds = 0;
  private leftoverByte = new Uint8Array();
  private isDropped = false;
  private wakeWaiter: (() => void) | null = null;

  constructor(private readonly sampleRate: number) {}

  get receivedAnyAudio(): boolean {
    return this.totalSeconds > 0;
  }

  append(pcm16Data: Uint8Array): void {
    // The network may cut between the two bytes of a sample.
    const bytes = joinChunks([this.leftoverByte, pcm16Data]);
    const samples = convertPCM16ToFloatSamples(bytes);
    this.leftoverByte = bytes.slice(samples.length * bytesPerSample);
    if (samples.length === 0) return;
    const seconds = samples.length / this.sampleRate;
    this.pendingChunks.push(samples);
    this.pendingSeconds += seconds;
    this.totalSeconds += seconds;
    this.wakeWaiter?.();
  }

  end(hasFailed: boolean): void {
    this.isEnded = true;
    this.hasFailed = hasFailed;
    this.wakeWaiter?.();
  }

  /** Ends the stream and throws away what has not been scheduled. */
  drop(): void {
    this.isDropped = true;
    this.end(false);
  }

  /** Resolves once there is enough sound to start on, or all that will come. */
  gather(timeoutMs?: number): Promise<void> {
    return this.waitForStream(() => this.pendingSeconds >= streamStartBufferSeconds, timeoutMs);
  }

  /** Schedules the samples back to back as they come, and resolves when the last one has sounded. */
  async playOn(speaker: Speaker): Promise<void> {
    let nextStartTime = speaker.now + schedulingLeadSeconds;
    let lastSoundEnded = Promise.resolve();
    while (!this.isDropped && this.pendingChunks.length > 0) {
      if (nextStartTime < speaker.now) {
        // The speaker ran dry: one pause sounds better than a stutter of fragments.
        await this.gather(underrunRebufferMaxMs);
        if (this.isDropped) return;
        nextStartTime = speaker.now + schedulingLeadSeconds;
      }
      for (const samples of this.pendingChunks.splice(0)) {
        lastSoundEnded = speaker.playBuffer(speaker.soundOf(samples, this.sampleRate), nextStartTime);
        nextStartTime += samples.length / this.sampleRate;
      }
      this.pendingSeconds = 0;
      await this.waitForStream(() => this.pendingChunks.length > 0);
    }
    await lastSoundEnded;
  }

  /** The end of the stream ends every wait. */
  private waitForStream(isMet: () => boolean, timeoutMs?: number): Promise<void> {
    return new Promise((resolve) => {
      const finish = () => {
        clearTimeout(timer);
        this.wakeWaiter = null;
        resolve();
      };
      const timer = timeoutMs === undefined ? undefined : setTimeout(finish, timeoutMs);
      this.wakeWaiter = () => {
        if (this.isEnded || isMet()) finish();
      };
      this.wakeWaiter();
    });
  }
}
