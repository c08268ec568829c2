import { cutTo } from './text';

const serviceKey = /\b(?:sk|pk|rk)[-_](?:live|test|ant|proj)?[-_]?[\w-]{16,}\b/g;
const accessToken = /\b(?:ghp_|gho_|ghs_|github_pat_|xox[abpr]-|AKIA|ASIA)[\w-]{12,}\b/g;
const jsonWebToken = /\beyJ[\w-]{7,}\.[\w-]{10,}\.[\w-]{10,}/g;
const privateKey = /-----BEGIN [A-Z0-9 ]*PRIVATE KEY[A-Z ]*-----[\s\S]*?-----END [A-Z0-9 ]*PRIVATE KEY[A-Z ]*-----/g;
const cardLikeNumber = /\b(?:\d[ -]?){12,18}\d\b/g;
// "is" must be a word of its own ("token issue" states nothing) and may be followed by a colon.
const statedSecret =
  /\b(?:password|passwd|pwd|passcode|pin|secret|token|api[ _]?key)(?:\s+is\b(?!['’])(?:\s*[:=])?|\s*[:=])\s*\S+/gi;

const secretPatterns = [serviceKey, accessToken, jsonWebToken, privateKey, cardLikeNumber, statedSecret];

/** The text with every key, token, card number and stated password replaced by "[redacted]". */
export function redactSecrets(text: string): string {
  return secretPatterns.reduce((redacted, pattern) => redacted.replace(pattern, '[redacted]'), text);
}

/** The start of the text, redacted before it is cut: half a secret would no longer be recognized as one. */
export function redactedExcerpt(text: string, maximumLength: number): string {
  return cutTo(redactSecrets(text.trim()), maximumLength);
}
