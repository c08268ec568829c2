import { redactedExcerpt } from '@common/redactSecrets';

const loggedLength = 160;
/** Enough to hold any secret that begins in the logged part, without searching the megabytes of a written file. */
const searchedLength = 16_000;

/** The start of a command or of a tool's input. */
export function logPreview(text: string): string {
  return redactedExcerpt(text.slice(0, searchedLength), loggedLength);
}

/** JSON's quotes would hide "password": "…" from the search for secrets, so the members are written without them. */
export function logPreviewOfInput(input: Record<string, unknown>): string {
  return logPreview(JSON.stringify(input).slice(0, searchedLength).replace(/\\n/g, ' ').replace(/\\?"/g, ''));
}
