import type { Frame } from 'playwright-core';
import type { RunningPavu } from './runningPavu';
import { waitFor } from './waitFor';

/** A stretch of unbroken sound, in milliseconds since the epoch. It has no end while it plays. */
interface Sounding {
  startedAt: number;
  endedAt: number | null;
}

/** One buffer that was handed to the speakers. Times are seconds on the playback clock. */
interface Piece {
  scheduledAt: number;
  startsAt: number;
  endedAt: number | null;
  duration: number;
  length: number;
  firstSample: number | undefined;
}

/** Runs in the audio page. A sound counts from when it is due on the playback clock until it ends or is stopped. */
function tapSounds(): void {
  const soundings: Sounding[] = [];
  const pieces: Piece[] = [];
  const playing = new Set<AudioBufferSourceNode>();
  const { start, stop } = AudioBufferSourceNode.prototype;
  Reflect.set(window, 'soundings', soundings);
  Reflect.set(window, 'pieces', pieces);

  function notePiece(source: AudioBufferSourceNode, startsAt: number): void {
    const { buffer, context } = source;
    if (!buffer) return;
    const { duration, length } = buffer;
    const [firstSample] = buffer.getChannelData(0);
    const piece: Piece = { scheduledAt: context.currentTime, startsAt, endedAt: null, duration, length, firstSample };
    pieces.push(piece);
    source.addEventListener('ended', () => {
      piece.endedAt = context.currentTime;
    });
  }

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
    notePiece(this, when);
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

  async isSounding(): Promise<boolean> {
    return (await this.soundings()).at(-1)?.endedAt === null;
  }

  /** When the latest sound ended, once it has. */
  silence(): Promise<number> {
    return waitFor('silence', async () => (await this.soundings()).at(-1)?.endedAt);
  }

  /** Everything scheduled so far, in that order. */
  pieces(): Promise<Piece[]> {
    return this.audioPage.evaluate((): Piece[] => Reflect.get(window, 'pieces'));
  }

  private soundings(): Promise<Sounding[]> {
    return this.audioPage.evaluate((): Sounding[] => Reflect.get(window, 'soundings'));
  }
}
