/*
 * Defines the wizard's steps in order, each with its button label and its condition for going on.
 * Both are functions of the companion state, so they follow it as it changes. Callers filter the
 * list for the current state first and then look up a position in that result, since indexes shift
 * when the brain step is absent.
 */
import { apiKeyProviderForBrain } from '@common/brain/brainState';
import type { CompanionState } from '@common/companion/companionState';
import { isLocalModeAllowed } from '@common/shell/cloudState';

export type OnboardingStepId = 'sign-in' | 'abilities' | 'permissions' | 'brain' | 'mic-check' | 'tour';

export interface OnboardingStep {
  id: OnboardingStepId;
  continueLabel(state: CompanionState): string;
  canContinue(state: CompanionState): boolean;
}

const always = () => true;
const plainContinue = () => 'Continue';
const isSignedIn = ({ account }: CompanionState) => account.isSignedIn;

/**
 * A null provider means that the brain needs no key; any other needs its own provider's key to be
 * set.
 */
function hasChosenBrain({ brain }: CompanionState): boolean {
  const provider = apiKeyProviderForBrain[brain.preferredBrainId];
  return provider === null || brain.apiKeys[provider].isSet;
}

/**
 * Changes the label only: the step can be passed without a check.
 */
function micCheckLabel({ micCheck, meetings }: CompanionState): string {
  return micCheck.phase === 'heard' || meetings.voiceProfile?.isEnrolled ? 'Continue' : 'Skip for now';
}

const signInStep: OnboardingStep = { id: 'sign-in', continueLabel: plainContinue, canContinue: isSignedIn };

/**
 * Array order is the order shown. The tour asks for sign-in again, so signing out midway blocks
 * the finish.
 */
const onboardingSteps: readonly OnboardingStep[] = [
  signInStep,
  { id: 'abilities', continueLabel: plainContinue, canContinue: always },
  { id: 'permissions', continueLabel: plainContinue, canContinue: (state) => state.allPermissionsGranted },
  { id: 'brain', continueLabel: plainContinue, canContinue: hasChosenBrain },
  { id: 'mic-check', continueLabel: micCheckLabel, canContinue: always },
  { id: 'tour', continueLabel: () => 'Start the tour', canContinue: isSignedIn },
];

/** Without own keys there is no brain to choose. */
export function onboardingStepsFor({ cloud }: CompanionState): readonly OnboardingStep[] {
  return onboardingSteps.filter(({ id }) => id !== 'brain' || isLocalModeAllowed(cloud));
}

/**
 * Gives -1 for a step that was filtered out, such as 'brain' without own keys.
 */
export function onboardingStepIndex(steps: readonly OnboardingStep[], id: OnboardingStepId): number {
  return steps.findIndex((step) => step.id === id);
}

/** The list can shrink under a position, which then means its last step. */
export function stepAt(steps: readonly OnboardingStep[], position: number): OnboardingStep {
  // With five steps, position 9 becomes 4. An empty list or a negative position finds nothing and
  // falls back to sign-in.
  return steps[Math.min(position, steps.length - 1)] ?? signInStep;
}
