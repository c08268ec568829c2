/*
 * Connects the audio page to the rest of the app through `pavu`. Incoming commands are looked up
 * by type in one table, which leads to the microphone, meeting and call captures, to playback or
 * to the models, and results leave as events through the shared `send`. The three captures are
 * created once, so a stop command reaches the same object that its start command used.
 */
import { dispatch, type Handlers } from '@common/handlers';
import type { AudioCommand } from '@common/voice/audioProtocol';
import { startErrorReporting } from '@renderer/shared/page/errorReporting';
import { CallCapture } from './capture/callCapture';
import { MicrophoneCapture } from './capture/microphoneCapture';
import { modelHandlers } from './models/modelHandlers';
import { speechHandlers } from './playback/speechHandlers';
import { MeetingCapture } from './recording/meetingCapture';

startErrorReporting('audio');

const send = pavu.sendAudioEvent;
const microphone = new MicrophoneCapture(send);
const meeting = new MeetingCapture(send);
const call = new CallCapture(send);

/** No command waits for the one before it, and each reports its own failure as an event. */
const commandHandlers: Handlers<AudioCommand> = {
  startMicrophone: (command) => microphone.start(command.preferredMicrophoneLabel, command.allowSilentDeviceRescue),
  stopMicrophone: () => microphone.stop(),
  listMicrophones: () => microphone.reportMicrophones(),
  startMeetingRecording: (command) => meeting.start(command.recordingId, command.preferredMicrophoneLabel),
  stopMeetingRecording: (command) => meeting.stop(command.recordingId),
  startCallListening: (command) => call.start(command.preferredMicrophoneLabel),
  stopCallListening: () => call.stop(),
  ...speechHandlers(send),
  ...modelHandlers(send),
};

navigator.mediaDevices.addEventListener('devicechange', () => microphone.reportMicrophones());
pavu.onAudioCommand((command) => {
  // The own-property check drops a type without a handler, and also a name such as `toString` that
  // the table merely inherits.
  if (Object.hasOwn(commandHandlers, command.type)) dispatch(commandHandlers, command);
});
