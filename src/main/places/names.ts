/** What a name is matched by: "Café Plans!" and "cafe plans" are both "cafeplans". */
export function normalizedName(text: string): string {
  return text
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, '');
}

/** A name without a letter or a digit, such as an emoji, is the same only as itself. */
export function isSameName(first: string, second: string): boolean {
  const key = normalizedName(first);
  return key ? key === normalizedName(second) : first.trim() === second.trim();
}
