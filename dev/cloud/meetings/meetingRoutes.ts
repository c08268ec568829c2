/*
 * Serves uploading, listing, searching, reading, changing, retrying and deleting a user's
 * meetings. A handler first checks its input, then gets a `MeetingBook` over the user's stored
 * meetings and tasks. Getting the book also finishes any meeting whose processing time is up, so
 * answers reflect the current state without a background job.
 */
import { nonBlankText } from '@common/fieldSchemas';
import { z } from 'zod';
import { Refusal, readBody, readQuery, reply } from '../frame/replies';
import type { CloudContext, RouteGroup } from '../frame/routeGroup';
import { cloudMeetings, MeetingBook } from './cloudMeetings';
import { cloudTasks } from './cloudTasks';
import { readUpload } from './receivedUpload';
import type { StoredMeeting } from './writeUp';

/**
 * Query values arrive as text, hence the coercion. A missing limit becomes NaN and is refused, so
 * callers must send one.
 */
const limit = z.coerce.number().int().min(1).max(200);
const listQuery = z.strictObject({ from: z.iso.datetime().optional(), to: z.iso.datetime().optional(), limit });
const searchQuery = z.strictObject({ q: nonBlankText, limit });

/**
 * Absent speakers become an empty list, so a change of title alone needs no special case.
 */
const meetingChanges = z.strictObject({
  title: nonBlankText.max(120).optional(),
  speakers: z.array(z.strictObject({ id: z.string(), label: nonBlankText.max(60) })).default([]),
});

export const meetingRoutes: RouteGroup = ({ api, store, way }) => {
  function bookOf({ var: { user } }: CloudContext): MeetingBook {
    const book = new MeetingBook(store.of(cloudMeetings, user.id), store.of(cloudTasks, user.id));
    // Must come before any read or change, or a meeting could still appear as processing after its
    // time.
    book.catchUp();
    return book;
  }
  // Throws a 404 for an unknown id, so handlers can rely on having a meeting.
  function named(context: CloudContext) {
    const book = bookOf(context);
    return { book, meeting: book.find(context.req.param('id')) };
  }

  api.post('/meetings', async (context) => {
    // Refused before the upload is read, so nothing is stored.
    if (way === 'personal') throw new Refusal(501, 'NOT_AVAILABLE', 'Writing up meetings needs the real Pavu Cloud.');
    const upload = await readUpload(context);
    const book = bookOf(context);
    return reply({ meeting: book.listed(book.add(upload)) });
  });

  api.get('/meetings', (context) => {
    const { from, to, limit } = readQuery(context, listQuery);
    const book = bookOf(context);
    // A missing bound is replaced by the meeting's own start, which makes its comparison true.
    // Both ends are inclusive, and the times are compared as text.
    const isInRange = ({ startedAt }: StoredMeeting) =>
      startedAt >= (from ?? startedAt) && startedAt <= (to ?? startedAt);
    const meetings = book.newestFirst.filter(isInRange).slice(0, limit);
    return reply({ items: meetings.map((meeting) => book.listed(meeting)) });
  });

  // Has to be registered before `/meetings/:id`, which would otherwise take `search` for an id.
  api.get('/meetings/search', (context) => {
    const { q, limit } = readQuery(context, searchQuery);
    const results = bookOf(context).newestFirst.flatMap((meeting) => passagesAbout(q, meeting));
    // The limit counts passages, not meetings, and those of the newest meetings come first.
    return reply({ results: results.slice(0, limit) });
  });

  api.get('/meetings/:id', (context) => {
    const { book, meeting } = named(context);
    return reply({ meeting: book.detailed(meeting) });
  });

  api.get('/meetings/:id/transcript', (context) => reply({ segments: named(context).meeting.writeUp?.segments ?? [] }));

  api.patch('/meetings/:id', async (context) => {
    // Read before the book is fetched, so an invalid body changes nothing.
    const { title, speakers } = await readBody(context, meetingChanges);
    const { book, meeting } = named(context);
    if (title) book.rename(meeting, title);
    for (const { id, label } of speakers) book.nameSpeaker(meeting, id, label);
    return reply({ meeting: book.listed(meeting) });
  });

  api.post('/meetings/:id/retry', (context) => {
    const { book, meeting } = named(context);
    // A processing or ready meeting is refused, so a retry can't restart its wait or add its tasks
    // twice.
    if (meeting.status !== 'failed') throw new Refusal(409, 'NOT_FAILED', 'Only a failed meeting can be tried again');
    if (!meeting.hasRecording) throw new Refusal(409, 'RECORDING_UNAVAILABLE', 'The recording is no longer stored');
    book.process(meeting);
    return reply({ meeting: book.listed(meeting) });
  });

  api.delete('/meetings/:id', (context) => {
    const { book, meeting } = named(context);
    book.remove(meeting);
    return reply({ deleted: true });
  });
};

/**
 * Gives each passage that contains all the words, in any order and also inside longer words: `art`
 * matches `start`. Decisions come first, then the summary, then the transcript. A meeting without
 * a write-up has none.
 */
function passagesAbout(query: string, { title, startedAt, writeUp }: StoredMeeting) {
  if (!writeUp) return [];
  // `Q3 budget!` becomes `q3` and `budget`. A query with no letter or digit, such as `?!`, yields
  // no match and is looked for as it stands.
  const words = query.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [query];
  return [...writeUp.decisions, writeUp.summary, ...writeUp.segments.map(({ text }) => text)]
    .filter((passage) => words.every((word) => passage.toLowerCase().includes(word)))
    .map((snippet) => ({ title, startedAt, snippet }));
}
