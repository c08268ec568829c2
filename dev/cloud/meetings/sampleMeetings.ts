/*
 * Supplies the demo's scripted meetings, dated back from today so that they stay recent whenever
 * it runs. The write-up builders hold what was said and promised, and writtenUp wraps such a
 * write-up in a finished meeting with its times. Speaker ids tie the parts together: each promise
 * and segment names one from the same write-up's speaker list. sampleWriteUp stands apart and
 * returns a write-up with no meeting around it.
 */
import { formatLocalISODate } from '@common/dates';
import { addDays } from '@common/dayLabels';
import { minuteMs } from '@common/durations';
import type { MeetingSpeaker } from '@common/meetings/meeting';
import type { StoredMeeting, WriteUp } from './writeUp';

/**
 * One object shared by every write-up here, so changing it in one changes it in all. A promise
 * under 'you' counts as the user's own in tasksOf because isUser is true.
 */
const user = speaker('you', 'Me', { isUser: true });

export function sampleMeetings(): StoredMeeting[] {
  // Newest first. The failed call takes only its id and times from writtenUp: the overrides follow
  // the spread, so the design review's title and content are replaced. With writeUp null, tasksOf
  // finds no promises in it.
  return [
    writtenUp('m_launch', launchPlanning(), { daysAgo: 1, at: '14:00', minutes: 42 }),
    writtenUp('m_design', designReview(), { daysAgo: 1, at: '09:05', minutes: 25 }),
    {
      ...writtenUp('m_landlord', designReview(), { daysAgo: 4, at: '17:30', minutes: 8 }),
      title: 'Call with the landlord',
      status: 'failed',
      writeUp: null,
      failureReason: 'The transcription service was busy.',
      hasRecording: true,
    },
  ];
}

/** What the demo makes of any recording. */
export function sampleWriteUp(): WriteUp {
  return {
    title: 'Sample meeting',
    summary:
      'These notes are a sample: the demo does not listen to recordings. You and a colleague went over the offsite and settled on the lake house.',
    decisions: ['The offsite is at the lake house.'],
    speakers: [
      user,
      speaker('s1', 'Speaker 1', { suggestedName: 'Noor', sampleQuote: 'I can ask them about the bus.' }),
    ],
    promises: [
      { speakerId: 'you', title: 'Book the lake house', dueInDays: 1 },
      { speakerId: 's1', title: 'Get a price for the bus', dueInDays: 3 },
    ],
    segments: [
      { speakerId: 'you', startSeconds: 0, text: 'The lake house is free that week, Noor.' },
      { speakerId: 'you', startSeconds: 2, text: "I'll book it tomorrow." },
      { speakerId: 's1', startSeconds: 4, text: 'Good. I can ask them about the bus.' },
    ],
  };
}

function launchPlanning(): WriteUp {
  // The meeting ended yesterday, so a promise due in 1 day falls on today and the one due in 4
  // days falls three days from now. The last segment starts at 2431 seconds, inside the 42 minutes
  // (2520 seconds) that sampleMeetings gives it.
  return {
    title: 'Launch planning',
    summary:
      'The beta is steady enough to launch, but the pricing page still confuses people. You agreed to keep the date and cut the team plan from the first release.\nSupport wants the help articles a week before anything is announced.',
    decisions: ['The launch date stays.', 'The team plan moves to the second release.'],
    speakers: [
      user,
      speaker('s1', 'Maya', { sampleQuote: "If we cut the team plan, I'm comfortable with the date." }),
      speaker('s2', 'Speaker 2', {
        suggestedName: 'Jonas',
        sampleQuote: 'Half of the testers picked the wrong plan on their first try.',
      }),
    ],
    promises: [
      { speakerId: 'you', title: 'Send the launch deck to Maya', dueInDays: 1 },
      { speakerId: 'you', title: 'Draft the announcement', dueInDays: 4 },
      { speakerId: 's2', title: 'Redo the pricing page', dueInDays: 1 },
    ],
    segments: [
      { speakerId: 'you', startSeconds: 4, text: "Let's start with the beta. Jonas, what did the testers say?" },
      { speakerId: 's2', startSeconds: 11, text: 'No crashes in two weeks. The trouble is the pricing page.' },
      { speakerId: 's2', startSeconds: 17, text: 'Half of the testers picked the wrong plan on their first try.' },
      { speakerId: 's1', startSeconds: 95, text: "If we cut the team plan, I'm comfortable with the date." },
      {
        speakerId: 'you',
        startSeconds: 104,
        text: "Then it moves to the second release. I'll send the deck tomorrow.",
      },
      { speakerId: 's2', startSeconds: 1310, text: "With two plans the page gets much simpler. I'll redo it." },
      { speakerId: 's1', startSeconds: 2405, text: 'Support wants the help articles a week before we announce.' },
      {
        speakerId: 'you',
        startSeconds: 2431,
        text: "Fine. I'll draft the announcement so that they can read it early.",
      },
    ],
  };
}

function designReview(): WriteUp {
  // The promise has no dueInDays, so tasksOf gives its task a null due date.
  return {
    title: 'Design review',
    summary: 'Priya showed the new first-run screens. They need no changes beyond a shorter welcome text.',
    decisions: ['The first run has three screens.'],
    speakers: [user, speaker('s1', 'Priya', { sampleQuote: 'Nobody reads past the second line anyway.' })],
    promises: [{ speakerId: 's1', title: 'Shorten the welcome text' }],
    segments: [
      { speakerId: 's1', startSeconds: 6, text: 'This is the first run, down from five screens to three.' },
      { speakerId: 'you', startSeconds: 48, text: 'I like it. Only the welcome text feels long.' },
      { speakerId: 's1', startSeconds: 55, text: "I'll cut it. Nobody reads past the second line anyway." },
    ],
  };
}

function speaker(id: string, label: string, more: Partial<MeetingSpeaker>): MeetingSpeaker {
  // The defaults come first so that more can override them, as isUser does for the user.
  return { id, label, isUser: false, suggestedName: null, sampleQuote: null, ...more };
}

function writtenUp(
  id: string,
  writeUp: WriteUp,
  when: { daysAgo: number; at: string; minutes: number },
): StoredMeeting {
  // Without a zone suffix the text is read as local time, so 14:00 means two in the afternoon
  // where the server runs; toISOString then stores it as UTC.
  const start = new Date(`${addDays(formatLocalISODate(), -when.daysAgo)}T${when.at}`);
  return {
    id,
    title: writeUp.title,
    status: 'ready',
    startedAt: start.toISOString(),
    endedAt: new Date(start.getTime() + when.minutes * minuteMs).toISOString(),
    durationSeconds: when.minutes * 60,
    writeUp,
    failureReason: null,
    hasRecording: false,
  };
}
