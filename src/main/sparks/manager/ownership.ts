import { accountService } from '@main/shell/cloud/accountService';
import type { AgentRecord } from '../store/agentRecord';

export function signedInUserId(): string | null {
  return accountService.currentState.userId;
}

/**
 * Sparks stay on this computer when the account changes, but nothing of them is sent under the next account.
 * One becomes the next user's only if they set it going themselves.
 */
export function isLeftByAnotherUser({ ownerId }: Pick<AgentRecord, 'ownerId'>): boolean {
  return ownerId !== null && ownerId !== signedInUserId();
}
