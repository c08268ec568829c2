import { redactSecrets } from '@common/redactSecrets';

const loggedLength = 160;
/** Enough to hold any secret that begins in the logged part, without searching the megabytes of a written file. */
const searchedLength = 16_000;

/** The start of a command or of a tool's input. Secrets go before the cut, which would leave half of one unrecognized. */
export function logPreview(text: string): string {
  return redactSecrets(text.slice(0, searchedLength)).slice(0, loggedLength);
}

/** JSON's quotes would hide "password": "…" from the search for secrets, so the members are written without them. */
export function logPreviewOfInput(input: Record<string, unknown>): string {
  return logPreview(JSON.stringify(input).slice(0, searchedLength).replace(/\\n/g, ' ').replace(/\\?"/g, ''));
}
