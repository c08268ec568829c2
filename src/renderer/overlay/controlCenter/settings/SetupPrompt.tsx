/*
 * Shows the prompt for the setup gate. Its button sends openOnboarding and tracks nothing itself,
 * so the prompt stays until the page picks another view.
 */
import { Button } from '@renderer/shared/controls/Button';
import { ArrowRightIcon } from '@renderer/shared/icons';
import { HeroOrb } from '@renderer/shared/orb/HeroOrb';
import { sendAction } from '@renderer/shared/pavuBridge';

/**
 * Takes no props and still fits the page's gate table, since a component may ignore what it is
 * passed.
 */
export function SetupPrompt() {
  return (
    <div className="flex flex-col items-center text-center">
      <HeroOrb mood="resting" />
      <h1 className="mt-5 font-semibold text-[28px] tracking-tight">Finish setting up Pavu</h1>
      <p className="mt-1.5 text-[14px] text-pavu-text-secondary">
        A couple of quick steps and Pavu will be ready beside your cursor.
      </p>
      <Button size="lg" className="mt-6" onClick={() => sendAction({ type: 'openOnboarding' })}>
        Continue setup <ArrowRightIcon />
      </Button>
    </div>
  );
}
