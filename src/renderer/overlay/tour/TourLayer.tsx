/*
 * Places the tour chip on the overlay and puts a glow around the element being explained.
 * TourLayer holds back a new step until it has been announced, and PlacedChip then works out the
 * position from the orb, the measured chip size, the coached element and a live spark. The coached
 * element is found in the DOM by its tour attribute and followed frame by frame.
 */
import { inflateRect, type Rect, roundRect } from '@common/geometry/rect';
import type { TourState, TourStepId } from '@common/onboarding/tourState';
import { liveAgentStatuses } from '@common/sparks/agentsState';
import { useCompanionState } from '@renderer/shared/companionStore';
import { rectStyle } from '@renderer/shared/dom/rectStyle';
import { tourAnchorAttribute } from '@renderer/shared/dom/tourAnchor';
import { useElementSize } from '@renderer/shared/hooks/useElementSize';
import { useEffect, useState } from 'react';
import { shallow } from 'zustand/shallow';
import { slotPositions } from '../daughters/daughterSlots';
import { useOverlayPage, useOverlayView } from '../page/overlayHooks';
import { clearOfDaughter, placeChip } from './chipPlacement';
import { TourChip } from './TourChip';

const glowMargin = 6;
/**
 * Stands in for the chip's size in the placement sums until the element has been measured.
 */
const initialChipSize = { width: 260, height: 40 };

/** Mounted for as long as a tour runs. The chip stays on a step until the next one's first words are heard. */
export function TourLayer() {
  const tour = useCompanionState((state) => state.tour);
  const [announced, setAnnounced] = useState<TourState>();
  // If the tour moves to "point" while "ask" is still the announced step, the old "ask" state
  // stays on show. When the tour ends both sides are undefined and therefore equal, which clears
  // the chip. Setting state during render is allowed here because the first check stops it from
  // repeating.
  if (tour !== announced && tour?.announcedStepId === tour?.stepId) setAnnounced(tour);
  return announced?.stepId && <PlacedChip stepId={announced.stepId} tour={announced} />;
}

function PlacedChip({ stepId, tour }: { stepId: TourStepId; tour: TourState }) {
  const { display } = useOverlayPage();
  const homePosition = useOverlayView((view) => view.homePosition);
  const isBoxSettled = useOverlayView((view) => view.isSettingsBoxSettled);
  const coachRect = useAnchorRect(isBoxSettled ? tour.coachAnchor : null);
  const [chipRef, chipSize] = useElementSize(initialChipSize);
  const hasLiveSpark = useCompanionState((state) =>
    state.agents.summaries.some(({ status }) => liveAgentStatuses.includes(status)),
  );
  // Asks for one slot however many sparks are live; with no slot the chip keeps the place found by
  // placeChip.
  const [daughter] = slotPositions(hasLiveSpark ? 1 : 0, homePosition, display);
  const place = placeChip(homePosition, display, chipSize, coachRect);
  const { x, y } = daughter ? clearOfDaughter(place, daughter, display, chipSize) : place;

  // The keys remount the glow for each anchor and the chip's content for each step and stage,
  // replaying their entrance. The outer div stays mounted, so its move can glide.
  return (
    <>
      {coachRect && <CoachGlow key={tour.coachAnchor} rect={inflateRect(coachRect, glowMargin)} />}
      <div
        ref={chipRef}
        role="status"
        aria-label={`Pavu tour, step ${tour.stepNumber} of ${tour.stepCount}`}
        className="absolute top-0 left-0 w-max duration-500 ease-out motion-safe:transition-transform"
        style={{ translate: `${Math.round(x)}px ${Math.round(y)}px` }}
      >
        <TourChip key={`${stepId}/${tour.stage}`} stepId={stepId} tour={tour} />
      </div>
    </>
  );
}

function CoachGlow({ rect }: { rect: Rect }) {
  return (
    <div
      className="absolute animate-pavu-fade-in rounded-2xl border-[1.5px] border-pavu-ink shadow-[0_0_22px_rgb(63_214_245/0.5),inset_0_0_16px_rgb(63_214_245/0.2)]"
      style={rectStyle(rect)}
    />
  );
}

function anchorRect(anchor: string): Rect | null {
  const box = document.querySelector(`[${tourAnchorAttribute}="${anchor}"]`)?.getBoundingClientRect();
  return box && box.width > 0 ? roundRect({ x: box.x, y: box.y, width: box.width, height: box.height }) : null;
}

/** Read on every frame, since the box can be dragged. */
function useAnchorRect(anchor: TourState['coachAnchor']): Rect | null {
  const page = useOverlayPage();
  const [rect, setRect] = useState<Rect | null>(null);
  useEffect(() => {
    if (!anchor) return;
    return page.onFrame(() => {
      const next = anchorRect(anchor);
      // Keeping the current object when the numbers match avoids a render on each frame.
      setRect((current) => (shallow(current, next) ? current : next));
    });
  }, [page, anchor]);
  // The state still holds the last rectangle after the anchor is cleared, so it is masked here.
  return anchor && rect;
}
