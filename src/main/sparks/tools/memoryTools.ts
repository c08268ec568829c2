/*
 * Lets a spark search the user's memory and save facts to it, under separate permissions for
 * reading and writing. Both tools build a MemoryTools from the context of the call, start the
 * operation and hand its promise to a shared wrapper, which adds the title and turns a failure
 * into an ordinary tool result.
 */
import { errorMessage } from '@common/errors';
import { truncate } from '@common/text';
import { dateSchema, textSchema } from '@main/brain/tools/sharedFields';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import { MemoryTools } from '@main/memory/memoryTools';
import { z } from 'zod';
import { type AgentToolResult, defineAgentTool } from './agentTool';

const queryTitleLength = 40;
const statementTitleLength = 50;

const isoDateSchema = dateSchema('must be an ISO date like 2026-10-03');

export const memoryTools = [
  defineAgentTool({
    name: 'recall',
    description:
      "Search Pavu's memory of the user (facts, preferences, procedures, past moments) for context that helps with your task, such as their company, their tools or past decisions.",
    inputSchema: z.object({
      query: textSchema(2, 300).optional().describe('What to look for.'),
      from: isoDateSchema.optional().describe('The start of a time range, as an ISO date.'),
      to: isoDateSchema.optional().describe('The end of a time range, as an ISO date.'),
    }),
    permission: 'memoryRead',
    run(context, input) {
      // The query is optional, so a search by dates alone is titled "Recalled memory". A given
      // query is quoted and cut to keep the title short.
      const subject = input.query ? `"${truncate(input.query, queryTitleLength)}"` : 'memory';
      return memoryStep(`Recalled ${subject}`, new MemoryTools(context).recall(input));
    },
  }),
  defineAgentTool({
    name: 'remember',
    description:
      'Save a lasting fact about the user that you learned while working. Only what they would want Pavu to know later, and never secrets.',
    inputSchema: z.object({
      statement: textSchema(3, 400).describe('The fact, as one sentence that stands on its own.'),
      category: z.string().max(40).optional().describe('A word for its kind, such as "work" or "preference".'),
    }),
    permission: 'memoryWrite',
    run(context, input) {
      const title = `Remembered "${truncate(input.statement, statementTitleLength)}"`;
      return memoryStep(title, new MemoryTools(context).remember(input));
    },
  }),
];

/**
 * A rejected operation becomes an error result instead of escaping, so the step still gets its
 * title and shows the message as its detail. The step members come after the spread and therefore
 * win over members of the same name.
 */
async function memoryStep(stepTitle: string, operation: Promise<ToolResult>): Promise<AgentToolResult> {
  const result = await operation.catch((error) => toolError(errorMessage(error)));
  return { ...result, stepTitle, stepKind: 'memory', stepDetail: result.text };
}
