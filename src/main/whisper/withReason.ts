/**
 * Appends the reason in parentheses; an empty reason counts as none.
 */
export function withReason(text: string, reason?: string): string {
  return reason ? `${text} (${reason})` : text;
}
