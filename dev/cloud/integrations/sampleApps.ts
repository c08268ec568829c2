/*
 * Holds the sample data and the tools that act on it. Each tool is made by `defineTool`, which
 * derives both the published input schema and the run-time check from one set of fields.
 * `sampleToolsOf` picks an app's tools, or makes an empty search for an app that has none. A
 * tool's `run` gets the user's `AppData` and may change it, so what one call adds a later one can
 * find.
 */
import { dayMs, hourMs } from '@common/durations';
import { type IntegrationId, integrationName } from '@common/integrations/integrationCatalog';
import type { IntegrationTool } from '@main/integrations/integrationsApi';
import { z } from 'zod';
import { validate } from '../frame/replies';

interface CalendarEvent {
  id: string;
  summary: string;
  start: { dateTime: string };
  end: { dateTime: string };
  attendees?: { email: string; displayName?: string }[];
  hangoutLink?: string;
}

/** What the sample apps hold. */
export interface AppData {
  inbox: { sender: string; subject: string; text: string }[];
  events: CalendarEvent[];
  chat: { channel: string; user: string; text: string }[];
  /** Every call that would have reached other people. */
  sent: { tool: string; arguments: object; account: string }[];
}

/**
 * `run` takes the arguments as they arrived and checks them itself, so a caller needn't validate
 * them first.
 */
interface SampleTool {
  tool: IntegrationTool;
  run(data: AppData, rawArguments: object): unknown;
}

/**
 * Builds new arrays and objects on each call, because running tools adds to `events`, `chat` and
 * `sent`. Shared ones would carry one user's changes over to another.
 */
export function sampleAppData(): AppData {
  // Counts from today's local midnight: hour 10 adds 24 + 10 = 34 hours. The result is written in
  // UTC.
  const tomorrowAt = (hour: number) => ({
    dateTime: new Date(new Date().setHours(0, 0, 0, 0) + dayMs + hour * hourMs).toISOString(),
  });
  const maya = { email: 'maya@example.com', displayName: 'Maya Chen' };
  return {
    inbox: [
      { sender: 'Maya Chen <maya@example.com>', subject: 'Dinner on Friday?', text: 'Does six work for you?' },
      {
        sender: 'Hale & Sons <office@example.com>',
        subject: 'Your kitchen quote',
        text: 'It stands for two more weeks.',
      },
    ],
    events: [
      { id: 'ev_1', summary: 'Launch review', start: tomorrowAt(10), end: tomorrowAt(11), attendees: [maya] },
      { id: 'ev_2', summary: 'Dentist', start: tomorrowAt(15), end: tomorrowAt(16) },
    ],
    chat: [
      { channel: 'launch', user: 'Maya Chen', text: 'The new photos are in. Can you look at the pricing page?' },
      { channel: 'launch', user: 'Tom Okafor', text: 'Redirects go live on Thursday.' },
    ],
    sent: [],
  };
}

/**
 * The published schema and the check can't drift apart as long as `about` brings no `inputSchema`
 * of its own. `about` is spread last, which lets a tool override the defaults of `isVoice: true`
 * and `isOutward: false`.
 */
function defineTool<Shape extends z.ZodRawShape>(
  about: Omit<IntegrationTool, 'inputSchema' | 'isVoice' | 'isOutward'> & Partial<IntegrationTool>,
  fields: Shape,
  run: (data: AppData, input: z.infer<z.ZodObject<Shape, z.core.$strict>>) => unknown,
): SampleTool {
  const schema = z.strictObject(fields);
  // Leaves out the `$schema` dialect marker and publishes the rest.
  const { $schema: _dialect, ...inputSchema } = z.toJSONSchema(schema);
  return {
    tool: { isVoice: true, isOutward: false, inputSchema, ...about },
    // Arguments that don't fit, unknown fields included, throw a 400 `Refusal` before the tool's
    // own code runs.
    run: (data, rawArguments) => run(data, validate(schema, rawArguments)),
  };
}

const query = z.string().optional().describe('Words to look for.');
/**
 * Takes `Z` or a numeric offset but no time without a zone, so that `Date.parse` gives the same
 * moment whatever the computer's own zone.
 */
const time = z.iso.datetime({ offset: true });

/**
 * Keeps the items whose values, joined by spaces, contain the words as one phrase in any case. In
 * the sample inbox `maya` finds the first mail, and `dinner maya` finds nothing. Without words
 * every item stays, since any string contains the empty one.
 */
function matching<Item extends object>(items: Item[], words = ''): Item[] {
  return items.filter((item) => Object.values(item).join(' ').toLowerCase().includes(words.toLowerCase()));
}

/**
 * The event list keeps whatever touches the asked span, ends included: with a `timeMin` of 10:30,
 * an event from 10:00 to 11:00 is still listed. Outward tools reach nobody; they answer at once or
 * change the sample data.
 */
const mainTools = [
  defineTool(
    { slug: 'GMAIL_FETCH_EMAILS', integrationId: 'gmail', name: 'Fetch emails', description: 'Search and read mail.' },
    { query },
    ({ inbox }, input) => ({ messages: matching(inbox, input.query) }),
  ),
  defineTool(
    {
      slug: 'GMAIL_SEND_EMAIL',
      integrationId: 'gmail',
      name: 'Send email',
      description: 'Send an email.',
      isOutward: true,
    },
    { recipient_email: z.email(), subject: z.string(), body: z.string() },
    () => ({ status: 'sent' }),
  ),
  defineTool(
    {
      slug: 'GMAIL_LIST_LABELS',
      integrationId: 'gmail',
      name: 'List labels',
      description: 'List the labels.',
      isVoice: false,
    },
    {},
    () => ({ labels: ['Inbox', 'Receipts', 'Travel'] }),
  ),
  defineTool(
    {
      slug: 'GOOGLECALENDAR_EVENTS_LIST',
      integrationId: 'google-calendar',
      name: 'List events',
      description: 'List the events in a span of time.',
    },
    {
      calendarId: z.string().optional(),
      timeMin: time.optional(),
      timeMax: time.optional(),
      singleEvents: z.boolean().optional(),
    },
    ({ events }, { timeMin, timeMax }) => ({
      items: events
        .filter(({ end }) => !timeMin || Date.parse(end.dateTime) >= Date.parse(timeMin))
        .filter(({ start }) => !timeMax || Date.parse(start.dateTime) <= Date.parse(timeMax)),
    }),
  ),
  defineTool(
    {
      slug: 'GOOGLECALENDAR_CREATE_EVENT',
      integrationId: 'google-calendar',
      name: 'Create event',
      description: 'Create an event and invite its attendees.',
      isOutward: true,
    },
    { summary: z.string(), start: time, end: time, attendees: z.array(z.email()).optional() },
    ({ events }, { summary, start, end, attendees = [] }) => {
      // Counts on from the list's length: after the two sample events the first new one is `ev_3`.
      const id = `ev_${events.length + 1}`;
      // Goes into the user's own data, so a later event list can include it.
      events.push({
        id,
        summary,
        start: { dateTime: start },
        end: { dateTime: end },
        attendees: attendees.map((email) => ({ email })),
      });
      return { id };
    },
  ),
  defineTool(
    {
      slug: 'SLACK_SEARCH_MESSAGES',
      integrationId: 'slack',
      name: 'Search messages',
      description: 'Search the channels.',
    },
    { query },
    ({ chat }, input) => ({ messages: matching(chat, input.query) }),
  ),
  defineTool(
    {
      slug: 'SLACK_SEND_MESSAGE',
      integrationId: 'slack',
      name: 'Send message',
      description: 'Post in a channel.',
      isOutward: true,
    },
    { channel: z.string(), text: z.string() },
    ({ chat }, message) => ({ position: chat.push({ ...message, user: 'you' }) }),
  ),
];

/** Mail, calendar and chat have sample data. Every other app can be searched, and is empty. */
export function sampleToolsOf(integrationId: IntegrationId): SampleTool[] {
  // An app with tools above gets just those; the generic search is for the rest.
  const own = mainTools.filter(({ tool }) => tool.integrationId === integrationId);
  if (own.length > 0) return own;
  // An id such as `some-app` would give `SOMEAPP_SEARCH`.
  const slug = `${integrationId.replace('-', '').toUpperCase()}_SEARCH`;
  const description = `Search ${integrationName(integrationId)}.`;
  // The query is still validated, although the result is empty whatever it says.
  return [defineTool({ slug, integrationId, name: 'Search', description }, { query }, () => ({ results: [] }))];
}
