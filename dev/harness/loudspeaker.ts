import type { Frame } from 'playwright-core';
import type { RunningPavu } from './runningPavu';
import { waitFor } from './waitFor';

/** A stretch of unbroken sound, in milliseconds since the epoch. It has no end while it plays. */
interface Sounding {
  startedAt: number;
  endedAt: number | null;
}

/** Runs in the audio page. A sound counts from when it is due on the playback clock until it ends or is stopped. */
function tapSounds(): void {
  const soundings: Sounding[] = [];
  const playing = new Set<AudioBufferSourceNode>();
  const { start, stop } = AudioBufferSourceNode.prototype;
  Reflect.set(window, 'soundings', soundings);

  function noteEnded(source: AudioBufferSourceNode): void {
    const current = soundings.at(-1);
    if (playing.delete(source) && playing.size === 0 && current) current.endedAt = Date.now();
  }

  AudioBufferSourceNode.prototype.start = function (this: AudioBufferSourceNode, when?: number) {
    start.call(this, when);
    // The words that a test speaks into the microphone are played too, but only the voice is given a time.
    if (when === undefined) return;
    const leadMs = Math.max(0, when - this.context.currentTime) * 1000;
    if (playing.size === 0) soundings.push({ startedAt: Date.now() + leadMs, endedAt: null });
    playing.add(this);
    this.addEventListener('ended', () => noteEnded(this));
  };
  AudioBufferSourceNode.prototype.stop = function (this: AudioBufferSourceNode) {
    stop.call(this);
    noteEnded(this);
  };
}

/** What really comes out of the audio page, whatever the app believes it is doing. */
export class Loudspeaker {
  private constructor(private readonly audioPage: Frame) {}

  static async of(pavu: RunningPavu): Promise<Loudspeaker> {
    const audioPage = await pavu.frame('audio');
    await audioPage.evaluate(tapSounds);
    return new Loudspeaker(audioPage);
  }

  /** When the first sound after `time` began. */
  soundAfter(time: number): Promise<number> {
    return waitFor(
      'a sound',
      async () => (await this.soundings()).find(({ startedAt }) => startedAt >= time)?.startedAt,
    );
  }

  /** When the latest sound ended, once it has. */
  silence(): Promise<number> {
    return waitFor('silence', async () => (await this.soundings()).at(-1)?.endedAt);
  }

  private soundings(): Promise<Sounding[]> {
    return this.audioPage.evaluate((): Sounding[] => Reflect.get(window, 'soundings'));
  }
}
