/*
 * Leads a new user through the setup steps, one view at a time, with shared navigation below. The
 * companion state determines the list of steps, whether the current one may be left and what its
 * button says. The position is held locally for an immediate response and sent out as an action at
 * each move, so that a later opening can resume there. Continuing from the last step completes the
 * onboarding instead of moving on.
 */
import type { CompanionState } from '@common/companion/companionState';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { Button } from '@renderer/shared/controls/Button';
import { AmbientBackground } from '@renderer/shared/decoration/AmbientBackground';
import { PavuWordmark } from '@renderer/shared/decoration/PavuMark';
import { marksUpTo, StepMarks } from '@renderer/shared/decoration/StepMarks';
import { useTimeout } from '@renderer/shared/hooks/useTimeout';
import { ArrowLeftIcon, ArrowRightIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { PermissionsStep } from '@renderer/shared/setup/PermissionsStep';
import { SignInStep } from '@renderer/shared/setup/SignInStep';
import clsx from 'clsx';
import { type ComponentType, useState } from 'react';
import { AbilitiesStep } from './abilities/AbilitiesStep';
import { MicCheckStep } from './micCheck/MicCheckStep';
import { type OnboardingStepId, onboardingStepIndex, onboardingStepsFor, stepAt } from './onboardingSteps';
import type { StepProps } from './stepProps';
import { BrainStep } from './steps/BrainStep';
import { TourIntroStep } from './steps/TourIntroStep';

/** Long enough to read the greeting. */
const signedInAdvanceDelayMs = 1400;

/**
 * The Record type makes a step id without a view a compile error.
 */
const stepViews: Record<OnboardingStepId, ComponentType<StepProps>> = {
  'sign-in': SignInStep,
  abilities: AbilitiesStep,
  permissions: PermissionsStep,
  brain: BrainStep,
  'mic-check': MicCheckStep,
  tour: TourIntroStep,
};

export function OnboardingApp() {
  const companionState = useCompanionStore((store) => store.companionState);
  // The wizard mounts once the state is there, which lets it take its starting position from the
  // saved step.
  return companionState && <Wizard companionState={companionState} />;
}

function Wizard({ companionState }: { companionState: CompanionState }) {
  const { steps, step, currentStepIndex, goTo } = useStepPosition(companionState);
  const isLast = currentStepIndex === steps.length - 1;
  const StepView = stepViews[step.id];
  // Shared by the footer button and the step's own onContinue. The canContinue check sits on the
  // footer button, not in here.
  const goOn = () => (isLast ? sendAction({ type: 'completeOnboarding', withTour: true }) : goTo(currentStepIndex + 1));

  // Keying the main area by step mounts each view afresh and replays its entrance. The div around
  // Back stays when the button is absent, so the step marks keep the middle column of the grid.
  return (
    <div className="relative isolate flex h-full flex-col overflow-clip">
      <AmbientBackground />
      <Header platform={companionState.platform} stepNumber={currentStepIndex + 1} stepCount={steps.length} />
      <main
        key={step.id}
        className="relative flex min-h-0 flex-1 items-center justify-center px-10 motion-safe:animate-pavu-rise"
      >
        <StepView
          companionState={companionState}
          onGoToPermissions={() => goTo(onboardingStepIndex(steps, 'permissions'))}
          onContinue={goOn}
        />
      </main>
      <footer className="relative grid h-20 shrink-0 grid-cols-[1fr_auto_1fr] items-center px-8">
        <div>
          {currentStepIndex > 0 && (
            <Button variant="ghost" onClick={() => goTo(currentStepIndex - 1)}>
              <ArrowLeftIcon /> Back
            </Button>
          )}
        </div>
        <StepMarks marks={marksUpTo(currentStepIndex, steps.length)} currentWidth={32} />
        <Button
          size={isLast ? 'lg' : 'md'}
          className="justify-self-end"
          disabled={!step.canContinue(companionState)}
          onClick={goOn}
        >
          {step.continueLabel(companionState)} <ArrowRightIcon />
        </Button>
      </footer>
    </div>
  );
}

/** Opens at the saved step, saves every move, and leaves the sign-in by itself once the user is signed in. */
function useStepPosition(state: CompanionState) {
  const steps = onboardingStepsFor(state);
  // The saved step may lie beyond the present list: with five steps, a saved 7 opens at index 4.
  // Later changes to the saved value do not move an open wizard.
  const [position, setPosition] = useState(Math.min(state.onboardingResumeStep, steps.length - 1));
  const step = stepAt(steps, position);
  // There is no range check here. Back is hidden at index 0 and goOn does not call this on the
  // last step, which keeps their moves within the list.
  const goTo = (next: number) => {
    setPosition(next);
    sendAction({ type: 'setOnboardingStep', step: next });
  };

  const isGreeting = step.id === 'sign-in' && state.account.isSignedIn;
  // Index 1 is the step after the sign-in as long as the sign-in comes first. Going back to it
  // while signed in starts the greeting's wait again.
  useTimeout(isGreeting, signedInAdvanceDelayMs, () => goTo(1));

  // The index is looked up from the step on show rather than taken from the stored position, so
  // number, marks and view agree. This needs stepAt to return an element of this same list.
  return { steps, step, currentStepIndex: steps.indexOf(step), goTo };
}

/** The window's own buttons lie at the left on macOS and at the right on Windows. */
function Header({ platform, stepNumber, stepCount }: { platform: string; stepNumber: number; stepCount: number }) {
  return (
    <header
      className={clsx(
        'window-drag relative flex h-14 shrink-0 items-center justify-between',
        platform === 'darwin' ? 'pr-8 pl-24' : 'pr-40 pl-8',
      )}
    >
      <PavuWordmark />
      <span aria-live="polite" className="font-medium text-[12px] text-pavu-text-tertiary tabular-nums">
        {`Step ${stepNumber} of ${stepCount}`}
      </span>
    </header>
  );
}
