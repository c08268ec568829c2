/*
 * Tells an outage from a refusal by the cloud, and words network errors for the user.
 */
import { CloudApiError, isNetworkError } from '@main/shell/cloud/cloudErrors';

const firstServerErrorStatus = 500;

export function isOutage(error: unknown): boolean {
  return isNetworkError(error) || (error instanceof CloudApiError && error.status >= firstServerErrorStatus);
}

export function unreachableError(action: string, cause?: unknown): Error {
  return new Error(`Couldn't reach Pavu Cloud to ${action}. Check your connection and try again.`, { cause });
}

/**
 * Server errors pass through unchanged, although isOutage counts them too.
 */
export function describeCloudFailure(error: unknown, action: string): unknown {
  return isNetworkError(error) ? unreachableError(action, error) : error;
}
