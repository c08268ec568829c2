/*
 * Shows the current caption in a bubble that is repositioned from frame to frame. An empty text
 * means that there is nothing to say and fades the inner paragraph, while the settings box fades
 * the holder around it, so either one is enough to hide the words.
 */
import { useCompanionState } from '@renderer/shared/companionStore';
import clsx from 'clsx';
import { useState } from 'react';
import { useFrameTransform, useOverlayPage, useOverlayView } from '../page/overlayHooks';
import { CaptionWithKeys } from './CaptionWithKeys';
import { captionTransform } from './placement';

function useCaptionText(): string {
  const areCaptionsEnabled = useCompanionState((state) => state.areCaptionsEnabled);
  const spokenText = useCompanionState((state) => state.captionText);
  const welcomeCaption = useOverlayView((view) => view.welcomeCaption);
  // The welcome caption wins over the spoken text, and switching captions off silences both.
  return (areCaptionsEnabled && (welcomeCaption || spokenText)) || '';
}

/** What Pavu is saying, beside the orb or under the portal. */
export function Caption() {
  const { orb, view, display } = useOverlayPage();
  const isSettingsBoxShown = useOverlayView((view) => view.isSettingsBoxShown);
  // The portal is read inside the callback, so each call sees the current one and not that of the
  // last render.
  const holderRef = useFrameTransform(() => captionTransform(orb.motion.position, view.getState().portal, display));
  const text = useCaptionText();

  // The bubble keeps its last words while it fades, instead of collapsing first.
  const [shownText, setShownText] = useState(text);
  // React renders again at once when state is set during render, and the comparison keeps that
  // from looping. When "Hello" gives way to an empty text, shownText remains "Hello".
  if (text && text !== shownText) setShownText(text);

  return (
    <div
      ref={holderRef}
      className={clsx('absolute top-0 left-0 transition-opacity duration-200', isSettingsBoxShown && 'opacity-0')}
    >
      <p
        className={clsx(
          'overlay-glass w-max max-w-90 rounded-2xl px-3.5 py-2 text-sm/[1.5] wrap-break-word transition-[opacity,translate,visibility] duration-300',
          !text && 'invisible translate-y-1 opacity-0',
        )}
      >
        <CaptionWithKeys text={shownText} />
      </p>
    </div>
  );
}
