/*
 * Connects meetings and reminders with the rest of the companion, in both directions. The two
 * hosts let the meetings code ask for companion state without holding the companion, and the
 * wiring carries the manager's events to the store, the announcer and the reminder scheduler. The
 * store keeps a copy of the manager's state, and comparing the old copy with the new one decides
 * when reminders are read again.
 */
import type { Task } from '@common/meetings/task';
import type { MeetingsManagerHost } from '@main/meetings/meetingsManagerHost';
import type { ReminderSchedulerHost } from '@main/meetings/reminderScheduler';
import { areMeetingsAvailable } from '../availability';
import type { CompanionManager } from '../companionManager';
import { meetingNotice, meetingReadyAnnouncement, reminderAnnouncement } from './meetingAnnouncements';

/**
 * Each answer is read when asked for, so a change of user, microphone or configuration counts
 * without building the host again.
 */
export function meetingsHostOf(companion: CompanionManager): MeetingsManagerHost {
  return {
    isAvailable: () => areMeetingsAvailable(companion.store.getState()),
    userId: () => companion.store.getState().account.userId,
    preferredMicrophoneLabel: () => companion.voiceSettings.getPreferredMicrophoneLabel(),
    maxRecordingMinutes: () => companion.store.getState().cloud.meetingsConfig.maxRecordingMinutes,
  };
}

export function reminderHostOf(companion: CompanionManager): ReminderSchedulerHost {
  return {
    isActive: () => areMeetingsAvailable(companion.store.getState()),
    fire: (task) => deliverReminder(companion, task),
  };
}

function deliverReminder({ meetingsManager, announcer }: CompanionManager, task: Task): Promise<void> {
  // An open tasks view then shows the reminder as delivered.
  meetingsManager.bumpRevision();
  return announcer.announce(reminderAnnouncement(task));
}

export function wireMeetings({
  store,
  account,
  announcer,
  meetingsManager,
  reminderScheduler,
}: CompanionManager): void {
  // The state is copied once before listening, so that the first change already has a true
  // predecessor to be compared with.
  store.updateState({ meetings: meetingsManager.state });
  meetingsManager.on('change', (meetings) => {
    // This must be read before the update below, which replaces it; afterwards both sides would be
    // equal and reminders would not be refreshed.
    const previous = store.getState().meetings;
    store.updateState({ meetings });
    const isOutOfDate = meetings.revision !== previous.revision || meetings.isAvailable !== previous.isAvailable;
    if (isOutOfDate) void reminderScheduler.refresh();
  });

  const notifyAboutMeeting = (title: string, body: string, meetingId: string) =>
    announcer.notify(meetingNotice(title, body, meetingId));
  meetingsManager
    .on('meetingReady', (meeting) => void announcer.announce(meetingReadyAnnouncement(meeting)))
    .on('meetingFailed', ({ meetingId, title, reason }) =>
      notifyAboutMeeting(`Couldn't write up ${title || 'the meeting'}`, reason, meetingId),
    )
    .on('meetingNotice', ({ meetingId, title, message }) => notifyAboutMeeting(title, message, meetingId));

  account.on('configChanged', () => void meetingsManager.refresh());
  // What still waits to be announced came from the previous user's account and must not be told to
  // the next one.
  account.on('userChanged', () => {
    meetingsManager.forgetUser();
    announcer.dropWaiting();
  });
}
