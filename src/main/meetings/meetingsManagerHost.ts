export interface MeetingsManagerHost {
  /** Signed in, to a cloud that has meetings and tasks switched on. */
  isAvailable(): boolean;
  userId(): string | null;
  preferredMicrophoneLabel(): string | null;
  /** The longest recording that the cloud accepts; 0 from a cloud that only keeps tasks. */
  maxRecordingMinutes(): number;
}
