/*
 * Checks the two memory requests: a boolean switch and a bare `dreamNow`.
 */
import { z } from 'zod';
import { action } from './action';

export const memoryActionSchema = z.discriminatedUnion('type', [
  action('setMemoryEnabled', { enabled: z.boolean() }),
  action('dreamNow'),
]);
export type MemoryAction = z.infer<typeof memoryActionSchema>;
