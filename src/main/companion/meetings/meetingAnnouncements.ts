/*
 * Turns a written-up meeting or a due task into what the announcer takes: a short notice to show,
 * with a route for opening it, and for announcements an instruction that asks for a spoken line.
 * The functions are pure and share no state. The shown text and the instruction are built
 * separately, so a change to one doesn't reach the other.
 */
import { minuteMs } from '@common/durations';
import type { MeetingDetail } from '@common/meetings/meeting';
import type { Task } from '@common/meetings/task';
import { countOf, upToFirstPeriod } from '@common/text';
import type { Announcement, Notice } from '../announcements/announcer';

/** A reminder is soon out of date, so it looks for a pause more often and gives up earlier. */
const reminderPatience = { waitMs: 5 * minuteMs, stepMs: 1500 };

/**
 * Used both for plain notices and as the base of the ready announcement, so that all of them lead
 * to the meeting itself.
 */
export function meetingNotice(title: string, body: string, meetingId: string): Notice {
  return { title, body, route: { view: 'meetings', meetingId } };
}

export function meetingReadyAnnouncement({ id, title, summary, tasks }: MeetingDetail): Announcement {
  // Tasks of other people and those no longer open are left out of body and instruction alike.
  // With none left, the body is the start of the summary, and a missing or empty summary ends in
  // the fixed text.
  const own = tasks.filter(({ isMine, status }) => isMine && status === 'open');
  const body =
    own.length > 0
      ? `${countOf(own.length, 'task')} for you: ${own.map((task) => task.title).join(', ')}`
      : upToFirstPeriod(summary ?? '') || 'Open to see the summary.';
  // Due dates go only into the instruction, where they are to be said naturally. A task without
  // one gives its bare title.
  const toDo = own.map((task) => (task.dueDate ? `${task.title} (due ${task.dueDate})` : task.title)).join('; ');
  return {
    ...meetingNotice(`${title} notes are ready`, body, id),
    turnId: `meeting_${id}`,
    instruction:
      `(your meeting notes for "${title}" are ready. what it was about: ${summary || 'no summary'}. ` +
      `the user's own open tasks from it: ${toDo || 'none'}. ` +
      'say in one or two short sentences that the notes are ready and what the user needs to do, ' +
      "with the due days said naturally. don't read the summary out, and offer nothing else.)",
  };
}

/**
 * The turn id comes from the task's id, so the same reminder gives the same turn id each time.
 */
export function reminderAnnouncement({ id, title }: Task): Announcement {
  return {
    title,
    body: 'Reminder',
    hasSound: true,
    route: { view: 'tasks' },
    turnId: `reminder_${id}`,
    patience: reminderPatience,
    instruction:
      `(the user's reminder "${title}" is due now. ` +
      'remind them in a few natural words, as a friend would, and say nothing else.)',
  };
}
