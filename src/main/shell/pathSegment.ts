/** A URL collapses "", "." and "..", which would name another route. */
export function isPathSegment(id: string): boolean {
  return id !== '' && id !== '.' && id !== '..';
}

/** Encodes an id as one segment of a URL's path. */
export function pathSegment(id: string): string {
  if (!isPathSegment(id)) throw new Error("That isn't a valid id.");
  return encodeURIComponent(id);
}
