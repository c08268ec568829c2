/*
 * Prepares what is about to be stored or asked of memory. Texts go through redaction and in most
 * cases a length limit, times and limits are clamped, and an item kind is checked at run time. The
 * functions keep no state: they return a cleaned value or throw.
 */
import {
  type MemoryItemKind,
  maximumProfileLength,
  maximumTimelineEpisodes,
  memoryItemKinds,
} from '@common/memory/memoryRecords';
import { clamp, isFiniteNumber } from '@common/numbers';
import { redactedExcerpt, redactSecrets } from '@common/redactSecrets';
import type { NewEpisode, NewProcedure } from './memoryStore';

const maximumReasonLength = 200;
const maximumUserTextLength = 800;
const maximumPavuTextLength = 1200;

export class SecretRefusedError extends Error {
  override readonly name = 'SecretRefusedError';

  constructor() {
    super("That looks like a password or secret, so Pavu won't store it.");
  }
}

/** A fact with its secret blanked out would say nothing, so it is refused where other texts are redacted. */
export function cleanStatement(statement: string): string {
  // Compares the redacted text with the merely trimmed one, so any difference counts as a secret.
  // This relies on redaction leaving ordinary text unchanged apart from its ends.
  if (cleanText(statement) !== statement.trim()) throw new SecretRefusedError();
  return statement.trim();
}

export function cleanReason(reason: string): string {
  // A reason with nothing left after redaction still gets a wording.
  return redactedExcerpt(reason, maximumReasonLength) || 'no longer true';
}

export function cleanProcedure({ title, steps, appName }: NewProcedure): NewProcedure {
  return { title: cleanText(title), steps: cleanText(steps), appName };
}

export function cleanEpisode({ appName, userText, pavuText, toolsUsed }: NewEpisode): NewEpisode {
  return {
    appName,
    userText: redactedExcerpt(userText, maximumUserTextLength),
    pavuText: redactedExcerpt(pavuText, maximumPavuTextLength),
    // An entry can quote what Pavu typed.
    toolsUsed: toolsUsed.map(redactSecrets),
  };
}

export function cleanProfile(markdown: string): string {
  return redactedExcerpt(markdown, maximumProfileLength);
}

export function clampToPast(timestampMs: number | undefined, now: number): number {
  // With now at 1000, 1500 gives 1000, 999.7 gives 999, and a missing time gives 1000.
  return isFiniteNumber(timestampMs) ? Math.min(Math.floor(timestampMs), now) : now;
}

export function clampTimelineLimit(limit: number): number {
  return clamp(Math.trunc(limit), 1, maximumTimelineEpisodes);
}

export function isSameTitle(first: string, second: string): boolean {
  return first.toLowerCase() === second.toLowerCase();
}

export function requireItemKind(kind: MemoryItemKind): void {
  // The type alone does not protect against a value that arrives unchecked at run time.
  if (!memoryItemKinds.includes(kind)) throw new Error("That isn't a kind of memory.");
}

function cleanText(text: string): string {
  // Infinity turns off the length cut, so only redaction can change the content.
  return redactedExcerpt(text, Infinity);
}
