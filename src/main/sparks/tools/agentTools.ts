/*
 * Decides which tools the brain is offered and carries out the calls it makes. The same two
 * checks, whether a tool is meant for this agent and whether it is allowed, filter the offer and
 * are repeated on each call, since access may differ by then. A call then has its input parsed and
 * its tool run, and refusals and failures come back as error results. Tools of connected apps take
 * a separate path, both when offered and when run.
 */
import { errorMessage } from '@common/errors';
import type { AgentsConfig } from '@common/shell/cloudState';
import type { AgentStepKind } from '@common/sparks/agentDetail';
import type { BrainToolSchema, ServerToolDefinition } from '@main/brain/modelClient';
import { describeInvalidArguments, toModelJSONSchema } from '@main/brain/tools/toolDefinition';
import { buildIntegrationToolSchemas, isIntegrationTool } from '@main/integrations/integrationTools';
import type { z } from 'zod';
import { type AgentToolContext, type AgentToolDefinition, type AgentToolResult, refusal } from './agentTool';
import { commandTool } from './commandTool';
import { runIntegrationAgentTool } from './connectedAppTools';
import { askUserTool, finishTool, reportProgressTool } from './controlTools';
import { fileTools } from './fileTools';
import { memoryTools } from './memoryTools';
import { placeTools } from './placeTools';

/**
 * Caps how much of a fetched page can enter the conversation.
 */
const maximumFetchedTokens = 30_000;

export type ServerToolLimits = Pick<AgentsConfig, 'maxSearchesPerRequest' | 'maxFetchesPerRequest'>;
/**
 * The part of the context that decides about access, so that an offer can be built without a
 * workspace or an abort signal.
 */
type Access = Pick<AgentToolContext, 'permissions' | 'onlyReadsPlaces' | 'memoryStore'>;

/** In the order in which the brain is offered them. */
const agentToolDefinitions: AgentToolDefinition[] = [
  reportProgressTool,
  askUserTool,
  finishTool,
  ...fileTools,
  commandTool,
  ...memoryTools,
  ...placeTools,
];

/**
 * Names must be unique, because a later tool of the same name would replace the earlier one here
 * while both were still offered.
 */
const agentToolsByName = new Map(agentToolDefinitions.map((tool) => [tool.name, tool]));

/**
 * Descriptions given as functions are evaluated each time the list is built. Connected app tools
 * come last, and the outward switch has no effect while integrations are off.
 */
export function buildAgentToolSchemas(access: Access): BrainToolSchema[] {
  const own = agentToolDefinitions
    .filter((tool) => isMeantFor(tool, access) && isAllowed(tool, access))
    .map(({ name, description, inputSchema }) => ({
      name,
      description: typeof description === 'string' ? description : description(),
      input_schema: toModelJSONSchema(inputSchema, { keepsLimits: true }),
    }));
  const { integrations, outwardActions } = access.permissions;
  if (!integrations) return own;
  return [...own, ...buildIntegrationToolSchemas({ surface: 'spark', allowOutward: outwardActions })];
}

/** Web search and web fetch, which the brain's service runs itself. */
export function buildAgentServerTools(limits: ServerToolLimits): ServerToolDefinition[] {
  return [
    { type: 'web_search_20250305', name: 'web_search', max_uses: limits.maxSearchesPerRequest },
    {
      type: 'web_fetch_20250910',
      name: 'web_fetch',
      max_uses: limits.maxFetchesPerRequest,
      max_content_tokens: maximumFetchedTokens,
    },
  ].filter((tool) => tool.max_uses > 0);
}

export function parseAgentToolInput<Schema extends z.ZodType>(
  { name, inputSchema }: AgentToolDefinition<Schema>,
  rawInput: unknown,
): { isValid: true; input: z.output<Schema> } | { isValid: false; problems: string } {
  // A call without arguments can arrive as null or undefined. Treating it as an empty object lets
  // tools with no required fields pass, and gives the others an error that names the missing
  // field.
  const parsed = inputSchema.safeParse(rawInput ?? {});
  if (parsed.success) return { isValid: true, input: parsed.data };
  return { isValid: false, problems: describeInvalidArguments(name, parsed.error) };
}

/** Checks and runs one call of the brain. It never fails: every problem is a result that the brain can act on. */
export async function runAgentTool(
  context: AgentToolContext,
  name: string,
  rawInput: unknown,
): Promise<AgentToolResult> {
  // Checked first, as these names are not in the map of built-in tools. Their permissions are
  // checked further on, by the function called here.
  if (isIntegrationTool(name)) {
    return runIntegrationAgentTool(context, name, rawInput).catch((error) => failure(name, error, 'integration'));
  }
  const tool = agentToolsByName.get(name);
  // Control tools have no run function, so they get the same answer as a name that doesn't exist.
  // The same goes for a tool that changes places when the agent may only read them.
  if (!tool?.run || !isMeantFor(tool, context))
    return refusal(`There is no tool called ${name}.`, `Unknown tool ${name}`);
  // Comes before the input is parsed, so a call that isn't allowed is told about the permission
  // and not about its arguments.
  if (!isAllowed(tool, context)) {
    return refusal(
      `You don't have permission to use ${name} right now. If the task needs it, ask the user with ask_user to turn it on.`,
      `Not allowed: ${name}`,
    );
  }
  const parsed = parseAgentToolInput(tool, rawInput);
  if (!parsed.isValid) return refusal(parsed.problems, `Invalid ${name} call`);
  // The catch sees only a rejected promise, so a tool's run has to be async for its errors to
  // become results.
  return tool
    .run(context, parsed.input)
    .catch((error) => failure(name, error, name === commandTool.name ? 'command' : 'file'));
}

/** Unlike a permission, this is nothing that the user can turn on. */
function isMeantFor({ changesPlaces }: AgentToolDefinition, { onlyReadsPlaces }: Access): boolean {
  // False only if the tool changes places and the agent may only read them.
  return !(changesPlaces && onlyReadsPlaces);
}

/**
 * A tool that names no permission is always allowed. The memory tools need their switch and a
 * store: with memoryRead on but memory paused, the answer is still no.
 */
function isAllowed({ permission }: AgentToolDefinition, { permissions, memoryStore }: Access): boolean {
  if (!permission) return true;
  const needsMemory = permission === 'memoryRead' || permission === 'memoryWrite';
  return permissions[permission] && (!needsMemory || memoryStore !== null);
}

function failure(name: string, error: unknown, stepKind: AgentStepKind): AgentToolResult {
  const message = errorMessage(error);
  // The message goes both to the brain, as the text, and to the step shown in the chat, as its
  // detail.
  return { ...refusal(message, `${name} failed`, stepKind), stepDetail: message };
}
