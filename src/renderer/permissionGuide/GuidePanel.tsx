/*
 * Shows one step of the permission guide as a card: a request with its buttons or, once the phase
 * is `granted`, a short thanks. What appears is worked out from the `step` and `companionState`
 * props, and the components here keep no state of their own. Close and the main button only send
 * an action, so the card changes when new props arrive and not at the press itself.
 */
import type { CompanionState } from '@common/companion/companionState';
import {
  type GuidedPermission,
  guidedPermissionsFor,
  isPermissionGranted,
} from '@common/onboarding/permissionGuideState';
import { Button } from '@renderer/shared/controls/Button';
import { DrawnCheck } from '@renderer/shared/decoration/DrawnCheck';
import { PavuMark } from '@renderer/shared/decoration/PavuMark';
import { type StepMark, StepMarks } from '@renderer/shared/decoration/StepMarks';
import { CloseIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { RelaunchButton } from '@renderer/shared/setup/RelaunchButton';
import { GuideCard } from './GuideCard';
import { grantedWords, wordsFor } from './guideWords';

interface GuidePanelProps {
  step: GuidedPermission;
  companionState: CompanionState;
}

export function GuidePanel({ step, companionState }: GuidePanelProps) {
  // `phase` picks Thanks for `granted` alone; any other phase, `needs-relaunch` included, goes to
  // Request. `isSequence` decides only whether the dots are there.
  const { phase, isSequence } = companionState.permissionGuide;
  // The live region stays mounted while its content swaps between Request and Thanks, which is
  // what lets a screen reader announce the change.
  return (
    <GuideCard className="top-1 flex flex-col items-center gap-4 px-8 py-6">
      <span className="absolute top-4.5 left-5 flex">
        <PavuMark size={18} />
      </span>
      <button
        type="button"
        aria-label="Close"
        className="absolute top-3.5 right-3.5 grid size-7 place-items-center rounded-full bg-white/7 text-pavu-text-secondary transition-colors hover:bg-white/14 hover:text-pavu-text-primary"
        onClick={() => sendAction({ type: 'closePermissionGuide' })}
      >
        <CloseIcon size={13} />
      </button>
      {isSequence && <StepDots step={step} companionState={companionState} />}
      <div aria-live="polite">
        {phase === 'granted' ? <Thanks step={step} /> : <Request step={step} companionState={companionState} />}
      </div>
    </GuideCard>
  );
}

function Request({ step, companionState }: GuidePanelProps) {
  const { permissionGuide } = companionState;
  // Only the words differ by phase: whether the button reads "Allow", "Open again" or "Quit &
  // reopen", it sends the same `permissionGuideProceed`.
  const { title, subtitle, button } = wordsFor(step, permissionGuide, companionState);
  // A running process may never be told that screen recording is on, so the way forward cannot wait for that.
  const canReopen = step === 'screen-recording' && permissionGuide.phase === 'waiting';
  // The second button is for `waiting` only. In `needs-relaunch` the main button already reads
  // "Quit & reopen".
  return (
    <div className="flex flex-col items-center text-center">
      <h1 className="font-semibold text-[22px] leading-7 tracking-tight">{title}</h1>
      <p className="mt-1.5 max-w-[400px] text-balance text-[14px] text-pavu-text-secondary leading-5">{subtitle}</p>
      <div className="mt-4 flex gap-2.5 *:min-w-40">
        <Button size="lg" onClick={() => sendAction({ type: 'permissionGuideProceed' })}>
          {button}
        </Button>
        {canReopen && <RelaunchButton variant="secondary" />}
      </div>
    </div>
  );
}

function Thanks({ step }: { step: GuidedPermission }) {
  return (
    <div className="flex items-center gap-5 py-5">
      <GrantedCheck />
      <div>
        <h1 className="font-semibold text-[22px] leading-7 tracking-tight">{grantedWords[step]}</h1>
        <p className="mt-0.5 text-[14px] text-pavu-text-secondary">Thanks. On to the next one…</p>
      </div>
    </div>
  );
}

function GrantedCheck() {
  return (
    <span className="relative grid size-12 place-items-center rounded-full bg-pavu-success text-pavu-void">
      <span className="absolute inset-0 rounded-full border border-pavu-success motion-safe:animate-ping" />
      <DrawnCheck size={26} />
    </span>
  );
}

function StepDots({ step, companionState }: GuidePanelProps) {
  // The current step is tested first, so it stays `current` even when its permission is already
  // granted. The others go by grant and not by position, so a later step that is granted shows as
  // `done`.
  const marks = guidedPermissionsFor(companionState.platform).map((permission): StepMark => {
    if (permission === step) return 'current';
    return isPermissionGranted(permission, companionState) ? 'done' : 'ahead';
  });
  // Both widths are equal, so here the current mark stands out by its colour and not by its
  // length.
  return <StepMarks marks={marks} width={28} currentWidth={28} />;
}
