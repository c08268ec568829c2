import { z } from 'zod';
import { memoryItemKinds } from '../memory/memoryRecords';
import { action } from './action';

export const memoryActionSchema = z.discriminatedUnion('type', [
  action('setMemoryEnabled', { enabled: z.boolean() }),
  action('forgetMemoryItem', { kind: z.enum(memoryItemKinds), itemId: z.string() }),
  action('updateMemoryProfile', { markdown: z.string() }),
  action('dreamNow'),
]);
export type MemoryAction = z.infer<typeof memoryActionSchema>;
