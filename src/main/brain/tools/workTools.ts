/*
 * Declares the tools for handing work off, for live calls and for the task list, as three arrays
 * without handlers. A description tells the brain when to call a tool, the schema checks what it
 * sends, and a flag such as isDeskTool or isMeetingsTool marks the kind of tool. The tools lean on
 * each other through the brain: get_tasks returns the ids that update_task takes. The sets in
 * toolGroups list many of these names and decide how a turn treats them, so a new or renamed tool
 * needs a look there too.
 */
import { z } from 'zod';
import { isoDateSchema, noInputSchema, textSchema } from './sharedFields';
import { defineTool } from './toolDefinition';

/**
 * Checks the length and nothing else, so a remind_at that passed may still be no readable time. A
 * due_date differs: isoDateSchema refuses text that parseMemoryDate can't read.
 */
const reminderTimeSchema = z.string().max(40);

/**
 * Both names are in quietAfterSpeakingTools: once the brain has said its line and the call has
 * worked, the turn ends without another round, which is why the descriptions ask for a single
 * line. The default of use_screen_context stands in its description alone. Zod leaves a missing
 * value undefined, so code that reads it has to take undefined as true and only an explicit false
 * as a no.
 */
export const handOffTools = [
  defineTool({
    name: 'start_background_agent',
    description:
      "Start a spark: an agent that does multi-step work on its own (research, comparing, a list, a CSV or a report, scripts, file chores) and sees the screen as it is when it starts. Give it a role, and a self-contained task with every detail and the output that is wanted. Tell the user once, in one casual line, before or after the call, never both. Don't do the task yourself.",
    isSparkTool: true,
    inputSchema: z.object({
      role: textSchema(3, 28)
        .optional()
        .describe(
          'Its job as a friendly noun of one to three words, such as "Trip Scout". Shown as its name; not the task.',
        ),
      title: textSchema(2, 60).describe(
        'Two to six words that read well after "your", such as "lisbon hotel shortlist".',
      ),
      task: textSchema(5, 4000).describe(
        'The whole task, for someone who has not heard this conversation: what to do, what to produce, and what on screen matters.',
      ),
      use_screen_context: z
        .boolean()
        .optional()
        .describe('Pass on the screenshot and which app is in front. True by default.'),
    }),
  }),
  defineTool({
    name: 'give_to_desk',
    description:
      "Give a job to your desk: your own computer in the cloud, whose browser is signed into the user's sites listed in <desk>. Use it for anything done on those sites as the user (orders, bookings, a cart, messages, account pages) and for web work that should go on after this computer closes. Say one casual line; the result comes back later and you bring it up then. Never do the job in the user's browser instead.",
    isDeskTool: true,
    inputSchema: z.object({
      task: textSchema(5, 4000).describe(
        'The self-contained job: which site, what to find or do, what to report back.',
      ),
      place: z.string().max(60).optional().describe('The place from <places> that the job belongs to.'),
    }),
  }),
];

/**
 * Two pairs of start and stop. The stop tools take no input, so they can't say which session is
 * meant. The notes pair is in quietAfterSpeakingTools and can end a turn once announced; the
 * whisper pair is not, so its results go back to the brain for another round. The lens is a closed
 * list: "demo" would be refused, and a call of unknown kind leaves it out.
 */
export const callTools = [
  defineTool({
    name: 'start_meeting_notes',
    description:
      "Start taking notes on the meeting or call the user is in. Pavu records their microphone and the call's audio, and when it ends writes up a summary, the decisions and their tasks. When asked for notes, above all with a call on screen, start at once without asking what to note. Say that it is on in a few words, once: before or after the call, never both.",
    isMeetingsTool: true,
    inputSchema: z.object({
      title: z
        .string()
        .max(80)
        .optional()
        .describe('Only when the user named the meeting. Never a meeting code, a link or the window title.'),
    }),
  }),
  defineTool({
    name: 'stop_meeting_notes',
    description: 'Stop taking notes. They are written up in the background, and the user hears when they are ready.',
    isMeetingsTool: true,
    inputSchema: noInputSchema,
  }),
  defineTool({
    name: 'start_whisper',
    description:
      "Help the user in the moment on the call, meeting or interview they are in. You listen to both sides, go silent, and whisper answers as text into a small panel: on a hotkey, a pill or a typed question, or by yourself when the other side asks something. Start at once when asked. Not for notes; that is start_meeting_notes. Say one short line that you are whispering before this call, because after it you can't speak.",
    isWhisperTool: true,
    inputSchema: z.object({
      lens: z
        .enum(['interview', 'sales', 'client', 'standup', 'custom'])
        .optional()
        .describe('The kind of call, when the user said.'),
    }),
  }),
  defineTool({
    name: 'stop_whisper',
    description: 'End whisper and go back to speaking aloud. A short write-up of the call is kept.',
    isWhisperTool: true,
    inputSchema: noInputSchema,
  }),
];

/**
 * In update_task, nullish keeps three cases apart: a missing due_date, null to clear it, and a
 * string to set it. Null and undefined skip the date check inside. So {task_id: "a", due_date:
 * null} passes, while add_task, whose fields are merely optional, refuses a null. Code that
 * handles an update must not fold null into undefined, or clearing a date would look like no
 * change. The two reading tools are in harmlessTools and may run before the user's request is
 * confirmed; the two that write have to wait.
 */
export const taskTools = [
  defineTool({
    name: 'get_tasks',
    description:
      "Read the user's task list: tasks from their meetings and tasks they added. For questions about what is on today, what is overdue or what they promised this week. Returns the ids that update_task takes.",
    isMeetingsTool: true,
    inputSchema: z.object({
      range: z
        .enum(['today', 'tomorrow', 'this_week', 'this_month', 'overdue', 'all_open', 'done_recently'])
        .describe('Which tasks to list.'),
    }),
  }),
  defineTool({
    name: 'add_task',
    description:
      'Add a task to the user\'s list, optionally with a reminder that pops up and that you say aloud at that time. Work times out from the "now:" line in <memory>. Say one short confirmation, with the time, before the call and nothing after it.',
    isMeetingsTool: true,
    inputSchema: z.object({
      title: textSchema(2, 200).describe('Short and imperative, such as "Call the dentist".'),
      due_date: isoDateSchema
        .optional()
        .describe('The day it is due, as YYYY-MM-DD, when the user gave a day and no reminder time.'),
      remind_at: reminderTimeSchema
        .optional()
        .describe(
          'Local time such as 2026-10-22T11:37. Only when they asked to be reminded at a time or after a while.',
        ),
    }),
  }),
  defineTool({
    name: 'update_task',
    description:
      'Change one task: mark it done, reopen or dismiss it, move its due date or its reminder, or rename it. Say one short confirmation before the call.',
    isMeetingsTool: true,
    inputSchema: z.object({
      task_id: textSchema(1, 64).describe('The id of the task, from get_tasks.'),
      status: z.enum(['open', 'done', 'dismissed']).optional().describe('The new status; "open" reopens it.'),
      due_date: isoDateSchema.nullish().describe('The new due day, as YYYY-MM-DD. Null clears it.'),
      remind_at: reminderTimeSchema
        .nullish()
        .describe('The new local reminder time, such as 2026-10-22T11:37. Null clears it.'),
      title: textSchema(2, 200).optional().describe('The new title.'),
    }),
  }),
  defineTool({
    name: 'search_meetings',
    description: "Search the notes and transcripts of the user's past meetings, for what was said or decided.",
    isMeetingsTool: true,
    inputSchema: z.object({ query: textSchema(2, 200).describe('A few key words, not a sentence.') }),
  }),
];
