import type { SendAudioEvent } from '@common/voice/audioProtocol';
import { captureSampleRate, computeRootMeanSquare } from '@common/voice/pcm';
import { Chunker } from './chunker';

const samplesPerLevelReport = captureSampleRate / 20;
const silentDeviceDetectionSamples = captureSampleRate / 2;

/** Turns the blocks of one open microphone into chunk and level events. */
export class MicrophoneFeed {
  hasHeardSound = false;
  private readonly chunker = new Chunker((pcm16Data) => this.send({ type: 'microphoneChunk', pcm16Data }));
  private silentSamples = 0;
  private highestLevel = 0;
  private samplesSinceLevelReport = 0;

  /** With `onSilentDevice`, a device that opens with half a second of zeros is reported instead of passed on. */
  constructor(
    private readonly send: SendAudioEvent,
    private readonly onSilentDevice: (() => void) | null,
  ) {}

  push(block: Float32Array): void {
    this.hasHeardSound ||= block.some((sample) => sample !== 0);
    if (this.onSilentDevice && this.provesDeviceSilent(block)) {
      this.onSilentDevice();
      return;
    }
    this.reportLevel(block);
    this.chunker.push(block);
  }

  flush(): void {
    this.chunker.flush();
  }

  /** A live microphone always has some noise, so exact zeros mean that it is muted or blocked. */
  private provesDeviceSilent(block: Float32Array): boolean {
    if (this.hasHeardSound) return false;
    this.silentSamples += block.length;
    return this.silentSamples >= silentDeviceDetectionSamples;
  }

  private reportLevel(block: Float32Array): void {
    this.highestLevel = Math.max(this.highestLevel, computeRootMeanSquare(block));
    this.samplesSinceLevelReport += block.length;
    if (this.samplesSinceLevelReport < samplesPerLevelReport) return;
    this.send({ type: 'microphoneLevel', level: this.highestLevel });
    this.highestLevel = 0;
    this.samplesSinceLevelReport = 0;
  }
}
