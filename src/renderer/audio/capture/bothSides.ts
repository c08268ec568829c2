import { hasEnded, openMicrophone, stopTracks, whenEnded } from '@renderer/shared/audio/microphones';

const openTimeoutMs = 8000;
/** System audio comes only with a screen capture, so the picture is as small as it can be. */
const carrierVideo = { frameRate: 1, width: 64, height: 64 };
/** The system needs a moment to settle on another default input. */
const reopenDelaysMs = [0, 300, 1000];
/** A microphone that ends sooner than this after it was reopened counts as a try that failed. */
const steadyAfterMs = 500;

interface SidesWatcher {
  /** The microphone ended, and the system's default one has been opened in its place. */
  onMicrophoneReplaced(stream: MediaStream): void;
  onMicrophoneLost(message: string): void;
  onSystemAudioEnded(): void;
}

/** The user, and the other people in the call when the system lets them be heard. */
export class BothSides {
  private isReleased = false;
  private reopenTries = 0;
  private reopenedAtMs = 0;

  private constructor(
    public micStream: MediaStream,
    readonly systemStream: MediaStream | null,
    private readonly activity: string,
  ) {}

  /** Only the microphone can make this fail. `activity` names the caller in warnings. */
  static async open(microphoneLabel: string | null, activity: string): Promise<BothSides> {
    const micStream = await openMicrophone(microphoneLabel);
    return new BothSides(micStream, await openSystemAudio(activity), activity);
  }

  get isSystemAudioCaptured(): boolean {
    return this.systemStream !== null && !hasEnded(this.systemStream);
  }

  /** A track that has ended gives only zeros. The watcher hears nothing after `release`. */
  watch(watcher: SidesWatcher): void {
    this.watchMicrophone(watcher);
    if (!this.systemStream) return;
    whenEnded(this.systemStream, () => {
      if (this.isReleased) return;
      console.warn(`⚠️ ${this.activity}: system audio ended`);
      watcher.onSystemAudioEnded();
    });
  }

  release(): void {
    this.isReleased = true;
    stopTracks(this.micStream);
    stopTracks(this.systemStream);
  }

  private watchMicrophone(watcher: SidesWatcher): void {
    whenEnded(this.micStream, () => {
      if (this.isReleased) return;
      console.warn(`⚠️ ${this.activity}: microphone ended`);
      stopTracks(this.micStream);
      if (performance.now() - this.reopenedAtMs >= steadyAfterMs) this.reopenTries = 0;
      void this.reopenMicrophone(watcher, new Error('it keeps being disconnected'));
    });
  }

  private async reopenMicrophone(watcher: SidesWatcher, lastProblem: unknown): Promise<void> {
    const delayMs = reopenDelaysMs[this.reopenTries++];
    if (delayMs === undefined) return watcher.onMicrophoneLost(microphoneFailure(lastProblem));
    await new Promise((resolve) => setTimeout(resolve, delayMs));
    if (this.isReleased) return;
    try {
      this.micStream = await inTime(openMicrophone(null));
      if (this.isReleased) return stopTracks(this.micStream);
      this.reopenedAtMs = performance.now();
      watcher.onMicrophoneReplaced(this.micStream);
      console.log(`🎤 ${this.activity}: going on with the default microphone`);
      this.watchMicrophone(watcher);
    } catch (error) {
      stopTracks(this.micStream);
      if (!this.isReleased) await this.reopenMicrophone(watcher, error);
    }
  }
}

export function microphoneFailure(error: unknown): string {
  return `Couldn't start the microphone: ${error}`;
}

async function openSystemAudio(activity: string): Promise<MediaStream | null> {
  try {
    const stream = await inTime(navigator.mediaDevices.getDisplayMedia({ audio: true, video: carrierVideo }));
    if (stream.getAudioTracks().length > 0) return stream;
    console.warn(`⚠️ ${activity}: no system audio track; using the mic only`);
    stopTracks(stream);
  } catch (error) {
    console.warn(`⚠️ ${activity}: system audio unavailable; using the mic only: ${error}`);
  }
  return null;
}

/** A stream that comes too late is closed. */
function inTime(opening: Promise<MediaStream>): Promise<MediaStream> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(new Error('timed out'));
      opening.then(stopTracks, reject);
    }, openTimeoutMs);
    opening.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
