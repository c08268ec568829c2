import { randomUUID } from 'node:crypto';

/** "q_" and a random UUID, or only its first `length` characters where people and brains have to read the id. */
export function newId(prefix: string, length?: number): string {
  return `${prefix}_${randomUUID().slice(0, length)}`;
}
