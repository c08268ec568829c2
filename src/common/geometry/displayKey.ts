import type { Rect } from './rect';

/** A display's name, the same in the main process and in every page. */
export function displayKeyFor({ x, y, width, height }: Rect): string {
  return [x, y, width, height].join(',');
}
