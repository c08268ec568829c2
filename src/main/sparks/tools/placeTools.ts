/*
 * Wraps the place tools in the form that sparks use, taking descriptions and schemas from the
 * shared definitions. A call goes through runPlaceTool, and its result is dressed as a memory
 * step.
 */
import { truncate } from '@common/text';
import { type PlaceToolName, placeToolDescriptions, placeToolSchemas } from '@main/brain/tools/placeToolSchemas';
import { runPlaceTool } from '@main/places/tools/runPlaceTool';
import { type AgentToolDefinition, inWords, refusal } from './agentTool';

const stepTitleLength = 70;

const placeToolNames: PlaceToolName[] = [
  'file_in_place',
  'update_list',
  'write_thing',
  'hold_loop',
  'close_loop',
  'show_place',
  'change_place',
];

/** The voice brain's own place tools, so that what a spark makes lands in the user's places. */
export const placeTools = placeToolNames.map(
  (name): AgentToolDefinition => ({
    name,
    description: placeToolDescriptions[name],
    inputSchema: placeToolSchemas[name],
    changesPlaces: name !== 'show_place',
    async run({ places }, input) {
      if (!places) return refusal('The map is not available right now (signed out).', `${inWords(name)} unavailable`);
      const result = await runPlaceTool(places, name, input);
      // A success is titled with the start of its own text, a failure with a fixed phrase. The
      // full text, with the cause of a failure, stays in stepDetail.
      const stepTitle = truncate(result.isError ? `Couldn't ${inWords(name)}` : result.text, stepTitleLength);
      return { ...result, stepTitle, stepKind: 'memory', stepDetail: result.text };
    },
  }),
);
