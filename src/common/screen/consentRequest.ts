/** What is about to go out, as far as it could be read off the screen. */
export interface OutwardDetails {
  app: string | null;
  to: string | null;
  message: string | null;
}

/** The question that the consent card shows. */
export interface ConsentRequest {
  requestId: number;
  summary: string;
  /** Acting on the computer, or sending something to other people. */
  kind: 'act' | 'outward';
  details?: OutwardDetails;
}

/** An answer covers this one request, or the rest of the turn. */
export const consentScopes = ['one', 'turn'] as const;
export type ConsentScope = (typeof consentScopes)[number];
