/*
 * Checks the text shown and the instruction given when a meeting is ready, with and without tasks
 * for the user.
 */
import type { MeetingDetail } from '@common/meetings/meeting';
import { makeTask } from '@dev/cloud/meetings/cloudTasks';
import { expect, it } from 'vitest';
import { meetingReadyAnnouncement } from './meetingAnnouncements';

/**
 * Neither task may be announced: one is not the user's, the other is done. The point in "2.1" must
 * not end the first sentence of the summary.
 */
const meeting: MeetingDetail = {
  id: 'm_1',
  title: 'Standup',
  status: 'ready',
  startedAt: '2026-03-05T09:00:00.000Z',
  endedAt: '2026-03-05T09:15:00.000Z',
  durationSeconds: 900,
  openTaskCount: 0,
  speakers: [],
  summary: 'Version 2.1 is out. It went well.',
  decisions: [],
  tasks: [makeTask({ title: 'Review', isMine: false }), makeTask({ title: 'Ship', status: 'done' })],
  failureReason: null,
};
const ownTasks = [makeTask({ title: 'Pay', dueDate: '2026-03-06' }), makeTask({ title: 'Call' })];

// The body lists titles alone, while the instruction adds the due date where there is one.
it.each([
  [{ tasks: [...meeting.tasks, ...ownTasks] }, '2 tasks for you: Pay, Call', 'Pay (due 2026-03-06); Call.'],
  [{}, 'Version 2.1 is out.', 'open tasks from it: none.'],
  [{ summary: null }, 'Open to see the summary.', 'about: no summary.'],
])('names the user’s own open tasks, or else what the meeting was about (%#)', (changes, body, told) => {
  expect(meetingReadyAnnouncement({ ...meeting, ...changes })).toMatchObject({
    body,
    instruction: expect.stringContaining(told),
  });
});
