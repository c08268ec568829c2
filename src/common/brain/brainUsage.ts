/**
 * Counts the tokens and web requests that a brain used; `emptyUsage` returns a new zeroed object
 * on each call, so totals are not shared.
 */
export type BrainUsage = {
  inputTokens: number;
  outputTokens: number;
  cacheCreationInputTokens: number;
  cacheReadInputTokens: number;
  webSearchRequests: number;
  webFetchRequests: number;
};

export function emptyUsage(): BrainUsage {
  return {
    inputTokens: 0,
    outputTokens: 0,
    cacheCreationInputTokens: 0,
    cacheReadInputTokens: 0,
    webSearchRequests: 0,
    webFetchRequests: 0,
  };
}
