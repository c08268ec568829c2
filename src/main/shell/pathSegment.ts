/** Encodes an id as one segment of a URL's path. A URL collapses "", "." and "..", which would name another route. */
export function pathSegment(id: string): string {
  if (id === '' || id === '.' || id === '..') throw new Error("That isn't a valid id.");
  return encodeURIComponent(id);
}
