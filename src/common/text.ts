/** One line: every run of white space becomes a single space, and the ends are trimmed. */
export function collapseWhitespace(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}

/** The start of the text, without the half of an emoji that a cut can leave: the brains' services refuse such a half. */
export function cutTo(text: string, maximumLength: number): string {
  return text.slice(0, maximumLength).replace(/\p{Surrogate}/gu, '');
}

/** At most `maximumLength` characters, the last being "…" when something was cut. */
export function truncate(text: string, maximumLength: number): string {
  return text.length > maximumLength ? `${cutTo(text, maximumLength - 1)}…` : text;
}

/** On one line, and truncated. */
export function shorten(text: string, maximumLength: number): string {
  return truncate(collapseWhitespace(text), maximumLength);
}

export function firstLine(text: string): string {
  return text.replace(/\n.*/s, '').trim();
}

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

export function uncapitalize(text: string): string {
  return text.charAt(0).toLowerCase() + text.slice(1);
}

/** "1 task", "3 tasks". */
export function countOf(count: number, singular: string, plural = `${singular}s`): string {
  return `${count} ${count === 1 ? singular : plural}`;
}

/** The words of a list that is written as running text. */
export function listedWords(list: string): string[] {
  return list.trim().split(/\s+/);
}

export function escapeRegExp(text: string): string {
  return text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
}

export function countWords(text: string): number {
  return text.match(/\S+/g)?.length ?? 0;
}

/** Up to the first period that white space follows. */
export function upToFirstPeriod(text: string): string {
  return text.replace(/(?<=\.)\s.*/s, '');
}
