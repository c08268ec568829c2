/*
 * Allows one meeting recording at a time and reports each outcome as an event. A start is held in
 * `pendingStart` while the devices open and moves to `activeRecording` once the recorder runs;
 * either one blocks another start. A recording ends through `finish` or, when the recorder fails,
 * through `abandon`. Both check that it is still the active one, so its end is reported once.
 */
import { recordingMimeType, type SendAudioEvent } from '@common/voice/audioProtocol';
import { BothSides, microphoneFailure } from '../capture/bothSides';
import { Recording } from './recording';

/** Starts and stops meeting recordings, one at a time. */
export class MeetingCapture {
  private pendingStart: { recordingId: string; work: Promise<void> } | null = null;
  private activeRecording: { recording: Recording; isStopping: boolean } | null = null;

  constructor(private readonly send: SendAudioEvent) {}

  async start(recordingId: string, microphoneLabel: string | null): Promise<void> {
    if (this.activeRecording || this.pendingStart) {
      this.sendRecordingError(recordingId, 'A meeting is already being recorded');
      return;
    }
    const work = BothSides.open(microphoneLabel, 'Meeting recording').then(
      (sides) => this.record(recordingId, sides),
      (error) => this.sendRecordingError(recordingId, microphoneFailure(error)),
    );
    // No `await` lies between the check above and this line, so two starts cannot both get
    // through.
    this.pendingStart = { recordingId, work };
    await work;
    this.pendingStart = null;
  }

  async stop(recordingId: string): Promise<void> {
    // Failures are reported inside `work`, so after this wait a failed start simply leaves nothing
    // active, and the check below answers for it.
    if (this.pendingStart?.recordingId === recordingId) await this.pendingStart.work;
    const active = this.activeRecording;
    if (active?.recording.recordingId !== recordingId) {
      this.sendRecordingError(recordingId, 'No meeting is being recorded');
      return;
    }
    await this.finish(active.recording);
  }

  /** With a `failure` too, all that was heard goes out first. */
  private async finish(recording: Recording, failure?: string): Promise<void> {
    const active = this.activeRecording;
    // A second stop, or a microphone lost during a stop, ends here without an event.
    if (active?.recording !== recording || active.isStopping) return;

    const { recordingId } = recording;
    active.isStopping = true;
    const durationSeconds = await recording.finish();
    // A recorder that failed while it was stopping has been reported as failed.
    if (this.activeRecording !== active) return;
    // Cleared only after the last piece is out, so a new start is refused until then.
    this.activeRecording = null;
    if (failure) this.sendRecordingError(recordingId, failure);
    else this.send({ type: 'meetingRecordingStopped', recordingId, durationSeconds, mimeType: recordingMimeType });
  }

  private async record(recordingId: string, sides: BothSides): Promise<void> {
    const recording = new Recording(recordingId, sides, this.send);
    try {
      await recording.start((reason) => this.abandon(recording, reason));
      this.activeRecording = { recording, isStopping: false };
      this.send({ type: 'meetingRecordingStarted', recordingId, isSystemAudioCaptured: sides.isSystemAudioCaptured });
      // Comes after `activeRecording` is set, since `finish` ignores a recording that is not
      // active.
      recording.watchSides((message) => void this.finish(recording, message));
    } catch (error) {
      recording.releaseResources();
      this.sendRecordingError(recordingId, `Couldn't start recording: ${error}`);
    }
  }

  /**
   * Unlike `finish`, this doesn't wait for the recorder or for pieces still being read.
   */
  private abandon(recording: Recording, reason: string): void {
    if (this.activeRecording?.recording !== recording) return;
    this.activeRecording = null;
    recording.releaseResources();
    this.sendRecordingError(recording.recordingId, `Recording failed: ${reason}`);
  }

  private sendRecordingError(recordingId: string, message: string): void {
    this.send({ type: 'meetingRecordingError', recordingId, message });
  }
}
