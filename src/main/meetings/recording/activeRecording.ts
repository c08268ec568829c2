/*
 * Records one meeting into a file, with the audio page capturing and this side writing the chunks
 * that arrive as events. `start` subscribes to those events, sends the command and waits for the
 * first of three things: sound, a failure or the timeout. `finalize` asks the page to stop, waits
 * for its last events, and then closes the file and returns its description. An object serves one
 * recording, since its id, file and promises are made once, at construction.
 */
import { randomUUID } from 'node:crypto';
import { createWriteStream, type WriteStream } from 'node:fs';
import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { AudioEvent, SpeechSpan } from '@common/voice/audioProtocol';
import { recordingMimeType } from '@common/voice/audioProtocol';
import { within } from '@main/shell/timing';
import { ownerOnly } from '@main/shell/userData';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import type { RecordedMeeting } from './meetingUpload';
import { recordingPath, removeFile } from './recordingsFolder';

const defaultMimeType = recordingMimeType;
const startTimeoutMs = 20 * secondMs;
const stopTimeoutMs = 15 * secondMs;
const tooSlowToStart = 'The recording didn’t start in time. Check the microphone and try again.';

interface RecordingListener {
  /** A failure once the recording runs; an earlier one fails `start`. */
  onBroken(message: string): void;
  /** Something other than its length has changed in `soFar`. */
  onChange(): void;
}

/** One recording, from the command that starts it to its closed file. The audio page does the capturing. */
export class ActiveRecording {
  private readonly recordingId = randomUUID();
  private readonly filePath = recordingPath(this.recordingId);
  /**
   * Opened at construction, before the microphone is asked for, so the first chunk finds a file.
   * `close` therefore has to run even for a start that failed.
   */
  private readonly file: WriteStream = createWriteStream(this.filePath, { flags: 'a', mode: ownerOnly });
  /**
   * Registered at once, so the event can't be missed. A stream that broke also emits `close`, so
   * waiting for it ends after a write error too.
   */
  private readonly fileClosed = new Promise<void>((resolve) => this.file.once('close', resolve));
  /** Gives what kept it from starting, or null. */
  private readonly startOutcome = Promise.withResolvers<string | null>();
  private readonly pageStopped = Promise.withResolvers<void>();

  private readonly micActivity: SpeechSpan[] = [];
  private startedAt: number | null = null;
  private isSystemAudioCaptured = false;
  private mimeType: string = defaultMimeType;
  /**
   * Set once the page has stopped or failed. From then on its events are ignored and nobody asks
   * it to stop.
   */
  private rendererStopped: { durationSeconds: number | null } | null = null;
  private finalizingPromise: Promise<RecordedMeeting> | null = null;

  constructor(private readonly listener: RecordingListener) {
    this.file.on('error', (error) => this.fail(`Couldn’t save the recording: ${error.message}`));
  }

  get hasStarted(): boolean {
    return this.startedAt !== null;
  }

  /**
   * Stays true once the recording is finished, as the promise is kept.
   */
  get isFinalizing(): boolean {
    return this.finalizingPromise !== null;
  }

  get soFar(): RecordedMeeting {
    const { filePath, mimeType, micActivity, isSystemAudioCaptured } = this;
    const endedAt = Date.now();
    const startedAt = this.startedAt ?? endedAt;
    // The page's own measure comes first. While the page still records, or after it failed, the
    // clock is used: started at 10:00:00 and read at 10:01:30 gives 90. Before the start both
    // times are equal, which gives 0.
    const durationSeconds = this.rendererStopped?.durationSeconds ?? (endedAt - startedAt) / secondMs;
    return { filePath, mimeType, durationSeconds, micActivity, isSystemAudioCaptured, startedAt, endedAt };
  }

  /** Resolves once sound is flowing. A start that fails leaves no file and no open microphone. */
  async start(preferredMicrophoneLabel: string | null): Promise<{ isSystemAudioCaptured: boolean }> {
    const { recordingId } = this;
    // Subscribed before the command goes out, so that a quick answer is not missed.
    audioWindowBridge.on('audioEvent', this.handleAudioEvent).on('crashed', this.handlePageFailure);
    audioWindowBridge
      .send({ type: 'startMeetingRecording', recordingId, preferredMicrophoneLabel })
      .catch((error) => this.fail(errorMessage(error)));

    const problem = await within(startTimeoutMs, this.startOutcome.promise, tooSlowToStart);
    if (problem === null) return { isSystemAudioCaptured: this.isSystemAudioCaptured };
    // The page may still be opening the microphone; this also ends a start that it completes later.
    if (!this.rendererStopped) this.askPageToStop();
    // The file is closed before it is removed, so no write is still pending on it.
    await this.close();
    await removeFile(this.filePath);
    throw new Error(problem);
  }

  cancelStart(): void {
    // The first outcome wins, so this has no effect on a recording that has already started.
    this.startOutcome.resolve('The recording was discarded.');
  }

  /** Whoever asks while it is being finished gets the same result. */
  finalize(): Promise<RecordedMeeting> {
    // Kept as a promise, so that a second caller can't stop the page or close the file again.
    this.finalizingPromise ??= this.stopAndClose();
    return this.finalizingPromise;
  }

  private async stopAndClose(): Promise<RecordedMeeting> {
    // A page that stopped or failed by itself has nothing more to send. Otherwise the wait lasts
    // up to 15 seconds, and the recording is then closed with what has arrived.
    if (!this.rendererStopped) {
      this.askPageToStop();
      await within(stopTimeoutMs, this.pageStopped.promise, undefined);
    }
    // Read after the page's last event, which brings the type and the duration, and before
    // closing, so that the time it takes to close doesn't count.
    const recorded = this.soFar;
    await this.close();
    return recorded;
  }

  private askPageToStop(): void {
    // A page that can't be reached will send nothing more, so there is nothing to wait for.
    audioWindowBridge
      .send({ type: 'stopMeetingRecording', recordingId: this.recordingId })
      .catch(() => this.pageStopped.resolve());
  }

  private close(): Promise<void> {
    // Unsubscribed before the file ends, so that no late chunk is written to an ended stream.
    audioWindowBridge.off('audioEvent', this.handleAudioEvent).off('crashed', this.handlePageFailure);
    this.file.end();
    return this.fileClosed;
  }

  /**
   * An arrow function in a field, because `off` needs the same reference that `on` was given.
   */
  private readonly handleAudioEvent = (event: AudioEvent): void => {
    // The page's events reach every listener on the bridge, so those of another recording are told
    // apart by the id.
    if (!('recordingId' in event) || event.recordingId !== this.recordingId || this.rendererStopped) return;
    switch (event.type) {
      case 'meetingRecordingStarted':
        this.startedAt = Date.now();
        this.isSystemAudioCaptured = event.isSystemAudioCaptured;
        this.startOutcome.resolve(null);
        break;
      case 'meetingAudioChunk':
        // After a write error the stream takes no more, and chunks that still arrive are dropped.
        if (this.file.writable) this.file.write(event.data);
        break;
      case 'meetingMicActivity':
        this.micActivity.push(...event.spans);
        this.listener.onChange();
        break;
      case 'meetingSystemAudioEnded':
        this.isSystemAudioCaptured = false;
        this.listener.onChange();
        break;
      case 'meetingRecordingStopped':
        this.mimeType = event.mimeType;
        this.notePageStopped(event.durationSeconds);
        break;
      case 'meetingRecordingError':
        this.handlePageFailure(event.message);
        break;
    }
  };

  private readonly handlePageFailure = (message: string): void => {
    // Noted before the failure is passed on, so that a listener that finalizes at once, or a
    // `start` that gives up, doesn't ask a broken page to stop. Null leaves the duration to the
    // clock.
    this.notePageStopped(null);
    this.fail(message);
  };

  private notePageStopped(durationSeconds: number | null): void {
    this.rendererStopped = { durationSeconds };
    this.pageStopped.resolve();
  }

  private fail(message: string): void {
    // Once sound has flowed `start` has already returned, so only the listener can still be told.
    if (this.hasStarted) this.listener.onBroken(message);
    else this.startOutcome.resolve(message);
  }
}
