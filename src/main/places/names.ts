/** In other scripts a mark makes another letter or vowel, and so another word. */
const accents = /(?<=^|[\p{Script=Latin}\p{Script=Greek}]|[^\p{L}\p{M}])\p{M}+/gu;
const punctuation = /[^\p{L}\p{M}\p{N}\p{Sc}+#♯♭]+/gu;
const digit = /\p{N}/u;

/**
 * What a name is matched by: "Café Plans!" and "cafe plans" are both "cafeplans". What tells names apart stays:
 * "C++" is not "C#", "B♭" is not "B", and "1.2" is neither "12" nor "1-2".
 */
export function normalizedName(text: string): string {
  const plain = text.normalize('NFKD').toLowerCase().replace(accents, '');
  return plain.replace(punctuation, (signs: string, index: number) => {
    const isBetweenDigits = digit.test(plain.charAt(index - 1)) && digit.test(plain.charAt(index + signs.length));
    if (!isBetweenDigits) return '';
    return signs === '.' ? '.' : '-';
  });
}

/** A name without a letter or a digit, such as an emoji, is the same only as itself. */
export function isSameName(first: string, second: string): boolean {
  const key = normalizedName(first);
  return key ? key === normalizedName(second) : first.trim() === second.trim();
}
