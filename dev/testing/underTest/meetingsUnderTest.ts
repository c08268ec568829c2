/*
 * Builds a meetings manager whose two partners, the cloud and the audio page, are both in the
 * test's hands. A start or stop goes from the manager to the page as a command, and the test
 * answers with the event that the page would send. `startRecording` builds on `askToStart` and
 * plays that exchange through to a running recording.
 */
import { existsSync, readdirSync } from 'node:fs';
import { MeetingsManager } from '@main/meetings/meetingsManager';
import { recordingsDirectory } from '@main/meetings/recording/recordingsFolder';
import { expect, onTestFinished } from 'vitest';
import { cloudMeetings } from '../../cloud/meetings/cloudMeetings';
import { cloudTasks } from '../../cloud/meetings/cloudTasks';
import { eventually } from '../eventually';
import { installFakeAudioPage } from '../fakes/fakeAudioPage';
import { signedInCloud } from '../signedInCloud';

/** A real manager, signed in to a stand-in cloud without meetings or tasks. The test plays the audio page. */
export async function meetingsUnderTest() {
  const cloud = await signedInCloud();
  const meetings = cloud.stateOf(cloudMeetings);
  const list = cloud.stateOf(cloudTasks);
  meetings.meetings = [];
  meetings.processingMs = 0;
  list.tasks = [];
  const audio = installFakeAudioPage();
  // Handed back to the test, which can replace a function; the wide return type of `userId` leaves
  // room for null.
  const host = {
    isAvailable: () => true,
    userId: (): string | null => 'u_first',
    preferredMicrophoneLabel: () => null,
    maxRecordingMinutes: () => 180,
  };
  const manager = new MeetingsManager(host);
  onTestFinished(() => manager.forgetUser());

  /** Asks for notes, and waits until the page is told to record. */
  async function askToStart(title?: string) {
    // Commands pile up over a test, so the new one is found by position: after one earlier start,
    // this waits for two and reads index 1.
    const earlier = audio.commandsOf('startMeetingRecording').length;
    const outcome = manager.start(title);
    await eventually(() => expect(audio.commandsOf('startMeetingRecording')).toHaveLength(earlier + 1));
    const recordingId = audio.commandsOf('startMeetingRecording')[earlier]?.recordingId ?? '';
    // `outcome` is still a promise. Inside an object it is not awaited on return, so the test can
    // confirm the start, or not, before it settles.
    return {
      outcome,
      recordingId,
      confirmStart: () => audio.emit({ type: 'meetingRecordingStarted', recordingId, isSystemAudioCaptured: true }),
      confirmStop: (durationSeconds: number) =>
        audio.emit({ type: 'meetingRecordingStopped', recordingId, durationSeconds, mimeType: 'audio/webm' }),
    };
  }

  /** A running recording whose sound so far is the text "sound". */
  async function startRecording(title?: string) {
    const recording = await askToStart(title);
    const { recordingId } = recording;
    recording.confirmStart();
    await recording.outcome;
    for (const piece of ['so', 'und']) audio.emit({ type: 'meetingAudioChunk', recordingId, data: Buffer.from(piece) });
    return {
      ...recording,
      stopAfter(durationSeconds: number) {
        // Asks first and confirms second, as the page answers a request to stop. Awaiting `stop`
        // before the confirmation would leave no chance to send it.
        const stopped = manager.stop();
        recording.confirmStop(durationSeconds);
        return stopped;
      },
    };
  }

  return {
    cloud,
    audio,
    host,
    manager,
    meetings,
    list,
    askToStart,
    startRecording,
    // A missing folder counts as no files, where `readdirSync` would throw.
    files: () => (existsSync(recordingsDirectory()) ? readdirSync(recordingsDirectory()).sort() : []),
  };
}
