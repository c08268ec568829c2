/*
 * Joins note taking, the outbox of recordings, the watch on meetings being written up and the
 * cloud calls into one state, which goes out with each `change` event. A recording that the outbox
 * has uploaded is handed to the watch, and the outcome found there decides whether the local audio
 * is deleted or kept for a retry. Edits pass through `mutate`, which moves `revision` whether they
 * succeed or not. Answers that can arrive after a change of user are checked against the signal of
 * `userGeneration`, which has to be taken before the wait.
 */
import { EventEmitter } from 'node:events';
import { dayMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { Meeting, MeetingDetail } from '@common/meetings/meeting';
import {
  emptyMeetingsState,
  type MeetingsSettings,
  type MeetingsState,
  type VoiceEnrollmentResult,
  type VoiceProfile,
} from '@common/meetings/meetingsState';
import type { AddOutcome, Task, TaskChanges } from '@common/meetings/task';
import type { StartOutcome } from '@common/startOutcome';
import { cutTo } from '@common/text';
import { isAnswerLost, placeErrorText } from '@main/shell/cloud/cloudErrors';
import { Generation } from '@main/shell/generation';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import * as meetingsApi from './meetingsApi';
import type { MeetingsManagerHost } from './meetingsManagerHost';
import { newTaskOf, type TaskRequest } from './newTask';
import { ProcessingWatch } from './processingWatch';
import { NoteTaking, type StopOutcome } from './recording/noteTaking';
import { RecordingOutbox } from './recording/recordingOutbox';
import { cleanupStale, dropLocalCopy } from './recording/recordingsFolder';
import { retryWriteUp } from './retryWriteUp';
import * as tasksApi from './tasksApi';

const maximumMeetingTitleLength = 120;
const maximumSpeakerLabelLength = 60;
/**
 * Limits the recent meetings read at a refresh, whatever their status, and so also the watches
 * that one refresh can resume.
 */
const maximumResumedWatches = 20;

interface MeetingsEvents {
  change: [MeetingsState];
  meetingReady: [MeetingDetail];
  meetingFailed: [{ meetingId: string; title: string; reason: string }];
  meetingNotice: [{ meetingId: string; title: string; message: string }];
}

/**
 * Owns the recording in hand, the meetings being written up, and every change of meetings and tasks. Reading them
 * needs no manager: see `meetingsApi` and `tasksApi`.
 */
export class MeetingsManager extends EventEmitter<MeetingsEvents> {
  private readonly notes: NoteTaking;
  private readonly outbox: RecordingOutbox;
  private readonly processing = new ProcessingWatch();
  /**
   * Meetings whose retry has no outcome yet. It blocks a second retry and is shown in the state.
   */
  private readonly retrying = new Set<string>();
  private voiceProfile = emptyMeetingsState.voiceProfile;
  private revision = 0;
  /** Advances when the user changes, so that a late answer about the previous one is dropped. */
  private readonly userGeneration = new Generation();

  constructor(private readonly host: MeetingsManagerHost) {
    super();
    // The outbox has to exist first, because note taking is given it.
    this.outbox = new RecordingOutbox(host);
    this.notes = new NoteTaking(host, this.outbox);
    this.notes.on('change', () => this.emitChange());
    this.outbox
      .on('change', () => this.emitChange())
      .on('uploaded', (meeting) => {
        this.notes.clearError();
        this.awaitNotes(meeting);
      });
    this.processing.on('change', () => this.emitChange()).on('ended', (meeting) => void this.reportOutcome(meeting));
    void cleanupStale();
  }

  get state(): MeetingsState {
    // Built anew on each read, with the retrying ids copied, so a state that was handed out
    // doesn't change when the set does.
    return {
      isAvailable: this.host.isAvailable(),
      recording: this.notes.state,
      hasUnsentRecording: this.outbox.hasWaiting,
      processingMeetingIds: this.processing.meetingIds,
      retryingMeetingIds: [...this.retrying],
      voiceProfile: this.voiceProfile,
      settings: getSetting('meetingsSettings'),
      revision: this.revision,
    };
  }

  get isRecording(): boolean {
    return this.notes.isRecording;
  }

  /** Catches up with the cloud, which may still be writing up, or waiting for, a meeting from before a restart. */
  async refresh(): Promise<void> {
    this.emitChange();
    // The two run side by side. `readCloud` catches its own errors, so a cloud that can't be read
    // doesn't make this reject.
    if (this.host.isAvailable()) await Promise.all([this.readCloud(), this.outbox.sendWaiting()]);
  }

  forgetUser(): void {
    // Comes first, so that a voice profile still being fetched is already out of date when the
    // field is cleared below. In the other order nothing would change as long as both stay in one
    // synchronous run; an await between them would let the old profile back in.
    this.stopWatching();
    void this.notes.setAside();
    this.voiceProfile = emptyMeetingsState.voiceProfile;
    this.emitChange();
  }

  /**
   * Ends what runs for the current user in the background, but leaves the recording in hand and
   * the voice profile as they are; `forgetUser` sees to those.
   */
  stopWatching(): void {
    this.userGeneration.advance();
    this.processing.forgetAll();
    this.outbox.standDown();
  }

  setSettings(changes: Partial<MeetingsSettings>): void {
    // Settings that `changes` doesn't name keep their stored value.
    setSetting('meetingsSettings', { ...getSetting('meetingsSettings'), ...changes });
    this.notes.noteRecording();
    this.emitChange();
  }

  start(title?: string): Promise<StartOutcome> {
    return this.notes.start(title);
  }

  stop(): Promise<StopOutcome> {
    return this.notes.stop();
  }

  discard(): Promise<void> {
    return this.notes.discard();
  }

  async retryMeeting(meetingId: string): Promise<void> {
    // A second upload of the same recording would make a second meeting.
    if (this.retrying.has(meetingId)) return;
    const { signal } = this.userGeneration;
    this.retrying.add(meetingId);
    this.emitChange();
    const outcome = await retryWriteUp(meetingId);
    this.retrying.delete(meetingId);
    // The user has changed meanwhile. The id has left `retrying`, so the state is sent out, but
    // the new user gets neither a watch nor a notice.
    if (signal.aborted) return this.emitChange();
    // Watches the meeting in the outcome, whose id can differ from `meetingId` when the recording
    // was uploaded again.
    if ('meeting' in outcome) return this.awaitNotes(outcome.meeting);
    // The cloud may have taken a retry whose answer was lost.
    this.bumpRevision();
    this.emit('meetingNotice', { meetingId, title: 'Meeting notes', message: outcome.problem });
  }

  async renameMeeting(meetingId: string, title: string): Promise<void> {
    await this.mutate(meetingsApi.updateMeeting(meetingId, { title: cut(title, maximumMeetingTitleLength) }));
  }

  async labelSpeaker(meetingId: string, speakerId: string, label: string): Promise<void> {
    const speaker = { id: speakerId, label: cut(label, maximumSpeakerLabelLength) };
    await this.mutate(meetingsApi.updateMeeting(meetingId, { speakers: [speaker] }));
  }

  async deleteMeeting(meetingId: string): Promise<void> {
    // Runs only once the cloud has deleted the meeting. After a refusal the watch goes on and the
    // audio stays, so nothing is lost that the cloud still lists.
    const forgetHere = () => {
      this.processing.forget(meetingId);
      return dropLocalCopy(meetingId);
    };
    await this.mutate(meetingsApi.deleteMeeting(meetingId).then(forgetHere));
  }

  addTask(request: TaskRequest): Promise<Task | null> {
    return this.mutate(tasksApi.createTask(newTaskOf(request)));
  }

  /** `addTask` for a caller that shows why it failed. */
  async addTaskOrFail(request: TaskRequest): Promise<AddOutcome> {
    const creation = tasksApi.createTask(newTaskOf(request));
    // `mutate` turns a failure into null, so the reason is read from `creation` itself below.
    // Awaiting the same promise twice sends no second request.
    if (await this.mutate(creation)) return 'added';
    await creation.catch((error) => {
      // A lost answer leaves open whether the task exists, hence 'unconfirmed'. Any other error is
      // a plain refusal and goes to the caller.
      if (!isAnswerLost(error)) throw error;
    });
    return 'unconfirmed';
  }

  updateTask(taskId: string, changes: TaskChanges): Promise<Task | null> {
    return this.mutate(tasksApi.updateTask(taskId, changes));
  }

  async deleteTask(taskId: string): Promise<void> {
    await this.mutate(tasksApi.deleteTask(taskId));
  }

  async enrollVoice(wav: Uint8Array): Promise<VoiceEnrollmentResult> {
    try {
      const { isEnrolled } = await this.adoptVoiceProfile(meetingsApi.enrollVoiceProfile(wav));
      return { isEnrolled, message: null };
    } catch (error) {
      return { isEnrolled: false, message: `Couldn't save your voice: ${placeErrorText(error)}` };
    }
  }

  async deleteVoiceProfile(): Promise<void> {
    try {
      await this.adoptVoiceProfile(meetingsApi.deleteVoiceProfile());
    } catch (error) {
      console.warn(`⚠️ Could not delete the voice profile: ${errorMessage(error)}`);
    }
  }

  /** Makes the pages and the reminders read the cloud again. */
  bumpRevision(): void {
    this.revision++;
    this.emitChange();
  }

  private async readCloud(): Promise<void> {
    const { signal } = this.userGeneration;
    try {
      await this.adoptVoiceProfile(meetingsApi.getVoiceProfile());
      // Looks back 24 hours. An older meeting is neither watched again here nor has its local
      // audio deleted.
      const from = new Date(Date.now() - dayMs).toISOString();
      const recent = await meetingsApi.listMeetings({ from, limit: maximumResumedWatches });
      // Past this point the answer would start watches and delete files, which must not happen for
      // a user who has left.
      if (signal.aborted) return;
      for (const meeting of recent) {
        // A meeting that is already watched keeps its watch and its deadline.
        if (meeting.status === 'processing') this.processing.watchProcessing(meeting);
      }
      this.bumpRevision();
      // Notes that got ready while nobody watched, as after a quit, need their audio no more.
      await Promise.all(recent.filter(({ status }) => status === 'ready').map(({ id }) => dropLocalCopy(id)));
    } catch (error) {
      console.warn(`⚠️ Could not refresh meetings: ${errorMessage(error)}`);
    }
  }

  /** Null when the change failed. The revision moves either way: a page has shown the edit already, and must take it back. */
  private async mutate<Result>(change: Promise<Result>): Promise<Result | null> {
    try {
      // The await matters: without it a rejection would pass by the catch, and the revision would
      // move before the change was done.
      return await change;
    } catch (error) {
      console.warn(`⚠️ Meetings change failed: ${errorMessage(error)}`);
      return null;
    } finally {
      this.bumpRevision();
    }
  }

  private async adoptVoiceProfile(request: Promise<VoiceProfile>): Promise<VoiceProfile> {
    // Taken before the wait, since a signal read afterwards would belong to the new user and never
    // look aborted. Only the field is guarded: the caller gets the profile even when it comes
    // late.
    const { signal } = this.userGeneration;
    const profile = await request;
    if (!signal.aborted) this.voiceProfile = profile;
    this.emitChange();
    return profile;
  }

  private awaitNotes(meeting: Meeting): void {
    // With the cloud unavailable no watch starts, and a later `refresh` can pick the meeting up.
    if (this.host.isAvailable()) this.processing.watchProcessing(meeting);
    this.bumpRevision();
  }

  /**
   * A meeting that is still processing when its time runs out moves the revision and gets no
   * event. A failed one keeps its audio, which a retry may need to send again.
   */
  private async reportOutcome(meeting: MeetingDetail): Promise<void> {
    const { id: meetingId, title, status, failureReason } = meeting;
    this.bumpRevision();
    if (status === 'ready') {
      // Done before the event, so that whoever hears `meetingReady` finds the audio already
      // deleted.
      await dropLocalCopy(meetingId);
      this.emit('meetingReady', meeting);
    } else if (status === 'failed') {
      // An empty reason is replaced as well as a missing one.
      this.emit('meetingFailed', { meetingId, title, reason: failureReason || 'Something went wrong.' });
    }
  }

  private emitChange(): void {
    this.emit('change', this.state);
  }
}

/**
 * Trims first, so that spaces around the text don't use up its length.
 */
function cut(text: string, maximumLength: number): string {
  return cutTo(text.trim(), maximumLength);
}
