/*
 * Runs one meeting recording at a time and turns it into a `RecordedMeeting`. A recording ends
 * through `stop`, through `discard`, or by itself at the time limit or when it breaks. These ends
 * meet in `finalize`, which stops the limit timer and empties the slot once the recording is
 * finished. The promise of one that ended by itself is held until `stop`, `discard` or the next
 * `start` takes it.
 */
import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { minuteMs } from '@common/durations';
import { Timer } from '@main/shell/timing';
import { installSystemAudioHandler } from '@main/voice/listening/systemAudioHandler';
import { ActiveRecording } from './activeRecording';
import type { RecordedMeeting } from './meetingUpload';
import { recordingsDirectory, removeFile } from './recordingsFolder';

const ownerOnlyFolder = 0o700;

interface RecordingOptions {
  /** Null for the system's default. */
  preferredMicrophoneLabel: string | null;
  maxDurationMinutes: number;
}

/** Holds at most one recording. `error` says why one stopped by itself; its result then waits for the next `stop`. */
export class MeetingRecorder extends EventEmitter<{ error: [message: string]; change: [] }> {
  private activeRecording: ActiveRecording | null = null;
  private autoStopPromise: Promise<RecordedMeeting> | null = null;
  private readonly maxDurationTimer = new Timer();

  /** The recording that is running or being finished, as it stands. */
  get soFar(): RecordedMeeting | null {
    return this.activeRecording?.hasStarted ? this.activeRecording.soFar : null;
  }

  async start({ preferredMicrophoneLabel, maxDurationMinutes }: RecordingOptions) {
    if (this.activeRecording) throw new Error('A meeting is already being recorded.');
    if (this.takeAutoStopped()) {
      console.warn(
        '⚠️ Meeting recording: an auto-stopped recording was never collected; it stays on disk until cleanup',
      );
    }
    installSystemAudioHandler();
    mkdirSync(recordingsDirectory(), { recursive: true, mode: ownerOnlyFolder });

    const recording = new ActiveRecording({
      onBroken: (message) => this.stopOnItsOwn(message),
      onChange: () => this.emit('change'),
    });
    // Fills the slot before the wait below, so that a second `start` is refused and `discard` can
    // reach a start that is still under way.
    this.activeRecording = recording;
    try {
      const started = await recording.start(preferredMicrophoneLabel);
      const limitReached = `Stopped at the ${describeDurationLimit(maxDurationMinutes)} limit`;
      // A stop may have begun during the wait. `finalize` has then already stopped the timer, and
      // starting it here would let it outlive its recording.
      if (!recording.isFinalizing)
        this.maxDurationTimer.start(maxDurationMinutes * minuteMs, () => this.stopOnItsOwn(limitReached));
      return started;
    } catch (error) {
      this.activeRecording = null;
      throw error;
    }
  }

  async stop(): Promise<RecordedMeeting> {
    // One that stopped by itself comes first: its promise may be the last hold on the result, as
    // the slot may be empty by now.
    const recorded = this.takeAutoStopped() ?? this.finalize();
    if (!recorded) throw new Error('No meeting is being recorded.');
    return recorded;
  }

  /** Ends whatever there is, a start that is still under way too, and deletes its file. */
  async discard(): Promise<void> {
    // One that is being finished for a stop is that caller's.
    if (this.activeRecording?.isFinalizing && !this.autoStopPromise) return;
    this.activeRecording?.cancelStart();
    const recorded = await (this.takeAutoStopped() ?? this.finalize());
    if (recorded) await removeFile(recorded.filePath);
  }

  private stopOnItsOwn(message: string): void {
    // The first reason wins. A break reported while the recording is being finished neither
    // replaces the held promise nor emits again.
    if (!this.activeRecording || this.activeRecording.isFinalizing) return;
    // Must be stored before the event: listeners run synchronously, and one that calls `stop` at
    // once collects this promise.
    this.autoStopPromise = this.finalize();
    this.emit('error', message);
  }

  private takeAutoStopped(): Promise<RecordedMeeting> | null {
    const held = this.autoStopPromise;
    this.autoStopPromise = null;
    return held;
  }

  private finalize(): Promise<RecordedMeeting> | null {
    const recording = this.activeRecording;
    if (!recording?.hasStarted) return null;
    this.maxDurationTimer.stop();
    return recording.finalize().finally(() => {
      // Runs after a failed finish too, so a failure does not block the next start.
      if (this.activeRecording === recording) this.activeRecording = null;
    });
  }
}

/**
 * Whole hours read as hours: 180 gives "3-hour", but 90 gives "90-minute".
 */
function describeDurationLimit(minutes: number): string {
  return minutes % 60 === 0 ? `${minutes / 60}-hour` : `${minutes}-minute`;
}
