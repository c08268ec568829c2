import { textOrNull } from '@common/fieldSchemas';
import type { MemoryEpisode, MemoryFact, MemoryProcedure } from '@common/memory/memoryRecords';
import { z } from 'zod';
import type { MemoryEvent } from './memoryStore';

export const timeOrNull = z.number().nullable().default(null);

export const factSchema = z.object({
  id: z.string(),
  statement: z.string(),
  category: z.string(),
  validFrom: z.number(),
  validTo: timeOrNull,
  retiredReason: textOrNull,
  salience: z.number(),
  createdAt: z.number(),
}) satisfies z.ZodType<MemoryFact>;

export const procedureSchema = z.object({
  id: z.string(),
  title: z.string(),
  steps: z.string(),
  appName: textOrNull,
  updatedAt: z.number(),
}) satisfies z.ZodType<MemoryProcedure>;

export const episodeSchema = z.object({
  id: z.string(),
  occurredAt: z.number(),
  appName: textOrNull,
  userText: z.string(),
  pavuText: z.string(),
  toolsUsed: z.array(z.string()).default([]),
}) satisfies z.ZodType<MemoryEpisode>;

export const eventSchema = z.object({
  id: z.string(),
  kind: z.string(),
  payload: z.unknown().default(null),
  deviceName: z.string().catch(''),
  createdAt: z.number(),
}) satisfies z.ZodType<MemoryEvent>;
