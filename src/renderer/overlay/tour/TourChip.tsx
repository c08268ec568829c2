/*
 * Renders the tour's chip: progress marks, the cue for the current step, and buttons to skip the
 * step or end the tour. The cue comes from cueFor, is adapted to the platform's shortcut names and
 * is then drawn with key caps. While a step is being celebrated the chip turns green, shows a
 * check and hides Skip. The buttons only send commands, so the chip changes when a new tour state
 * is passed in.
 */
import { localizeShortcutPhrase } from '@common/companion/pushToTalkKeys';
import type { TourCommand, TourState, TourStepId } from '@common/onboarding/tourState';
import { useCompanionState } from '@renderer/shared/companionStore';
import { DrawnCheck } from '@renderer/shared/decoration/DrawnCheck';
import { marksUpTo, StepMarks } from '@renderer/shared/decoration/StepMarks';
import { CloseIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { type ComponentProps, useRef } from 'react';
import { CaptionWithKeys } from '../notices/CaptionWithKeys';
import { useMouseClaim } from '../page/overlayHooks';
import { cueFor } from './cueFor';

const buttonSlack = 2;

export function TourChip({ stepId, tour }: { stepId: TourStepId; tour: TourState }) {
  // Falls back to macOS key names when the store gives no platform.
  const platform = useCompanionState((state) => state.platform) ?? 'darwin';
  const isAsking =
    useCompanionState((state) => state.isPushToTalkShortcutPressed || state.voiceState === 'listening') ?? false;
  const isCelebrating = tour.stage === 'celebrating';
  // Step numbers start at 1 and mark indexes at 0. On step 3, index 2 is the current mark, and
  // celebrating sets it to "done" on a copy, since with() leaves the original array alone.
  const marks = marksUpTo(tour.stepNumber - 1, tour.stepCount);

  return (
    <div
      className={clsx(
        'overlay-glass flex h-10 items-center gap-3 whitespace-nowrap rounded-full pr-1.5 pl-4 motion-safe:animate-pavu-rise',
        isCelebrating ? 'border-pavu-success/60' : 'border-pavu-periwinkle/45',
      )}
    >
      <StepMarks marks={isCelebrating ? marks.with(tour.stepNumber - 1, 'done') : marks} currentWidth={16} />
      <p className={clsx('flex items-center gap-1.5 font-medium text-[13px]', isCelebrating && 'text-pavu-success')}>
        {isCelebrating && <DrawnCheck size={14} />}
        <span>
          <CaptionWithKeys text={localizeShortcutPhrase(cueFor(stepId, tour, isAsking), platform)} />
        </span>
      </p>
      <div className="flex">
        {!isCelebrating && (
          <CommandButton command="skip-step" className="px-2.5">
            Skip
          </CommandButton>
        )}
        <CommandButton command="end" aria-label="End tour" title="End tour" className="w-7">
          <CloseIcon />
        </CommandButton>
      </div>
    </div>
  );
}

/** Only the buttons take the mouse: clicks on the rest of the chip reach the app beneath. */
function CommandButton({ command, className, ...buttonProps }: ComponentProps<'button'> & { command: TourCommand }) {
  const buttonRef = useRef<HTMLButtonElement>(null);
  useMouseClaim(buttonRef, buttonSlack);
  // The spread comes last, so an onClick passed by a caller would replace the sending of the
  // command. className is taken out beforehand so that it is merged instead.
  return (
    <button
      ref={buttonRef}
      type="button"
      className={clsx(
        'pointer-events-auto grid h-7 place-items-center rounded-full font-medium text-[12px] text-pavu-text-secondary transition-colors hover:bg-white/10 hover:text-pavu-text-primary',
        className,
      )}
      onClick={() => sendAction({ type: 'tour', command })}
      {...buttonProps}
    />
  );
}
