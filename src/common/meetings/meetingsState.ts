import { z } from 'zod';
import { textOrNull } from '../fieldSchemas';

export const meetingsSettingsSchema = z.object({
  /** When off, the cloud deletes the audio as soon as it is transcribed. */
  keepAudio: z.boolean(),
});
export type MeetingsSettings = z.infer<typeof meetingsSettingsSchema>;

export const defaultMeetingsSettings: MeetingsSettings = { keepAudio: false };

export const voiceProfileSchema = z.object({ isEnrolled: z.boolean(), enrolledAt: textOrNull });
export type VoiceProfile = z.infer<typeof voiceProfileSchema>;

export interface VoiceEnrollmentResult {
  isEnrolled: boolean;
  message: string | null;
}

export interface MeetingRecordingState {
  phase: 'idle' | 'starting' | 'recording' | 'uploading';
  startedAt: number | null;
  title: string | null;
  /** The call's audio is in the recording, not only the microphone. */
  isSystemAudioCaptured: boolean;
  error: string | null;
}

export const idleRecordingState: MeetingRecordingState = {
  phase: 'idle',
  startedAt: null,
  title: null,
  isSystemAudioCaptured: false,
  error: null,
};

export interface MeetingsState {
  isAvailable: boolean;
  recording: MeetingRecordingState;
  /** A recording could not be uploaded, and will be tried again. */
  hasUnsentRecording: boolean;
  processingMeetingIds: string[];
  /** Failed meetings whose retry has not been answered yet. */
  retryingMeetingIds: string[];
  voiceProfile: VoiceProfile;
  settings: MeetingsSettings;
  /** Grows after every change of meetings or tasks; pages fetch them again when it does. */
  revision: number;
}

export const emptyMeetingsState: MeetingsState = {
  isAvailable: false,
  recording: idleRecordingState,
  hasUnsentRecording: false,
  processingMeetingIds: [],
  retryingMeetingIds: [],
  voiceProfile: { isEnrolled: false, enrolledAt: null },
  settings: defaultMeetingsSettings,
  revision: 0,
};
