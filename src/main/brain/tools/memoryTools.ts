/*
 * Declares the tools with which the model switches language, keeps, searches and retires facts,
 * and saves procedures for tasks. Each definition joins a name, a description that the model reads
 * and a zod schema that its arguments must pass; nothing here runs a tool. pavuTools.ts puts them
 * in its catalogue, finds them by name and derives the types of the calls from their schemas.
 * Several descriptions send the model to another tool or field by name, so a rename has to be
 * carried through those texts as well.
 */
import { spokenLanguageCodes } from '@common/voice/spokenLanguages';
import { z } from 'zod';
import { isoDateSchema, textSchema } from './sharedFields';
import { defineTool } from './toolDefinition';

/**
 * Shared by forget and mark_outdated. An empty list is refused, so a call has to name at least one
 * fact, and one call can touch no more than 20.
 */
const factIdsSchema = z.array(z.string()).min(1).max(20).describe('Ids of the facts, from <memory> or from recall.');

/**
 * Exported on its own, as it concerns speech and not memory; pavuTools.ts lists it just ahead of
 * the memory tools. The enum refuses a code outside the shared list before the tool runs.
 */
export const languageTool = defineTool({
  name: 'set_language',
  description:
    'Switch both your hearing and your replies to a language from now on. For when the user asks to talk in it, or says that you misheard their language. Not for one foreign word or title inside a sentence.',
  inputSchema: z.object({ language: z.enum(spokenLanguageCodes).describe('The ISO 639-1 code of the language.') }),
});

/**
 * Three tools retire a fact in different ways: remember with replaces_fact_ids puts a new one in
 * its place and keeps the old as history, mark_outdated keeps it without a successor, and forget
 * deletes it. Their descriptions draw these borders, since the schemas cannot. Fields left out
 * stay undefined after parsing: that a missing date means now, or that include_history is on, is
 * told to the model here but not filled in by the schema. In recall every field is optional, which
 * allows a query alone, a range alone, or both together.
 */
export const memoryTools = [
  defineTool({
    name: 'remember',
    description:
      "Save a lasting fact about the user or their world. Never a password or any other secret. When it updates a fact in <memory>, pass that fact's id in replaces_fact_ids; the old fact stays as history.",
    inputSchema: z.object({
      statement: textSchema(3, 400).describe('The fact, as one sentence that makes sense on its own.'),
      category: z.string().max(40).optional().describe('Such as preference, project, person, work or environment.'),
      replaces_fact_ids: z.array(z.string()).max(10).optional().describe('Ids of the facts that this one replaces.'),
      true_since: isoDateSchema
        .optional()
        .describe(
          'When it became true, if the user said: a local ISO date or date-time, not in the future. Left out, it means now.',
        ),
    }),
  }),
  defineTool({
    name: 'recall',
    description:
      'Search memory for facts, procedures and past moments beyond what <memory> holds, facts that are no longer true included. For a question about a time, work out from and to from the "now:" line and give no query: you get the moments in order. A query together with from and to searches within that range.',
    inputSchema: z.object({
      query: textSchema(2, 300).optional().describe('What to look for. Leave out to ask what happened over a range.'),
      from: isoDateSchema
        .optional()
        .describe('Start of the range, as a local ISO date or date-time. A date means the start of that day.'),
      to: isoDateSchema
        .optional()
        .describe('End of the range, as a local ISO date or date-time. A date means the end of that day.'),
      include_history: z.boolean().optional().describe('Include facts that used to be true. True by default.'),
    }),
  }),
  defineTool({
    name: 'forget',
    description:
      'Delete facts for good. Only when the user asks you to forget or delete something; for a fact that merely stopped being true, use mark_outdated.',
    inputSchema: z.object({ fact_ids: factIdsSchema }),
  }),
  defineTool({
    name: 'mark_outdated',
    description:
      'Mark facts as no longer true. They stay in memory as history. When a new fact takes their place, use remember with replaces_fact_ids instead.',
    inputSchema: z.object({
      fact_ids: factIdsSchema,
      reason: textSchema(3, 200).describe('Why they no longer hold, in a few words.'),
      no_longer_true_since: isoDateSchema
        .optional()
        .describe(
          'When they stopped being true, if the user said: a local ISO date or date-time. Left out, it means now.',
        ),
    }),
  }),
  defineTool({
    name: 'start_watching',
    description:
      'Watch the user show you a task, so that you can do it for them later. Pavu records their clicks, typing and words until they say "that\'s it", and saves a procedure. Say one short line first, call this, and end your turn. Not for doing the task, and not for questions.',
    inputSchema: z.object({ title: z.string().max(80).optional().describe('What the user called the task.') }),
  }),
  defineTool({
    name: 'save_procedure',
    description: 'After a task of several steps in an app has worked, save how you did it, for the next time.',
    inputSchema: z.object({
      title: textSchema(3, 80).describe('What the procedure gets done, such as "export a report as PDF".'),
      steps: textSchema(5, 1500).describe('Short numbered steps, with any trick that it took.'),
      app: z.string().max(60).optional().describe('The app it is done in.'),
    }),
  }),
];
