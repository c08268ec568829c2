import type { CompanionState } from '@common/companion/companionState';

/** What the wizard hands to the step that it shows. */
export interface StepProps {
  companionState: CompanionState;
  onGoToPermissions(): void;
  onContinue(): void;
}
