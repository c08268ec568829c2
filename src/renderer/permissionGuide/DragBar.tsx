/*
 * Shows a card with the app's icon that the user drags into the permission list of System
 * Settings. The figure looks like an ordinary draggable element, but its drag start is cancelled
 * and passed over the preload bridge, which starts the real one. The permission step changes the
 * instruction and nothing else.
 */
import type { GuidedPermission } from '@common/onboarding/permissionGuideState';
import { ArrowRightIcon } from '@renderer/shared/icons';
import type { DragEvent } from 'react';
import appIcon from '../../../resources/icon.png';
import { GuideCard } from './GuideCard';

/** System Settings takes only a real file, which the main process has to drag. */
function handDragOver(event: DragEvent): void {
  // Cancels the browser's own drag, which would otherwise run alongside the one started on the
  // next line. This has to happen during the dragstart event itself; after it the browser's drag
  // is already under way.
  event.preventDefault();
  pavu.startAppDrag();
}

/**
 * Screen recording gets its own wording because its pane has two lists and the app belongs in the
 * first; any other step gets the general line. The image is set to not draggable, since browsers
 * let images be dragged by default and here the whole figure should be what moves.
 */
export function DragBar({ step }: { step: GuidedPermission }) {
  return (
    <GuideCard className="bottom-3 p-3">
      <p className="flex items-center gap-2.5 px-1.5 font-medium text-[13.5px]">
        <UpArrow />
        {step === 'screen-recording'
          ? 'Drag into "Screen & System Audio Recording", not the audio-only list.'
          : "I'm Pavu — drag me into the list above."}
      </p>
      <figure
        draggable
        title="Drag me into the list"
        className="mt-2.5 flex h-13 cursor-grab items-center gap-2.5 rounded-[14px] border border-pavu-border-strong bg-white/7 pr-4 pl-2 transition-colors hover:bg-white/11 active:cursor-grabbing"
        onDragStart={handDragOver}
      >
        <img src={appIcon} alt="Pavu" draggable={false} className="size-10" />
        <figcaption className="flex flex-1 items-baseline justify-between">
          <span className="font-semibold text-[15px]">Pavu</span>
          <span className="text-[12px] text-pavu-text-secondary">drag me</span>
        </figcaption>
      </figure>
    </GuideCard>
  );
}

/**
 * Turns the right-pointing icon a quarter turn anticlockwise so that it points up, to the list
 * above the card.
 */
function UpArrow() {
  return (
    <span className="grid size-6 shrink-0 place-items-center rounded-full bg-pavu-gradient text-white">
      <ArrowRightIcon size={13} className="-rotate-90" />
    </span>
  );
}
