import { functionWords } from './redaction/ordinaryWords';
import { replaceToldPasswords } from './redaction/toldPasswords';
import { cutTo } from './text';

const redacted = '[redacted]';

// Pages and files pass through here, so no pattern may read far ahead and then fail, over and over.
const serviceKey = /\b(?:sk|pk|rk)[-_](?:live|test|ant|proj)?[-_]?[\w-]{16,}\b/g;
const accessToken = /\b(?:gh[opsru]_|github_pat_|glpat-|xox[abpr]-|AKIA|ASIA|AIza)[\w-]{12,}\b/g;
// Ordinary names begin like these: hf_hub_download, npm_config_registry, xapp-status-plugin.
const shortPrefixToken =
  /\b(?:(?:hf|npm)_[A-Za-z0-9]{20,}|xapp-(?=[\w-]{0,30}\d)[\w-]{16,}|SG\.[\w-]{16,}(?:\.[\w-]{16,})?)/g;
const jsonWebToken = /\beyJ(?:(?!-eyJ)[\w-]){7,}\.[\w-]{10,}\.[\w-]{10,}/g;
const privateKeyOrRest =
  /-----BEGIN [A-Z0-9 ]{0,30}PRIVATE KEY[A-Z ]{0,30}-----[\s\S]*?(?:(-----END [A-Z0-9 ]{0,30}PRIVATE KEY[A-Z ]{0,30}-----)|$)/g;
const cardLikeNumber = /\b(?:\d[ -]?){12,18}\d\b/g;
// Digits before a "?" or "#" are a port.
const passwordInAddress = /(:\/\/[^\s:/"]{0,128}:)(?!\d{1,5}[?#])[^\s/"]{1,256}@/g;

const secretName = '(?:pass(?:word|wd|code|phrase)|secret|token|(?:api|secret|access|private)[_-]?key|_pwd|_pass(?! ))';
const quoted = String.raw`"(?:[^"\\\n]|\\.){1,4096}"|'[^'\n]{1,4096}'`;
/** Also in JSON that is quoted inside JSON. */
const quotedMember = new RegExp(
  String.raw`(["'](?:[\w.-]{0,40}?${secretName}|pin|pwd)\\?["']\s{0,8}:\s{0,8})(?:${quoted}|\\"[^"\n]{1,4096}"|\d{4,})`,
  'gi',
);
/** DB_PASSWORD=…, ?access_token=…; after a colon may stand a description, which has neither quotes nor digits. */
const assignment = new RegExp(
  String.raw`\b\w{0,40}?${secretName}(?: {0,8}=(?![=>]) {0,8}|: {0,8}(?=["']|\S{0,60}\d))(?:(?!. )(?:${quoted})|\S{3,})`,
  'gi',
);
// "is" must be a word of its own ("token issue" states nothing) and may be followed by a colon.
const statedSecret =
  /\b(?:password|passwd|pwd|passcode|pin|secret|token|api[ _]?key)(?:\s+is\b(?!['’])(?:\s*[:=])?|\s*[:=])\s*\S+/gi;
/** These three have everyday meanings: "the secret is to keep stirring", "the pin is on the map". */
const everydayOpening = /^(?:[Pp]in|[Ss]ecret|[Tt]oken) is ([a-z]+)[.,!?]?$/;

const replacing =
  (pattern: RegExp, replacement = redacted) =>
  (text: string) =>
    text.replace(pattern, replacement);

const redactions = [
  replacing(serviceKey),
  replacing(accessToken),
  replacing(shortPrefixToken),
  replacing(jsonWebToken),
  (text: string) => text.replace(privateKeyOrRest, (matched, endMarker) => (endMarker ? redacted : matched)),
  replacing(cardLikeNumber),
  replacing(passwordInAddress, `$1${redacted}@`),
  replacing(quotedMember, `$1"${redacted}"`),
  (text: string) => replaceToldPasswords(text, redacted),
  replacing(assignment),
  (text: string) =>
    text.replace(statedSecret, (stated) =>
      functionWords.has(everydayOpening.exec(stated)?.[1] ?? '') ? stated : redacted,
    ),
];

/** The text with the common forms of keys, tokens, card numbers and stated passwords replaced by "[redacted]". */
export function redactSecrets(text: string): string {
  return redactions.reduce((remaining, redact) => redact(remaining), text);
}

/** The start of the text, redacted before it is cut: half a secret would no longer be recognized as one. */
export function redactedExcerpt(text: string, maximumLength: number): string {
  return cutTo(redactSecrets(text.trim()), maximumLength);
}
