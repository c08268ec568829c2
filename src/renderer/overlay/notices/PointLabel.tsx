/*
 * Draws a one-line label that keeps its place by the orb as the orb moves.
 */
import { useFrameTransform, useOverlayPage } from '../page/overlayHooks';
import { pointLabelTransform } from './placement';

/** Names what the orb points at. */
export function PointLabel({ text }: { text: string }) {
  const { orb, display } = useOverlayPage();
  // The position is read inside the callback, so the label can follow without a new render.
  const holderRef = useFrameTransform(() => pointLabelTransform(orb.motion.position, display));

  return (
    <div ref={holderRef} className="absolute top-0 left-0">
      <p className="overlay-glass rounded-full px-3 py-1 text-[13px] font-medium whitespace-nowrap motion-safe:animate-pavu-rise">
        {text}
      </p>
    </div>
  );
}
