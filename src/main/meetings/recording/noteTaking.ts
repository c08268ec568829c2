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
import type { RecordingOutbox } from './recordingOutbox';
import { removeFile } from './recordingsFolder';

const minimumRecordingSeconds = 5;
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
  }

  get isRecording(): boolean {
    return this.state.phase === 'starting' || this.state.phase === 'recording';
  }

  async start(title?: string): Promise<StartOutcome> {
    if (!this.host.isAvailable()) return { isStarted: false, message: "Meeting notes aren't available right now." };
    if (this.isRecording) return { isStarted: true, message: 'Already taking notes.' };
    this.generation.advance();
    this.userId = this.host.userId();
    const show = this.stateWriter();
    show({ ...idleRecordingState, phase: 'starting', title: title?.trim() || null });
    try {
      const { isSystemAudioCaptured } = await this.startRecorder();
      show({ phase: 'recording', startedAt: Date.now(), isSystemAudioCaptured });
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
    show({ phase: 'uploading', error: reason ?? null });
    try {
      const recorded = await this.occupyRecorder(this.recorder.stop());
      if (recorded.durationSeconds < minimumRecordingSeconds) {
        await removeFile(recorded.filePath);
        show({ ...idleRecordingState, error: 'That was too short to take notes on.' });
        return { isStopped: true, message: 'That was too short to take notes on, so I dropped it.' };
      }
      const { keepAudio } = getSetting('meetingsSettings');
      const keyterms = memoryVocabulary.getNames(maximumKeyterms);
      await this.outbox.send({ ...recorded, keepAudio, title, keyterms, userId });
      show(idleRecordingState);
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
    this.generation.advance();
    this.stateWriter()(idleRecordingState);
    await this.occupyRecorder(this.recorder.discard());
    console.log('🎙️ Meeting notes discarded');
  }

  /** For a session that ends under a recording: the microphone closes, and what it heard waits for its owner. */
  async setAside(): Promise<void> {
    const ended = this.state.phase === 'recording' ? this.stop() : this.discard();
    this.generation.advance();
    this.stateWriter()(idleRecordingState);
    await ended;
  }

  /** For when the recording that could not be sent has been sent after all. */
  clearError(): void {
    if (this.state.phase === 'idle') this.stateWriter()({ error: null });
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
