/** The answer to a start that the user asked for. */
export interface StartOutcome {
  isStarted: boolean;
  /** What to tell the user. */
  message: string;
}
