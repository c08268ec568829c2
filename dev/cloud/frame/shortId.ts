/*
 * Makes ids from a prefix, asking `newId` for length 8.
 */
import { newId } from '@main/shell/newId';

const shortIdLength = 8;

export function shortId(prefix: string): string {
  return newId(prefix, shortIdLength);
}
