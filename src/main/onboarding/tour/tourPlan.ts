import type { CompanionState } from '@common/companion/companionState';
import { isPortalAvailable, type TourStepId, tourStepOrder } from '@common/onboarding/tourState';

/** A step that is "off" is never mentioned; one with a "note" is passed over with a word on why. */
export function reasonToSkip(stepId: TourStepId, snapshot: CompanionState): 'off' | 'note' | null {
  const { isMemoryEnabled, agents } = snapshot;
  if (stepId === 'portal' && !isPortalAvailable(snapshot)) return 'off';
  if (stepId === 'memory' && !isMemoryEnabled) return 'note';
  if (stepId === 'spark' && (!agents.isEnabled || agents.brainSupport === 'none')) return 'off';
  return null;
}

export function planSteps(snapshot: CompanionState): TourStepId[] {
  return tourStepOrder.filter((stepId) => reasonToSkip(stepId, snapshot) !== 'off');
}
