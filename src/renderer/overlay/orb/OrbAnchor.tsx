/*
 * Puts the orb on the overlay and keeps it moving. What can change from frame to frame (position,
 * flight scale, opacity) is read from the page's orb and written to the elements directly, while
 * slower changes, such as the portal opening, come through the stores and render again.
 */
import { clamp01 } from '@common/numbers';
import { useCompanionState } from '@renderer/shared/companionStore';
import { prefersReducedMotion } from '@renderer/shared/hooks/useReducedMotion';
import { PavuOrb } from '@renderer/shared/orb/PavuOrb';
import { useEffect, useRef } from 'react';
import { useFrameTransform, useOverlayPage, useOverlayView } from '../page/overlayHooks';

const portalOrbScale = 1.6;

/** The orb and what is fixed to it, carried to wherever the orb's motion has it. */
export function OrbAnchor() {
  const { motion } = useOverlayPage().orb;
  const anchorRef = useFrameTransform(
    () => `translate(${motion.position.x}px, ${motion.position.y}px) scale(${motion.flightScale.toFixed(3)})`,
  );

  return (
    <div ref={anchorRef} data-orb className="absolute top-0 left-0">
      <OrbBody />
      <CelebrationRing />
    </div>
  );
}

function OrbBody() {
  const page = useOverlayPage();
  const isHome = useOverlayView((view) => view.isHome);
  // Turns false as soon as the portal starts to close, so the orb shrinks back during the closing
  // and not after it.
  const isInPortal = useOverlayView((view) => view.portal !== null && view.portal.phase !== 'closing');
  const fadeRef = useRef<HTMLDivElement>(null);

  useEffect(
    () =>
      page.onFrame(() => {
        const style = fadeRef.current?.style;
        const opacity = String(clamp01(page.orb.orbOpacity));
        // Style values read back as strings, hence the String above; comparing first skips the
        // write while the opacity stands still.
        if (style && style.opacity !== opacity) style.opacity = opacity;
      }),
    [page],
  );

  // The portal's scale has its own element inside the anchor, so it multiplies with the flight
  // scale: 0.5 in flight and 1.6 in the portal give 0.8.
  return (
    <div ref={fadeRef} className="absolute -translate-1/2">
      <div className="transition-[scale] duration-700 ease-out" style={{ scale: isInPortal ? portalOrbScale : 1 }}>
        <PavuOrb inputs={page.orb.look} isPaused={!isHome} />
      </div>
    </div>
  );
}

/** The orb swells and sheds a ring for each step of the tour that the user completes. */
function CelebrationRing() {
  const { orb } = useOverlayPage();
  // Holds the step's number and not just a flag, so that a second celebrated step reruns the
  // effect and, through the key, restarts the ring's animation.
  const celebratedStep =
    useCompanionState(({ tour }) => (tour.isActive && tour.stage === 'celebrating' ? tour.stepNumber : null)) ?? null;

  useEffect(() => {
    if (celebratedStep !== null && !prefersReducedMotion()) orb.pulse();
  }, [celebratedStep, orb]);

  if (celebratedStep === null) return null;
  return (
    <div
      key={celebratedStep}
      className="absolute size-16 -translate-1/2 rounded-full border-2 border-pavu-ink opacity-0 shadow-[0_0_18px_var(--color-pavu-indigo)] motion-safe:animate-[celebration-ring_1.1s_ease-out]"
    />
  );
}
