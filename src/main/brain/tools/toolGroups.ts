import type { PavuToolName } from './pavuTools';

/** A set to test the brain's tool names against, in which a misspelt name does not compile. */
function toolNames(...names: (PavuToolName | 'load_tools')[]): ReadonlySet<string> {
  return new Set(names);
}

export const lookingTools = toolNames('look_at_screen', 'recall', 'zoom');

/** Only the brain learns what these find, so a turn that used no others still owes the user its answer. */
export const inquiringTools = toolNames(
  'look_at_screen',
  'recall',
  'zoom',
  'wait',
  'get_tasks',
  'search_meetings',
  'spark_details',
);

/** Known to change nothing, so they alone may run on half a request. `spark_details` marks a result as heard. */
export const harmlessTools = toolNames(
  'look_at_screen',
  'zoom',
  'point_at',
  'draw',
  'wait',
  'recall',
  'get_tasks',
  'search_meetings',
  'show_place',
);

/** Their input is carried out, and spoken, while it streams. */
export const steppedTools = toolNames('draw');

/** Quick or invisible enough to need no lead-in line. */
export const quietTools = toolNames(
  'remember',
  'recall',
  'forget',
  'mark_outdated',
  'get_tasks',
  'spark_details',
  'search_meetings',
  'open_spark_result',
  'save_procedure',
  'load_tools',
);

/** The brain is taught to write things down as it finishes, so the words that come with these are its answer. */
export const recordingTools = toolNames('file_in_place', 'save_procedure', 'remember');

/** Once these are announced and have worked, another round could only say the same again. */
export const quietAfterSpeakingTools = toolNames(
  'start_background_agent',
  'give_to_desk',
  'reply_to_spark',
  'steer_spark',
  'stop_spark',
  'draw',
  'start_meeting_notes',
  'stop_meeting_notes',
  'start_daily_brief',
  'add_task',
  'update_task',
  'start_watching',
);

export const leanExcludedTools = toolNames(
  'draw',
  'clear_drawings',
  'click',
  'type_text',
  'press_keys',
  'scroll',
  'open_app',
  'open_url',
  'close_page',
  'wait',
  'zoom',
);
