/*
 * Lets a lean request grow into the full one. When a lean round calls load_tools, or a drawing or
 * acting tool it was not given, Turn switches requests and replies with answerLoadRequest instead
 * of running the call.
 */
import type { ToolUseBlock } from '../messages';
import type { BrainToolSchema } from '../modelClient';
import { isActingTool } from '../tools/pavuTools';
import { steppedTools } from '../tools/toolGroups';
import type { ToolResult } from '../tools/toolResult';

/** Offered only in a lean request, which leaves out the drawing API and the computer tools. */
export const loadToolsSchema: BrainToolSchema = {
  name: 'load_tools',
  description:
    'Load the drawing api (for drawing) or the computer tools (for computer) into your next step. Call it alone, before you say anything, the moment the user wants a picture or wants something done on their computer.',
  input_schema: {
    type: 'object',
    properties: { for: { type: 'string', enum: ['drawing', 'computer'], description: 'What you need.' } },
    required: ['for'],
  },
};

/** Reaching for a tool that is not loaded counts as asking for it. */
export function isLoadRequest({ name }: ToolUseBlock): boolean {
  return name === loadToolsSchema.name || steppedTools.has(name) || isActingTool(name);
}

export function describeLoadRequest({ name, input }: ToolUseBlock): string {
  if (name !== loadToolsSchema.name) return name;
  // This input has not been through a schema, so `for` may be missing or of another type.
  return typeof input.for === 'string' ? `${input.for} tools` : 'tools';
}

export function answerLoadRequest({ name, input }: ToolUseBlock): ToolResult {
  // A direct call such as draw has no usable `for`, so its name decides. Whatever isn't for the
  // computer gets the drawing advice, even load_tools with an empty input.
  const isForComputer = isActingTool(name) || input.for === 'computer';
  const nextStep = isForComputer ? 'do it, one short line first' : 'one draw call, its say lines and all';
  return { text: `the drawing api and the computer tools are in your instructions and tools now. go on: ${nextStep}.` };
}
