export interface StartOutcome {
  isStarted: boolean;
  /** What to tell the user. */
  message: string;
}

export function withReason(text: string, reason?: string): string {
  return reason ? `${text} (${reason})` : text;
}
