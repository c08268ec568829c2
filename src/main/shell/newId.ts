import { randomUUID } from 'node:crypto';

/** The prefix and a random UUID, as in "q_6f1c…". `length` shortens the UUID of an id that a brain has to repeat. */
export function newId(prefix: string, length?: number): string {
  return `${prefix}_${randomUUID().slice(0, length)}`;
}
