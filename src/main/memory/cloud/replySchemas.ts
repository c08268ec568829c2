/*
 * Zod schemas that check the replies about memory from the cloud, built from the shared record
 * schemas. A list left out of a reply parses as empty and an absent profile as an empty string, so
 * that readers need no null checks. The counts have no such default, and parsing throws without
 * them.
 */
import { z } from 'zod';
import { episodeSchema, eventSchema, factSchema, procedureSchema, timeOrNull } from '../recordSchemas';

/**
 * The default stands in for a missing list, not for an explicit null, which fails the parse. The
 * profile below accepts both.
 */
export const factsReply = z.array(factSchema).default([]);
export const proceduresReply = z.array(procedureSchema).default([]);
export const episodesReply = z.array(episodeSchema).default([]);

const profile = z
  .string()
  .nullish()
  .transform((markdown) => markdown ?? '');
const contents = { profile, facts: factsReply, procedures: proceduresReply, episodes: episodesReply };

export const profileReply = z.object({ markdown: profile });
export const retirementReply = z.object({ count: z.number() });
export const importReply = z.object({ imported: z.number() });
export const dreamReply = z.object({ lastDreamAt: timeOrNull });
export const statsReply = z.object({ factCount: z.number(), procedureCount: z.number(), episodeCount: z.number() });
export const recallReply = z.object({ ...contents, formerFacts: factsReply });
export const overviewReply = z.object({ ...contents, lastDreamAt: timeOrNull });

/** In the order of the export file's keys. */
export const exportReply = z.object({
  exportedAt: z.number().default(() => Date.now()),
  profile,
  lastDreamAt: timeOrNull,
  facts: factsReply,
  procedures: proceduresReply,
  episodes: episodesReply,
  events: z.array(eventSchema).default([]),
});
