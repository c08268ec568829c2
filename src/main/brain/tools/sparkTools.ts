/*
 * Declares the tools with which the brain starts a brief and answers, steers, stops, opens or
 * inspects sparks. Nothing runs here: an entry joins a name and a description to the Zod schema
 * that checks its arguments, and defineTool keeps the literal name for the types built on it.
 * SparkRequest is the matching request shape for the five tools that address a spark;
 * start_daily_brief takes no input and has no kind there.
 */
import { z } from 'zod';
import { noInputSchema, textSchema } from './sharedFields';
import { defineTool } from './toolDefinition';

/** What the five tools that talk to a spark ask of the sparks. Without `spark`, the most relevant one is meant. */
export type SparkRequest = { spark?: string } & (
  | { kind: 'reply'; text: string }
  | { kind: 'steer'; instruction: string }
  | { kind: 'stop' }
  | { kind: 'open'; file?: string; revealInFinder?: boolean }
  | { kind: 'details' }
);

/**
 * Free text that is not matched to a spark here, and an empty string passes. stop_spark has its
 * own required field instead, so a stop that names no spark is refused rather than aimed at the
 * most relevant one.
 */
const sparkReferenceSchema = z
  .string()
  .max(120)
  .optional()
  .describe(
    'Which spark: its id from <sparks>, words from what it works on, or "latest". Leave out for the most relevant one.',
  );

/**
 * Inputs are in snake_case and SparkRequest is in camelCase, so reveal_in_finder has to be mapped
 * to revealInFinder. The minimum lengths differ on purpose of use: "y" is a valid answer for
 * reply_to_spark (minimum 1) but too short an instruction for steer_spark (minimum 2).
 */
export const sparkTools = [
  defineTool({
    name: 'start_daily_brief',
    description:
      'Brief the user on their day, for "brief me", "what does my day look like", "catch me up" or "did I miss anything". A spark reads their connected Slack, calendar, mail and trackers. Not for one quick lookup: use the connected app\'s own tool for that.',
    isSparkTool: true,
    inputSchema: noInputSchema,
  }),
  defineTool({
    name: 'reply_to_spark',
    description:
      "Pass the user's answer to a spark that is waiting on them, as <sparks> shows. For one that has finished, use steer_spark.",
    isSparkTool: true,
    inputSchema: z.object({
      spark: sparkReferenceSchema,
      text: textSchema(1, 2000).describe("The user's answer in their own words, lightly cleaned up."),
    }),
  }),
  defineTool({
    name: 'steer_spark',
    description: 'Give a spark a new instruction. A spark that has finished picks its work up again.',
    isSparkTool: true,
    inputSchema: z.object({
      spark: sparkReferenceSchema,
      instruction: textSchema(2, 2000).describe('What it should change, add or do next.'),
    }),
  }),
  defineTool({
    name: 'stop_spark',
    description: 'Stop a running spark, or all of them. What it has made so far is kept.',
    isSparkTool: true,
    inputSchema: z.object({
      spark: textSchema(1, 120).describe('"all", a spark id from <sparks>, words from what it works on, or "latest".'),
    }),
  }),
  defineTool({
    name: 'open_spark_result',
    description: 'Open what a spark made, its main result or a file you name, or show it in Finder.',
    isSparkTool: true,
    inputSchema: z.object({
      spark: sparkReferenceSchema,
      file: z.string().max(200).optional().describe('Words from the name of the file. Leave out for the main result.'),
      reveal_in_finder: z.boolean().optional().describe('Show the file in Finder instead of opening it.'),
    }),
  }),
  defineTool({
    name: 'spark_details',
    description:
      'Everything about one spark beyond what <sparks> says: its task, its progress, its full result, its latest messages, its files and the start of its main file.',
    isSparkTool: true,
    inputSchema: z.object({ spark: sparkReferenceSchema }),
  }),
];
