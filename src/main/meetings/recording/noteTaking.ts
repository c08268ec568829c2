import { EventEmitter } from 'node:events';
import { errorMessage } from '@common/errors';
import { idleRecordingState, type MeetingRecordingState } from '@common/meetings/meetingsState';
import type { StartOutcome } from '@common/startOutcome';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import { Generation } from '@main/shell/generation';
import { getSetting } from '@main/shell/settingsStore';
import { memoryVocabulary } from '@main/voice/vocabulary/memoryVocabulary';
import type { MeetingsManagerHost } from '../meetingsManagerHost';
import { MeetingRecorder } from './meetingRecorder';
import { minimumRecordingSeconds, type RecordedMeeting, type UnsentRecording } from './meetingUpload';
import type { RecordingOutbox } from './recordingOutbox';

const maximumKeyterms = 50;

/** `message` is the sentence to tell the user. */
export type StopOutcome = { isStopped: boolean; message: string };

type ShowState = (changes: Partial<MeetingRecordingState>) => void;

/** Takes a recording through its phases, from the first sound to its first upload. */
export class NoteTaking extends EventEmitter<{ change: [] }> {
  state = idleRecordingState;
  private readonly recorder = new MeetingRecorder();
  /** Who started the recording in hand. */
  private userId: string | null = null;
  /** Why the latest recording stopped by itself. It stays on show after the upload, which may take only a moment. */
  private stopReason: string | null = null;
  /** Advances with starts and discards: work that one of them has overtaken no longer writes the state. */
  private readonly generation = new Generation();
  /** Settles once the recorder has let go of the previous recording. */
  private recorderFree: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly host: MeetingsManagerHost,
    private readonly outbox: RecordingOutbox,
  ) {
    super();
    this.recorder.on('error', (reason) => {
      console.warn(`⚠️ Meeting recording: ${reason}`);
      void this.stop({ reason });
    });
    this.recorder.on('change', () => this.noteRecording());
  }

  get isRecording(): boolean {
    return this.state.phase === 'starting' || this.state.phase === 'recording';
  }

  async start(title?: string): Promise<StartOutcome> {
    if (!this.host.isAvailable()) return { isStarted: false, message: "Meeting notes aren't available right now." };
    if (this.isRecording) return { isStarted: true, message: 'Already taking notes.' };
    this.generation.advance();
    this.userId = this.host.userId();
    this.stopReason = null;
    const show = this.stateWriter();
    show({ ...idleRecordingState, phase: 'starting', title: title?.trim() || null });
    try {
      const { isSystemAudioCaptured } = await this.startRecorder();
      show({ phase: 'recording', startedAt: Date.now(), isSystemAudioCaptured });
      this.noteRecording();
      console.log(`🎙️ Meeting notes started${isSystemAudioCaptured ? '' : ' (mic only: system audio unavailable)'}`);
      const message = isSystemAudioCaptured
        ? 'Taking notes. Recording your mic and the call audio.'
        : "Taking notes, but only your side: the call's audio couldn't be recorded.";
      return { isStarted: true, message };
    } catch (error) {
      const message = errorMessage(error);
      show({ ...idleRecordingState, error: message });
      return { isStarted: false, message };
    }
  }

  /** Resolves once the recording is uploaded. */
  async stop({ reason }: { reason?: string } = {}): Promise<StopOutcome> {
    const { phase, title } = this.state;
    const { userId } = this;
    if (phase !== 'recording') return { isStopped: false, message: "Pavu isn't taking notes right now." };
    const show = this.stateWriter();
    this.stopReason = reason ?? null;
    show({ phase: 'uploading', error: this.stopReason });
    try {
      const recorded = await this.occupyRecorder(this.recorder.stop());
      if (recorded.durationSeconds < minimumRecordingSeconds) {
        await this.outbox.drop(recorded);
        const tooShort = 'That was too short to take notes on.';
        show({ ...idleRecordingState, error: reason ? `${reason}. ${tooShort}` : tooShort });
        return { isStopped: true, message: 'That was too short to take notes on, so I dropped it.' };
      }
      await this.outbox.send(toUnsent(recorded, title, userId));
      show({ ...idleRecordingState, error: reason ?? null });
      return { isStopped: true, message: 'Got it. Writing up the notes now; usually under a minute.' };
    } catch (error) {
      const problem = placeErrorText(error);
      console.warn(`⚠️ Meeting upload failed: ${problem}`);
      show({ ...idleRecordingState, error: `Couldn't send the recording: ${problem}` });
      return { isStopped: false, message: `I couldn't send the recording to be transcribed: ${problem}` };
    }
  }

  async discard(): Promise<void> {
    if (!this.isRecording) return;
    // While it is starting, the recorder may still be finishing the recording before.
    const running = this.state.phase === 'recording' ? this.recorder.soFar : null;
    this.generation.advance();
    this.stateWriter()(idleRecordingState);
    await Promise.all([running && this.outbox.drop(running), this.occupyRecorder(this.recorder.discard())]);
    console.log('🎙️ Meeting notes discarded');
  }

  /** For a session that ends under a recording: the microphone closes, and what it heard waits for its owner. */
  async setAside(): Promise<void> {
    const ended = this.state.phase === 'recording' ? this.stop() : this.discard();
    this.stopReason = null;
    this.generation.advance();
    this.stateWriter()(idleRecordingState);
    await ended;
  }

  /** For when the recording that could not be sent has been sent after all. */
  clearError(): void {
    if (this.state.phase === 'idle') this.stateWriter()({ error: this.stopReason });
  }

  /** Keeps the outbox's record, and what is shown, up to date with the running recording. */
  noteRecording(): void {
    const { soFar } = this.recorder;
    if (this.state.phase !== 'recording' || !soFar) return;
    this.outbox.expect(toUnsent(soFar, this.state.title, this.userId));
    const { isSystemAudioCaptured } = soFar;
    if (isSystemAudioCaptured !== this.state.isSystemAudioCaptured) this.stateWriter()({ isSystemAudioCaptured });
  }

  private async startRecorder() {
    const { host } = this;
    const { signal } = this.generation;
    const maxDurationMinutes = host.maxRecordingMinutes();
    if (maxDurationMinutes <= 0) throw new Error("This cloud keeps your tasks, but it doesn't write up meetings.");
    const throwIfDiscarded = () => {
      if (signal.aborted) throw new Error('The recording was discarded.');
    };
    await this.recorderFree;
    throwIfDiscarded();
    const preferredMicrophoneLabel = host.preferredMicrophoneLabel();
    const started = await this.occupyRecorder(this.recorder.start({ preferredMicrophoneLabel, maxDurationMinutes }));
    throwIfDiscarded();
    return started;
  }

  private occupyRecorder<Result>(work: Promise<Result>): Promise<Result> {
    this.recorderFree = Promise.allSettled([this.recorderFree, work]);
    return work;
  }

  private stateWriter(): ShowState {
    const { signal } = this.generation;
    return (changes) => {
      if (signal.aborted) return;
      this.state = { ...this.state, ...changes };
      this.emit('change');
    };
  }
}

function toUnsent(recorded: RecordedMeeting, title: string | null, userId: string | null): UnsentRecording {
  const { keepAudio } = getSetting('meetingsSettings');
  return { ...recorded, keepAudio, title, keyterms: memoryVocabulary.getNames(maximumKeyterms), userId };
}
