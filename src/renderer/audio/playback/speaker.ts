import { computeRootMeanSquare } from '@common/voice/pcm';

const levelWindowSamples = 512;
const levelIntervalMs = 40;
const levelGain = 4;

/** The output graph. It plays sounds at exact times of its clock and reports how loud they are. */
export class Speaker {
  private readonly context = new AudioContext();
  private readonly analyser = new AnalyserNode(this.context, { fftSize: levelWindowSamples });
  private readonly activeSources = new Set<AudioBufferSourceNode>();
  private levelTimer: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly onLevel: (level: number) => void) {
    this.analyser.connect(this.context.destination);
  }

  /** Seconds on the playback clock. */
  get now(): number {
    return this.context.currentTime;
  }

  async resume(): Promise<void> {
    if (this.context.state === 'suspended') await this.context.resume();
  }

  decode(audioData: Uint8Array): Promise<AudioBuffer> {
    // Decoding takes the buffer away from its owner, so it gets a copy.
    return this.context.decodeAudioData(audioData.slice().buffer);
  }

  soundOf(samples: Float32Array, sampleRate: number): AudioBuffer {
    const sound = this.context.createBuffer(1, samples.length, sampleRate);
    sound.getChannelData(0).set(samples);
    return sound;
  }

  /** Resolves when the sound has ended or was silenced. */
  playBuffer(sound: AudioBuffer, startTime = 0): Promise<void> {
    const source = new AudioBufferSourceNode(this.context, { buffer: sound });
    source.connect(this.analyser);
    source.start(startTime);
    if (this.activeSources.size === 0) this.startVoiceLevelReporting();
    this.activeSources.add(source);
    return new Promise((resolve) => {
      source.onended = () => {
        this.forget(source);
        resolve();
      };
    });
  }

  silence(): void {
    for (const source of this.activeSources) {
      source.stop();
      this.forget(source);
    }
  }

  private forget(source: AudioBufferSourceNode): void {
    this.activeSources.delete(source);
    if (this.activeSources.size === 0) clearInterval(this.levelTimer);
  }

  private startVoiceLevelReporting(): void {
    const samples = new Float32Array(levelWindowSamples);
    this.levelTimer = setInterval(() => {
      this.analyser.getFloatTimeDomainData(samples);
      this.onLevel(Math.min(1, levelGain * computeRootMeanSquare(samples)));
    }, levelIntervalMs);
  }
}
