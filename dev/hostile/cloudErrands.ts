import { mkdirSync, writeFileSync } from 'node:fs';
import { captureSampleRate } from '@common/voice/pcm';
import { encodeWav } from '@common/voice/wav';
import { runPavuTool } from '@main/brain/tools/runPavuTool';
import type { CompanionManager } from '@main/companion/companionManager';
import { connectedAppsSource } from '@main/companion/integrations/integrationsWiring';
import { readFiles, readHistory, requestLiveSession } from '@main/desk/deskApi';
import { integrationManager } from '@main/integrations/integrationManager';
import { fetchConnectionStatus, startConnection } from '@main/integrations/integrationsApi';
import { RecordingOutbox } from '@main/meetings/recording/recordingOutbox';
import { recordingPath, recordingsDirectory } from '@main/meetings/recording/recordingsFolder';
import { retryWriteUp } from '@main/meetings/retryWriteUp';
import { uploadMemory } from '@main/memory/cloud/memoryTransfer';
import { sendSparkEvent } from '@main/sparks/relay/relayApi';
import { CloudTranscriptionSession } from '@main/voice/recognition/cloudTranscriptionSession';
import { streamCloudVoice } from '@main/voice/speech/cloudVoiceStream';
import { cloudDesk } from '../cloud/desk/cloudDesk';
import type { Route } from '../cloud/frame/traffic';
import { addAppAccount, connectedApps } from '../cloud/integrations/connectedApps';
import { cloudMeetings } from '../cloud/meetings/cloudMeetings';
import { cloudTasks } from '../cloud/meetings/cloudTasks';
import type { StandInCloud } from '../cloud/standInCloud';
import { waitFor } from '../harness/waitFor';
import { soundChunks } from '../testing/fakes/fakeAudioPage';

/** A route, and the way in which Pavu comes to use it. What `run` gives is what a brain or a page would be told. */
export type Errand = [route: Route, run: () => Promise<unknown>];

/**
 * Nothing else holds the controller, so this signal cannot abort. It serves the calls that take a
 * signal but are to run to their end here.
 */
const never = new AbortController().signal;

/** In an order in which each finds in the demo cloud what it needs. */
export function cloudErrands(companion: CompanionManager, cloud: StandInCloud): Errand[] {
  // Gives a function and does not run the tool yet. `input` is fixed when the list is built, while
  // `companion.toolkit` is read only when the errand runs.
  const tool = (name: string, input: object) => () =>
    runPavuTool({ toolkit: companion.toolkit, apps: connectedAppsSource }, name, input, {
      isComputerUseEnabled: false,
      areSparksEnabled: true,
    });
  const rig = { companion, cloud, tool };
  return [memoryErrands, placeErrands, meetingErrands, appErrands, deskErrands, voiceErrands].flatMap((list) =>
    list(rig),
  );
}

/**
 * What the builders work with. `tool` gives the second half of an errand, so its result can stand
 * in a list as it is.
 */
interface Rig {
  companion: CompanionManager;
  cloud: StandInCloud;
  tool(name: string, input: object): Errand[1];
}

/**
 * The order matters: the fact `f_1` is marked outdated before it is forgotten, and clearing the
 * whole memory comes last, since the errands before it work on what is stored.
 */
function memoryErrands({ companion: { memory }, tool }: Rig): Errand[] {
  const moment = { appName: null, userText: 'Hello', pavuText: 'hello.', toolsUsed: [] };
  const dream = { episodesReviewed: 1, factsAdded: 0, factsRetired: 0, proceduresSaved: 0, profileUpdated: false };
  return [
    ['POST /memory/facts', tool('remember', { statement: 'Robin keeps bees', true_since: '2020-05-01' })],
    ['POST /memory/facts/retire', tool('mark_outdated', { fact_ids: ['f_1'], reason: 'sold them' })],
    ['POST /memory/procedures', tool('save_procedure', { title: 'Feed the bees', steps: '1. Mix the syrup' })],
    ['POST /memory/episodes', () => memory.activeMemoryStore.recordEpisode(moment)],
    ['POST /memory/recall', tool('recall', { query: 'Robin bees hello' })],
    ['POST /memory/dreams', () => memory.activeMemoryStore.markDreamed(Date.now(), dream)],
    ['PUT /memory/profile', () => memory.updateMemoryProfile('Keeps bees.')],
    ['POST /memory/import', () => uploadMemory({ profile: 'Keeps bees.', facts: [], procedures: [], episodes: [] })],
    ['GET /memory/export', () => memory.activeMemoryStore.exportAll()],
    ['DELETE /memory/*/*', tool('forget', { fact_ids: ['f_1'] })],
    ['DELETE /memory', () => memory.clearAllMemory()],
  ];
}

/**
 * One tool can serve several routes, and its input decides which: `file_in_place` creates a place
 * with `new_place`, patches one with `state`, and adds to the trail with `line`. The two removals
 * go straight to the manager with a fixed path, whose last part fills the star in the route.
 */
function placeErrands({ companion: { placesManager }, tool }: Rig): Errand[] {
  const place = 'Lisbon trip';
  const remove = (path: string) => () => placesManager.write(path, 'DELETE');
  return [
    ['GET /me/places/*', tool('show_place', { place })],
    ['POST /me/places', tool('file_in_place', { place: 'Bees', new_place: true })],
    ['PATCH /me/places/*', tool('file_in_place', { place, state: 'Packed.' })],
    ['POST /me/places/*/trail', tool('file_in_place', { place, line: 'Packed the bags' })],
    ['POST /me/places/*/things', tool('update_list', { place, list: 'Presents', add: ['tea'] })],
    ['POST /me/places/things/*/list', tool('update_list', { place, list: 'Packing', check: ['a sun hat'] })],
    ['PATCH /me/places/things/*', tool('write_thing', { place, kind: 'doc', title: 'Tips from Maya', text: 'Walk.' })],
    ['POST /me/places/*/loops', tool('hold_loop', { place, kind: 'waiting', text: 'Pick a day' })],
    ['PATCH /me/places/loops/*', tool('close_loop', { place, loop: 'Strike days', status: 'done' })],
    ['POST /me/places/*/merge', tool('change_place', { place: 'Reading', merge_into: 'Running' })],
    ['DELETE /me/places/things/*', remove('/me/places/things/th_budget')],
    ['DELETE /me/places/*', remove('/me/places/pl_kitchen')],
  ];
}

/**
 * The meeting ids are looked up when an errand runs, the task id when the list is built. Renaming
 * has to stay ahead of deleting, because both take the first meeting that is ready.
 */
function meetingErrands({ companion: { meetingsManager }, cloud, tool }: Rig): Errand[] {
  const { meetings } = cloud.stateOf(cloudMeetings);
  // When no meeting has the status, this gives the text 'undefined', and the errand goes on with
  // that as its id.
  const meetingId = (status: string) => String(meetings.find((meeting) => meeting.status === status)?.id);
  // Chosen once, so that the update and the deletion mean the same task although another one with
  // a reminder is added in between.
  const taskId = String(cloud.stateOf(cloudTasks).tasks.find(({ remindAt }) => remindAt)?.id);
  return [
    ['POST /meetings', () => uploadRecording(cloud.user.id)],
    ['GET /meetings/search', tool('search_meetings', { query: 'the' })],
    ['PATCH /meetings/*', () => meetingsManager.renameMeeting(meetingId('ready'), 'Kick-off')],
    ['POST /meetings/*/retry', () => retryWriteUp(meetingId('failed'))],
    ['DELETE /meetings/*', () => meetingsManager.deleteMeeting(meetingId('ready'))],
    ['GET /tasks', tool('get_tasks', { range: 'all_open' })],
    ['POST /tasks', tool('add_task', { title: 'Buy syrup', remind_at: '2099-05-01T09:00' })],
    ['PATCH /tasks/*', tool('update_task', { task_id: taskId, title: 'Call the vet' })],
    ['DELETE /tasks/*', () => meetingsManager.deleteTask(taskId)],
    ['POST /voice-profile', () => meetingsManager.enrollVoice(encodeWav(new Float32Array(16), captureSampleRate))],
    ['DELETE /voice-profile', () => meetingsManager.deleteVoiceProfile()],
  ];
}

/**
 * Both accounts are added while the list is built, because `mail.id` is needed by the errands.
 * Gmail loses just this one account, whereas Slack is disconnected as a whole, so neither removal
 * takes away what the other needs. The manager refreshes before the Gmail tool runs, so that it
 * can take in the accounts added here.
 */
function appErrands({ cloud, tool }: Rig): Errand[] {
  const apps = cloud.stateOf(connectedApps);
  const mail = addAppAccount(apps, 'gmail', 'robin@example.com');
  addAppAccount(apps, 'slack');
  return [
    ['POST /integrations/*/connect', () => startConnection('notion', never)],
    ['GET /integrations/connections/*', () => fetchConnectionStatus(mail.id, never)],
    ['POST /integrations/tools/execute', () => integrationManager.refresh().then(tool('GMAIL_FETCH_EMAILS', {}))],
    ['DELETE /integrations/*/accounts/*', () => integrationManager.disconnect('gmail', mail.id)],
    ['DELETE /integrations/*', () => integrationManager.disconnect('slack')],
    [
      'POST /me/sparks/events',
      () => sendSparkEvent({ sparkId: 'a_1', title: 'Bees', status: 'done', question: null, summary: null }),
    ],
  ];
}

function deskErrands({ companion: { deskManager }, cloud, tool }: Rig): Errand[] {
  const desk = cloud.stateOf(cloudDesk);
  desk.stepMs = 0;
  // The job may not have asked yet when this runs. Until there is a first approval the read gives
  // undefined and `waitFor` tries again; after its default 30 seconds it throws.
  const approvalId = () => waitFor('the job to ask', () => desk.approvals[0]?.id);
  return [
    ['POST /me/desk/tasks', tool('give_to_desk', { task: 'Reorder my usual coffee' })],
    ['POST /me/desk/approvals/*', async () => deskManager.decide(await approvalId(), 'deny')],
    ['POST /me/desk/tasks/*/stop', () => deskManager.stop(String(desk.tasks[0]?.id))],
    ['POST /me/desk/watches/*/check', () => deskManager.checkWatch('th_flightprice')],
    ['POST /me/desk/live', () => requestLiveSession('beanshop.example', 'beanshop', false)],
    ['DELETE /me/desk/sites/*', () => deskManager.forgetSite('power.example')],
    ['GET /me/desk/history', () => readHistory({})],
    ['GET /me/desk/files', () => readFiles({})],
  ];
}

/**
 * Takes no rig, since both errands use the voice code directly; the one that `flatMap` passes is
 * ignored.
 */
function voiceErrands(): Errand[] {
  return [
    ['POST /voice/transcribe', transcribeClip],
    ['POST /voice/speech', voiceSentence],
  ];
}

/**
 * The outbox is given a path, not the sound, so the folder and the file must exist before `send`.
 * The same user id goes to the outbox and into the recording, so that the two agree on whose it
 * is. The times agree as well: 60,000 ms from start to end are the 60 seconds of the duration.
 */
function uploadRecording(userId: string): Promise<void> {
  const outbox = new RecordingOutbox({ isAvailable: () => true, userId: () => userId });
  const filePath = recordingPath('unsent');
  mkdirSync(recordingsDirectory(), { recursive: true });
  writeFileSync(filePath, 'sound');
  const sound = { filePath, mimeType: 'audio/webm', micActivity: [], isSystemAudioCaptured: false };
  const times = { startedAt: 0, endedAt: 60_000, durationSeconds: 60 };
  // The outbox stands down whether sending succeeds or fails, and a failure still reaches the
  // caller.
  return outbox
    .send({ ...sound, ...times, userId, keepAudio: false, title: null, keyterms: [] })
    .finally(() => outbox.standDown());
}

/**
 * Turns the session's callbacks into a promise: the final transcript resolves it and an error
 * rejects it. The first of them to be called decides, and later calls change nothing. The chunks
 * must all be appended before the final transcript is asked for.
 */
function transcribeClip(): Promise<string> {
  return new Promise((onFinalTranscriptReady, onError) => {
    const session = new CloudTranscriptionSession({ keyterms: () => [], onFinalTranscriptReady, onError }, null);
    for (const chunk of soundChunks(0.2, 3)) session.appendPCM16Audio(chunk);
    session.requestFinalTranscript();
  });
}

/** What would go to the loudspeaker, as text. */
async function voiceSentence(): Promise<string> {
  // The pieces are collected in the order in which they arrive and joined only when the stream has
  // ended.
  const pieces: Uint8Array[] = [];
  await streamCloudVoice('fish', 'hi.', never, (piece) => pieces.push(piece));
  // The first 20 bytes are enough to tell what came. A shorter sound is given whole, and no sound
  // at all gives an empty text.
  return Buffer.concat(pieces).subarray(0, 20).toString();
}
