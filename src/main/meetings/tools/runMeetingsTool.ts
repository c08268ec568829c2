/*
 * Carries out the assistant's calls for meeting notes, tasks and meeting search, and turns each
 * outcome into a text result. A call is dispatched by its type to a handler, which talks to the
 * manager or the cloud and words the reply. An expected refusal comes back from the handler as an
 * error result, while anything thrown is caught in one place and worded there, so the caller gets
 * a result either way.
 */
import { parseMemoryDate } from '@common/dates';
import { dispatch, type Handlers } from '@common/handlers';
import type { ToolCall } from '@main/brain/tools/pavuTools';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import { type MeetingSearchResult, searchMeetings } from '../meetingsApi';
import type { MeetingsManager } from '../meetingsManager';
import { describeTask, spokenTime } from './describeTask';
import { getTasks } from './getTasks';

export type MeetingsToolCall = ToolCall<
  'start_meeting_notes' | 'stop_meeting_notes' | 'get_tasks' | 'add_task' | 'update_task' | 'search_meetings'
>;

export async function runMeetingsTool(manager: MeetingsManager, call: MeetingsToolCall): Promise<ToolResult> {
  try {
    // Without the await, a rejected handler would slip past the catch below.
    return await dispatch(meetingsTools(manager), call);
  } catch (error) {
    return toolError(placeErrorText(error));
  }
}

function meetingsTools(manager: MeetingsManager): Handlers<MeetingsToolCall, Promise<ToolResult>> {
  return {
    async start_meeting_notes({ input }) {
      const { isStarted, message } = await manager.start(input.title);
      return isStarted ? { text: message } : toolError(message);
    },

    async stop_meeting_notes() {
      const { isStopped, message } = await manager.stop();
      return isStopped ? { text: message } : toolError(message);
    },

    get_tasks: async ({ input }) => ({ text: await getTasks(input.range) }),

    async add_task({ input: { title, due_date: due, remind_at: remind } }) {
      // The time is parsed before the manager is called, so a bad one throws while nothing has
      // been saved yet.
      const remindAt = remind ? toInstant(remind) : null;
      const task = await manager.addTask({ title, dueDate: due && toDay(due), remindAt, source: 'voice' });
      if (!task) return toolError("Couldn't add the task right now.");
      const promise = remindAt ? `. Pavu will remind them at ${spokenTime(remindAt)}.` : '';
      return { text: `Added: ${describeTask(task)}${promise}` };
    },

    // A field that is absent stays as it is, and one that is null is cleared.
    async update_task({ input: { task_id: taskId, status, title, due_date: due, remind_at: remind } }) {
      // Null and undefined pass through untouched, because they mean different things to the
      // update: clear the reminder, or leave it.
      const remindAt = typeof remind === 'string' ? toInstant(remind) : remind;
      // The `&&` likewise keeps an absent or null due date as it is, and only text is cut to a
      // day.
      const task = await manager.updateTask(taskId, { status, dueDate: due && toDay(due), title, remindAt });
      if (!task) return toolError("Couldn't update that task: check the id from get_tasks.");
      return { text: `Updated: ${describeTask(task)}` };
    },

    async search_meetings({ input }) {
      const hits = await searchMeetings(input.query);
      if (hits.length === 0) return { text: 'Nothing in their meetings matches that.' };
      const closing = 'Answer from these in a sentence or two; say which meeting and when.';
      return { text: [...hits.map(describeHit), closing].join('\n\n') };
    },
  };
}

/**
 * Reads local time and gives UTC: in New York, 2026-03-08T21:15 becomes 2026-03-09T01:15:00.000Z.
 */
function toInstant(text: string): string {
  const time = parseMemoryDate(text);
  if (time !== null) return new Date(time).toISOString();
  throw new Error(`Nothing was changed: "${text}" is not a time. Give remind_at as local time, like 2026-10-03T14:30.`);
}

/**
 * Drops a time that came along: "2026-03-10T08:00" gives "2026-03-10". The text is cut, not
 * checked as a date.
 */
function toDay(text: string): string {
  return text.trim().slice(0, 'YYYY-MM-DD'.length);
}

function describeHit({ title, startedAt, snippet }: MeetingSearchResult): string {
  const day = new Date(startedAt).toLocaleDateString([], { weekday: 'short', month: 'short', day: 'numeric' });
  return `${title} (${day}):\n${snippet}`;
}
