/*
 * Pushes a companion state to the open windows of the listed pages; the audio page is not among
 * them.
 */
import type { CompanionState } from '@common/companion/companionState';
import { pushToPages } from './rendererPage';

const pagesShowingState = ['onboarding', 'memory', 'consent', 'permissionGuide', 'overlay'] as const;

export function broadcastCompanionState(state: CompanionState): void {
  for (const page of pagesShowingState) pushToPages(page, 'onCompanionState', state);
}
