/*
 * Checks the requests about meeting notes, recorded meetings, tasks and the voice profile. Zod
 * picks the member by its `type` and then checks that member's fields alone, and handlers get
 * their types from the same schema.
 */
import { z } from 'zod';
import { absentUnless, dateKey, shortText, utcTime } from '../fieldSchemas';
import { meetingsSettingsSchema } from '../meetings/meetingsState';
import { taskChangesSchema } from '../meetings/task';
import { action } from './action';

/**
 * `dueDate` may be null as well as missing, so a task without a date passes in either form. The
 * changes in `updateTask` and `setMeetingsSettings` follow schemas kept beside the data that they
 * alter.
 */
export const meetingsActionSchema = z.discriminatedUnion('type', [
  action('startMeetingNotes', { title: absentUnless(z.string()) }),
  action('stopMeetingNotes'),
  action('discardMeetingNotes'),
  action('renameMeeting', { meetingId: shortText, title: shortText }),
  action('labelMeetingSpeaker', { meetingId: shortText, speakerId: shortText, label: shortText }),
  action('deleteMeeting', { meetingId: shortText }),
  action('retryMeeting', { meetingId: shortText }),
  action('addTask', {
    title: shortText,
    dueDate: dateKey.nullish(),
    notes: absentUnless(z.string()),
    remindAt: absentUnless(utcTime),
  }),
  action('updateTask', { taskId: shortText, changes: taskChangesSchema }),
  action('deleteTask', { taskId: shortText }),
  action('setMeetingsSettings', { changes: meetingsSettingsSchema }),
  action('deleteVoiceProfile'),
]);
export type MeetingsAction = z.infer<typeof meetingsActionSchema>;
