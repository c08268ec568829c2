/*
 * Builds the table entries for tools whose work is done elsewhere. Each entry records the use
 * first and then calls its owner on the host, returning the owner's answer unchanged. Most entries
 * pass on the whole call or a reshaped input, and the spark entries are built apart and spread
 * into the same table.
 */
import { cutTo, firstLine } from '@common/text';
import type { PavuToolCall, ToolCall } from '@main/brain/tools/pavuTools';
import type { PlaceToolName } from '@main/brain/tools/placeToolSchemas';
import type { SparkRequest } from '@main/brain/tools/sparkTools';
import type { MeetingsToolCall } from '@main/meetings/tools/runMeetingsTool';
import type { ToolAnswer, ToolTable } from './toolTable';

/**
 * Limits just the recorded summary; the desk still receives the full task.
 */
const recordedTaskLength = 80;

export type WhisperToolCall = ToolCall<'start_whisper' | 'stop_whisper'>;
export type PlaceToolCall = ToolCall<PlaceToolName>;

interface SparkOrder {
  role: string | null;
  title: string;
  task: string;
  useScreenContext: boolean;
}

/** The owners of the tools that the toolkit only passes on. Each says itself when its feature is not available. */
export interface HandOffHost {
  recordToolUse(summary: string): void;
  runMeetingsTool(call: MeetingsToolCall): ToolAnswer;
  runWhisperTool(call: WhisperToolCall): ToolAnswer;
  runPlaceTool(call: PlaceToolCall): ToolAnswer;
  /**
   * `place` is null when the brain named none.
   */
  giveToDesk(job: { task: string; place: string | null }): ToolAnswer;
  startBackgroundAgent(order: SparkOrder): ToolAnswer;
  handleSparkRequest(request: SparkRequest): ToolAnswer;
  startDailyBrief(): ToolAnswer;
  /**
   * A missing title and one made of spaces both arrive as null.
   */
  startWatching(title: string | null): ToolAnswer;
}

/**
 * `satisfies` checks the entries against the tool table while the return type keeps the exact set
 * of names that are handled here.
 */
export function handOffs(host: HandOffHost) {
  // Recording comes before the hand-over, so the use is noted even if the owner then fails. The
  // summary is the bare tool name.
  function recordedByName<Call extends PavuToolCall>(handOver: (call: Call) => ToolAnswer) {
    return (call: Call) => {
      host.recordToolUse(call.type);
      return handOver(call);
    };
  }
  const meetingsTool = recordedByName((call: MeetingsToolCall) => host.runMeetingsTool(call));
  const whisperTool = recordedByName((call: WhisperToolCall) => host.runWhisperTool(call));
  const placeTool = recordedByName((call: PlaceToolCall) => host.runPlaceTool(call));

  // Several names share one wrapper. This works because the whole call is passed on, and its
  // `type` tells the owner which tool was meant.
  return {
    ...sparkHandOffs(host),
    start_meeting_notes: meetingsTool,
    stop_meeting_notes: meetingsTool,
    get_tasks: meetingsTool,
    add_task: meetingsTool,
    update_task: meetingsTool,
    search_meetings: meetingsTool,
    start_whisper: whisperTool,
    stop_whisper: whisperTool,
    file_in_place: placeTool,
    update_list: placeTool,
    write_thing: placeTool,
    hold_loop: placeTool,
    close_loop: placeTool,
    show_place: placeTool,
    change_place: placeTool,
    start_daily_brief: recordedByName(() => host.startDailyBrief()),
    start_watching: recordedByName(({ input }: ToolCall<'start_watching'>) =>
      host.startWatching(input.title?.trim() || null),
    ),
    // For "Find it\nthen stop" the record reads "gave the desk a job: Find it", while the owner
    // gets both lines.
    give_to_desk({ input: { task, place = null } }) {
      host.recordToolUse(`gave the desk a job: ${cutTo(firstLine(task), recordedTaskLength)}`);
      return host.giveToDesk({ task, place });
    },
  } satisfies Partial<ToolTable>;
}

function sparkHandOffs(host: HandOffHost) {
  // Records the kind and not the tool name, so `open_spark_result` appears as "spark: open".
  function handleSparkRequest(request: SparkRequest): ToolAnswer {
    host.recordToolUse(`spark: ${request.kind}`);
    return host.handleSparkRequest(request);
  }

  return {
    // Screen context is on unless the brain turns it off. The role is lowercased for the record
    // only: "Trip Scout" is noted as "(trip scout)" but handed over as written.
    start_background_agent({ input: { role = null, title, task, use_screen_context: useScreenContext = true } }) {
      host.recordToolUse(role ? `sent a spark (${role.toLowerCase()}): ${title}` : `sent a spark: ${title}`);
      return host.startBackgroundAgent({ role, title, task, useScreenContext });
    },
    reply_to_spark: ({ input }) => handleSparkRequest({ kind: 'reply', ...input }),
    steer_spark: ({ input }) => handleSparkRequest({ kind: 'steer', ...input }),
    stop_spark: ({ input }) => handleSparkRequest({ kind: 'stop', ...input }),
    // Spelled out field by field because `reveal_in_finder` has to be renamed for the request.
    open_spark_result: ({ input: { spark, file, reveal_in_finder: revealInFinder } }) =>
      handleSparkRequest({ kind: 'open', spark, file, revealInFinder }),
    spark_details: ({ input }) => handleSparkRequest({ kind: 'details', ...input }),
  } satisfies Partial<ToolTable>;
}
