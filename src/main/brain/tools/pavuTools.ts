/*
 * Gathers the companion's own tools in one ordered list, and derives from it the types of their
 * calls and a lookup by name. The lookup is built once, when the module loads, together with the
 * JSON schemas for the model, so a turn only has to filter. buildBrainToolSchemas decides what a
 * turn offers; runPavuTool uses findPavuTool to check a call that comes back. A tool added to the
 * list therefore reaches the types, the lookup and the offer at once.
 */
import type { z } from 'zod';
import type { BrainToolSchema } from '../modelClient';
import { languageTool, memoryTools } from './memoryTools';
import { type PlaceToolName, placeToolDescriptions, placeToolSchemas } from './placeToolSchemas';
import { computerTools, showingTools } from './screenTools';
import { sparkTools } from './sparkTools';
import { defineTool, type ToolDefinition, toModelJSONSchema } from './toolDefinition';
import { callTools, handOffTools, taskTools } from './workTools';

/**
 * The type parameter keeps the literal name, which ties each tool to its own input type; a plain
 * PlaceToolName would blend them into one union.
 */
function placeTool<Name extends PlaceToolName>(name: Name) {
  return defineTool({ name, description: placeToolDescriptions[name], inputSchema: placeToolSchemas[name] });
}

/** The companion's own tools, in the order in which they are offered. */
const pavuToolDefinitions = [
  ...showingTools,
  ...computerTools,
  ...handOffTools,
  ...callTools,
  ...taskTools,
  ...sparkTools,
  languageTool,
  ...memoryTools,
  placeTool('file_in_place'),
  placeTool('update_list'),
  placeTool('write_thing'),
  placeTool('hold_loop'),
  placeTool('close_loop'),
  placeTool('show_place'),
  placeTool('change_place'),
];

/**
 * Distributes over the union of definitions, giving one member per tool: wait becomes { type:
 * 'wait'; input: { seconds: number } }. z.output is the type after parsing.
 */
type CallOf<Definition> =
  Definition extends ToolDefinition<infer Name, infer Schema> ? { type: Name; input: z.output<Schema> } : never;

/** A validated call of one of the own tools, tagged by the tool's name: handle it with `Handlers<PavuToolCall>`. */
export type PavuToolCall = CallOf<(typeof pavuToolDefinitions)[number]>;
export type PavuToolName = PavuToolCall['type'];
export type ToolCall<Name extends PavuToolName> = Extract<PavuToolCall, { type: Name }>;
export type ToolInput<Name extends PavuToolName> = ToolCall<Name>['input'];

/**
 * A switch left out counts as off.
 */
export type ToolSwitches = {
  isComputerUseEnabled: boolean;
  areSparksEnabled: boolean;
  areMeetingsAvailable?: boolean;
  isWhisperAvailable?: boolean;
  hasDesk?: boolean;
};

/**
 * A Map keeps insertion order, so tools are offered as listed. Names must be unique, or a later
 * definition replaces the earlier one.
 */
const toolSchemasByName = new Map<string, { definition: ToolDefinition; schema: BrainToolSchema }>(
  pavuToolDefinitions.map((definition) => {
    const { name, description, inputSchema } = definition;
    return [name, { definition, schema: { name, description, input_schema: toModelJSONSchema(inputSchema) } }];
  }),
);

export function findPavuTool(name: string): ToolDefinition | undefined {
  return toolSchemasByName.get(name)?.definition;
}

/**
 * An unknown name, such as that of a connected app's tool, counts as not acting.
 */
export function isActingTool(name: string): boolean {
  return findPavuTool(name)?.isActing ?? false;
}

/** The tools of a turn: the own tools whose features are on, then those of the connected apps. */
export function buildBrainToolSchemas(switches: ToolSwitches, appTools: readonly BrainToolSchema[]): BrainToolSchema[] {
  // The switches filter only the own tools; the app tools are appended as they come.
  const offered = [...toolSchemasByName.values()].filter(({ definition }) => isOffered(definition, switches));
  return [...offered.map(({ schema }) => schema), ...appTools];
}

/**
 * The first flag that is set decides, and a tool with no flag, such as point_at, is offered in
 * every turn.
 */
function isOffered(tool: ToolDefinition, switches: ToolSwitches): boolean {
  if (tool.isActing) return switches.isComputerUseEnabled;
  if (tool.isSparkTool) return switches.areSparksEnabled;
  if (tool.isMeetingsTool) return switches.areMeetingsAvailable ?? false;
  if (tool.isWhisperTool) return switches.isWhisperAvailable ?? false;
  if (tool.isDeskTool) return switches.hasDesk ?? false;
  return true;
}
