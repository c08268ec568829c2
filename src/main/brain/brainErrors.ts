/*
 * Turns the ways a brain can fail into one error type that carries a problem code, a sentence to
 * speak, an optional notice for the settings and a detail for the log. The two factories look the
 * problem up in their own table of lines, one for the cloud and one for a user's key. A problem
 * without an entry is spoken as unreachable but keeps its code, so callers can still tell it
 * apart.
 */
import { apiKeyProviderLabels } from '@common/brain/brainState';
import type { ApiKeyProvider } from '@common/shell/apiKeys';

export type BrainProblem =
  | 'signed-out'
  | 'busy'
  | 'unreachable'
  | 'key-rejected'
  | 'no-credit'
  | 'rate-limited'
  | 'model-unavailable'
  | 'no-answer';

type Lines = { spoken: string; notice?: string };

/** A brain's failure. The message is a technical detail for the log and is never spoken. */
export class BrainError extends Error {
  override readonly name = 'BrainError';
  readonly spokenMessage: string;
  /** For the brain settings; null when there is nothing the user can change there. */
  readonly panelNotice: string | null;

  constructor(
    readonly problem: BrainProblem,
    lines: Lines,
    detail: string,
  ) {
    super(detail);
    this.spokenMessage = lines.spoken;
    // Lines without a notice, such as those for 'busy', become null here rather than undefined.
    this.panelNotice = lines.notice ?? null;
  }
}

function unreachableLines(who: string): Lines {
  return { spoken: `sorry, i couldn't reach ${who} just now. try again in a moment.` };
}

export function noAnswerError(): BrainError {
  const spoken = "sorry, i looked but didn't come up with an answer. try asking again.";
  return new BrainError('no-answer', { spoken }, 'The brain looked, and then said nothing');
}

export function cloudBrainError(problem: BrainProblem, detail: string): BrainError {
  // Only problems with wording of their own are listed. With 'rate-limited', for example, the
  // cloud brain says it couldn't be reached, while the error's problem stays 'rate-limited'.
  const lines: Partial<Record<BrainProblem, Lines>> = {
    'signed-out': {
      spoken: 'please sign in again from the menu bar so i can think.',
      notice: 'Sign in again to keep using Pavu.',
    },
    busy: { spoken: 'my brain is a little busy right now. try again in a moment.' },
  };
  return new BrainError(problem, lines[problem] ?? unreachableLines('my brain'), detail);
}

export function apiKeyBrainError(provider: ApiKeyProvider, problem: BrainProblem, detail: string): BrainError {
  const label = apiKeyProviderLabels[provider];
  // Spoken lines are written in lower case, so the label is lowered for them, while the panel
  // notices keep its original spelling.
  const spokenLabel = label.toLowerCase();
  const lines: Partial<Record<BrainProblem, Lines>> = {
    'key-rejected': {
      spoken: `your ${spokenLabel} key was rejected. check it in my settings in the menu bar.`,
      notice: `Your ${label} key was rejected. Replace it below.`,
    },
    'no-credit': {
      spoken: `your ${spokenLabel} account is out of credit. top it up, then ask me again.`,
      notice: `Your ${label} account is out of credit.`,
    },
    'rate-limited': { spoken: `your ${spokenLabel} account is rate limited right now. try again in a moment.` },
    'model-unavailable': {
      spoken: `that model isn't available with your ${spokenLabel} key. pick another one in my settings.`,
      notice: `Your ${label} key can't use that model. Clear the model override or pick another.`,
    },
    busy: { spoken: `${spokenLabel} is busy right now. try again in a moment.` },
  };
  return new BrainError(problem, lines[problem] ?? unreachableLines(spokenLabel), detail);
}

/** What Pavu says about a failed turn, also when the connection dropped or stalled mid-answer. */
export function spokenMessageFor(error: unknown): string {
  // An error that is not a BrainError has no wording meant for the user, so its own message is
  // left out and the general unreachable line is spoken.
  return error instanceof BrainError ? error.spokenMessage : unreachableLines('my brain').spoken;
}

export const spokenHintForUnavailableBrain = {
  'signed-out': 'sign in from the menu bar to start using pavu.',
  'needs-key': "i don't have a brain yet. add your anthropic or openai api key in my settings in the menu bar.",
};
