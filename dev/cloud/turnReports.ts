/*
 * Takes batches of turn reports from the app and keeps them per user, in a map by turn id. A batch
 * is checked as a whole before anything is stored, so one bad report keeps out the rest.
 */
import { z } from 'zod';
import type { UserState } from './frame/cloudStore';
import { readBody, reply } from './frame/replies';
import type { RouteGroup } from './frame/routeGroup';

/**
 * Zero is allowed; fractions and negative numbers are not.
 */
const count = z.int().nonnegative();

const turnReport = z.strictObject({
  turnId: z.string().min(1),
  kind: z.enum(['action', 'question']),
  brain: z.enum(['cloud', 'anthropic-key', 'openai-key']),
  outcome: z.enum(['answered', 'silent', 'stopped', 'failed']),
  failure: z.string().optional(),
  rounds: count,
  inputTokens: count,
  cacheReadTokens: count,
  cacheWriteTokens: count,
  outputTokens: count,
  tools: z.array(z.string()),
  explainSteps: count,
  transcribeMs: count.optional(),
  contextMs: count.optional(),
  firstWordMs: count.optional(),
  firstAudioMs: count.optional(),
  totalMs: count,
  voiceFailure: z.string().optional(),
  appName: z.string().max(120).optional(),
  userText: z.string().max(800),
  pavuText: z.string().max(1200),
  toolCalls: z
    .array(z.strictObject({ name: z.string(), input: z.string(), result: z.string(), isError: z.boolean().optional() }))
    .max(40),
  leadInWords: count.optional(),
  userFlag: z.string().max(200).optional(),
  appVersion: z.string(),
});

/**
 * An empty batch is refused, as is one of more than 50.
 */
const batch = z.strictObject({ turns: z.array(turnReport).min(1).max(50) });

/** By turn id: a turn that the user flags is reported a second time. */
const turnReports: UserState<Map<string, z.infer<typeof turnReport>>> = {
  name: 'turn-reports',
  initial: () => new Map(),
};

export const turnReportRoutes: RouteGroup = ({ api, store }) => {
  api.post('/me/turns', async (context) => {
    const { turns } = await readBody(context, batch);
    // A later report replaces the earlier one completely; fields are not merged. `accepted` still
    // counts reports, so two with the same id in one batch give 2.
    for (const turn of turns) store.of(turnReports, context.var.user.id).set(turn.turnId, turn);
    return reply({ accepted: turns.length });
  });
};
