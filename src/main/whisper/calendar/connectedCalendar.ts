/*
 * Lists upcoming calls by running a calendar tool of the user's connected apps. The first usable
 * tool with a known slug is asked once per account, one account after the other, with only the
 * arguments its schema names. Each answer is searched for events, reduced to those with a call
 * link inside the window, and the accounts' results are then merged and sorted. An account whose
 * call is refused or answers with an error adds nothing; a thrown error rejects the whole list and
 * is left to the caller.
 */
import { hourMs, minuteMs, secondMs } from '@common/durations';
import { isRecord } from '@common/json';
import { cutTo } from '@common/text';
import type { CalendarCallEvent } from '@common/whisper/whisperState';
import { checkIntegrationCall, runCheckedIntegrationCall } from '@main/integrations/integrationCalls';
import { integrationManager } from '@main/integrations/integrationManager';
import type { IntegrationTool } from '@main/integrations/integrationsApi';
import { timeoutSignal } from '@main/shell/timing';
import type { CallCalendar } from './calendarArming';
import { findEvents, inOrderOfStart, type TimeWindow, toCallEvent } from './calendarEvents';

const lookAheadMs = 3 * hourMs;
/**
 * As long as CalendarArming keeps an event armed after its start. A shorter look back would lose a
 * call that has begun at the next read.
 */
const lookBackMs = 20 * minuteMs;
const calendarCallTimeoutMs = 20 * secondMs;
const maximumEventsPerAccount = 20;
const loggedFailureLength = 200;

/**
 * Anchored at both ends, so a longer slug that merely contains one of these does not fit. The
 * Outlook prefix may stand once or twice.
 */
const calendarListToolPattern =
  /^(?:GOOGLECALENDAR_(?:FIND_EVENT|EVENTS_LIST|LIST_EVENTS)|(?:OUTLOOK_){1,2}(?:LIST_EVENTS|CALENDAR_LIST_EVENTS|GET_CALENDAR_VIEW))$/;

/** The user's calendar, reached through their connected apps. */
export const connectedCalendar: CallCalendar = {
  isConnected: () => calendarListTool() !== undefined,

  async listUpcomingCallEvents() {
    const tool = calendarListTool();
    if (!tool) return [];
    const window = { from: Date.now() - lookBackMs, to: Date.now() + lookAheadMs };
    const accountIds = integrationManager.accountsOf(tool.integrationId).map(({ id }) => id);
    const events: CalendarCallEvent[] = [];
    // With no account listed, the tool is still called once, without naming an account.
    for (const account of accountIds.length > 0 ? accountIds : [undefined]) {
      events.push(...(await readAccount(tool, account, window)));
    }
    return inOrderOfStart(events);
  },
};

function calendarListTool(): IntegrationTool | undefined {
  // Outward tools are passed over even if their slug fits.
  return integrationManager.usableTools.find(({ slug, isOutward }) => !isOutward && calendarListToolPattern.test(slug));
}

async function readAccount(tool: IntegrationTool, account: string | undefined, window: TimeWindow) {
  // The check comes before the run, and only a call that it allows is carried out.
  const call = checkIntegrationCall(tool.slug, { ...argumentsFor(tool, window), account });
  if (!call.isAllowed) return [];
  const { text, isError } = await runCheckedIntegrationCall(call, timeoutSignal(calendarCallTimeoutMs));
  if (isError) {
    console.log(`📅 Whisper calendar: ${tool.slug} failed: ${cutTo(text, loggedFailureLength)}`);
    return [];
  }
  const events = findEvents(text);
  // The window is applied here again, since a tool whose schema has no time arguments was never
  // told of it.
  const calls = events.flatMap((event) => toCallEvent(event, window) ?? []);
  console.log(`📅 Whisper calendar: ${events.length} events, ${calls.length} with a call link`);
  return calls;
}

/** Each service has its own names for the same arguments; those that the tool knows are sent. */
function argumentsFor({ inputSchema: { properties } }: IntegrationTool, { from, to }: TimeWindow) {
  // A tool that knows timeMin and maxResults gets just these two, the latter as 20.
  const candidates: [names: string[], value: unknown][] = [
    [['timeMin', 'time_min', 'start_datetime', 'startDateTime'], new Date(from).toISOString()],
    [['timeMax', 'time_max', 'end_datetime', 'endDateTime'], new Date(to).toISOString()],
    [['single_events', 'singleEvents'], true],
    [['order_by', 'orderBy'], 'startTime'],
    [['max_results', 'maxResults', 'top'], maximumEventsPerAccount],
  ];
  // A schema without a record of properties knows no names, so none of the candidates is sent.
  const isKnown = (name: string) => isRecord(properties) && name in properties;
  return Object.fromEntries(candidates.flatMap(([names, value]) => names.filter(isKnown).map((name) => [name, value])));
}
