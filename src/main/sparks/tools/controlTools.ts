/*
 * Declares the tools with which a spark reports its progress, asks the user a question and ends
 * its task. They consist of a name, a description and an input schema, with no run method, so a
 * call's effect does not come from these definitions.
 */
import { textSchema } from '@main/brain/tools/sharedFields';
import { z } from 'zod';
import { defineAgentTool } from './agentTool';

export const reportProgressTool = defineAgentTool({
  name: 'report_progress',
  description:
    'Show the user what you are doing now, as a short present-tense title of 3 to 8 words, the way you would say it. Call it at the start of each phase of the work.',
  inputSchema: z.object({
    step: textSchema(2, 80).describe('What you are doing now, such as "Comparing the three cheapest flights".'),
    role: z
      .string()
      .max(40)
      .optional()
      .describe(
        'Give it once, and only when your first message says that you have no role name yet: your job, as a friendly noun of 1 to 3 words, such as "Trip planner".',
      ),
  }),
});

/**
 * Names no permission, unlike the file and command tools: a spark that lacks a permission needs
 * this very tool to ask for it.
 */
export const askUserTool = defineAgentTool({
  name: 'ask_user',
  description:
    'Ask the user a question and wait for the reply. Only when you are truly blocked, when the task is ambiguous in a way that changes the result, or when the next step needs a permission that you lack. Never to confirm what you can decide yourself.',
  inputSchema: z.object({ question: textSchema(3, 600).describe('The question, with all they need to answer it.') }),
});

/**
 * The artifacts can be left out, for a task whose result is only the spoken summary. The paths are
 * plain strings to this schema, which does not look at the disk.
 */
export const finishTool = defineAgentTool({
  name: 'finish',
  description: 'End the task, with its result and the files you produced.',
  inputSchema: z.object({
    summary: textSchema(3, 3000).describe(
      'The result in one or two plain spoken sentences, with the key numbers. Pavu says it aloud, so no markdown, lists, paths or links: details belong in your files and the chat.',
    ),
    artifacts: z.array(z.string().max(400)).max(30).optional().describe('The files you produced, as workspace paths.'),
  }),
});
