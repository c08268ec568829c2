import type { CompanionState } from '../companion/companionState';

/** A cached configuration counts, so a signed-in user who is offline stays on cloud memory. */
export function isUsingCloudMemory({ account, cloud }: CompanionState): boolean {
  return account.isSignedIn && cloud.hasConfig;
}
