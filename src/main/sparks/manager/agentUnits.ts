import type { BrainUsage } from '@common/brain/brainUsage';
import type { AgentsConfig } from '@common/shell/cloudState';

const cacheReadWeight = 0.1;
const outputWeight = 5;

/** One number for all that a spark has used, in which an input token counts as 1. */
export function computeAgentUnits(
  usage: BrainUsage,
  prices: Pick<AgentsConfig, 'webSearchUnits' | 'webFetchUnits'>,
): number {
  const tokenUnits =
    usage.inputTokens +
    usage.cacheCreationInputTokens +
    cacheReadWeight * usage.cacheReadInputTokens +
    outputWeight * usage.outputTokens;
  const webUnits = usage.webSearchRequests * prices.webSearchUnits + usage.webFetchRequests * prices.webFetchUnits;
  return Math.round(tokenUnits + webUnits);
}
