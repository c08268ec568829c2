/*
 * Zod schemas that check untyped data and turn it into the records of memory, filling in some
 * absent fields on the way. The satisfies clauses tie them to the record types, so a schema whose
 * output no longer fits its type fails to compile.
 */
import { textOrNull } from '@common/fieldSchemas';
import type { MemoryEpisode, MemoryFact, MemoryProcedure } from '@common/memory/memoryRecords';
import { z } from 'zod';
import type { MemoryEvent } from './memoryStore';

/** Milliseconds since the epoch, as far as a date can hold them. */
const time = z.number().refine((timeMs) => !Number.isNaN(new Date(timeMs).getTime()));
/**
 * An absent time becomes null, but one that is present and invalid still fails the record.
 */
export const timeOrNull = time.nullable().default(null);

export const factSchema = z.object({
  id: z.string(),
  statement: z.string(),
  category: z.string(),
  validFrom: time,
  validTo: timeOrNull,
  retiredReason: textOrNull,
  salience: z.number(),
  createdAt: time,
}) satisfies z.ZodType<MemoryFact>;

export const procedureSchema = z.object({
  id: z.string(),
  title: z.string(),
  steps: z.string(),
  appName: textOrNull,
  updatedAt: time,
}) satisfies z.ZodType<MemoryProcedure>;

export const episodeSchema = z.object({
  id: z.string(),
  occurredAt: time,
  appName: textOrNull,
  userText: z.string(),
  pavuText: z.string(),
  toolsUsed: z.array(z.string()).default([]),
}) satisfies z.ZodType<MemoryEpisode>;

/**
 * More lenient than the others: an absent payload becomes null, and a missing or malformed device
 * name becomes empty instead of costing the whole event.
 */
export const eventSchema = z.object({
  id: z.string(),
  kind: z.string(),
  payload: z.unknown().default(null),
  deviceName: z.string().catch(''),
  createdAt: time,
}) satisfies z.ZodType<MemoryEvent>;
