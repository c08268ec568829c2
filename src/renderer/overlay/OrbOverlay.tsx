/*
 * Creates the overlay's page and stacks its surfaces over the display. One `OverlayPage` is made
 * from the init info and shared through context; the layers then choose what to show from two
 * sources, the page's own view and the companion state. The orb, its label holder and the caption
 * are hidden with CSS while the orb is away, so the orb and caption stay mounted, whereas the
 * conditional surfaces are mounted and unmounted.
 */
import type { OverlayInitInfo } from '@common/overlay/overlayEvent';
import { useCompanionState, useCompanionStore } from '@renderer/shared/companionStore';
import clsx from 'clsx';
import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/shallow';
import { CanvasLayer } from './canvas/CanvasLayer';
import { DaughterOrbs } from './daughters/DaughterOrbs';
import { OverlayDrawings } from './drawing/OverlayDrawings';
import { ActingFrame } from './notices/ActingFrame';
import { Caption } from './notices/Caption';
import { isRecordingPillShown, MeetingRecordingPill } from './notices/MeetingRecordingPill';
import { PointLabel } from './notices/PointLabel';
import { OrbAnchor } from './orb/OrbAnchor';
import { OverlayPageContext, useOverlayView } from './page/overlayHooks';
import { OverlayPage } from './page/overlayPage';
import { hasRoomAroundOrb } from './page/overlayView';
import { SettingsBox } from './settingsBox/SettingsBox';
import { TourLayer } from './tour/TourLayer';
import { WhisperSurfaces } from './whisper/WhisperSurfaces';

/** Waits for the display and for the first state, which together decide whether the orb makes its welcome. */
export function OverlayRoot() {
  const [overlayInitInfo, setOverlayInitInfo] = useState<OverlayInitInfo>();
  // Selects a boolean and not the state itself, so the root does not render again on every state
  // update.
  const hasState = useCompanionStore((store) => store.companionState !== null);
  // `void` makes the effect return undefined; React would otherwise take the promise for a cleanup
  // function. The empty dependency list ties the request to mounting.
  useEffect(() => void pavu.getOverlayInitInfo().then(setOverlayInitInfo), []);
  return overlayInitInfo && hasState && <OrbOverlay overlayInitInfo={overlayInitInfo} />;
}

function OrbOverlay({ overlayInitInfo }: { overlayInitInfo: OverlayInitInfo }) {
  // State with an initialiser keeps the same page for as long as this component is mounted. A
  // later change of `overlayInitInfo` would not build a new one.
  const [page] = useState(() => new OverlayPage(overlayInitInfo));

  // A parent's effect runs after its children's, so every surface is listening when the page reports ready.
  useEffect(() => page.start(), [page]);

  return (
    <OverlayPageContext value={page}>
      <Layers />
    </OverlayPageContext>
  );
}

/** From the bottom up. Only a surface that takes clicks turns pointer events back on. */
function Layers() {
  const isHome = useOverlayView((view) => view.isHome);
  // Decides over the recording pill and the whisper surfaces. Both sit outside the block that
  // `isHome` hides, so they do not depend on that flag here.
  const hasRoom = useOverlayView(hasRoomAroundOrb);
  // Null means no fade. A number, 0 included, sends the whole stack to opacity 0 over that many
  // milliseconds, and also unmounts the tour layer at once instead of fading it.
  const fadeOutDurationMs = useOverlayView((view) => view.fadeOutDurationMs);
  const pointLabel = useOverlayView((view) => view.pointLabel);
  const isActing = useCompanionState((state) => state.voiceState === 'acting');
  const areSparksEnabled = useCompanionState((state) => state.agents.isEnabled);
  const isTourActive = useCompanionState((state) => state.tour.isActive);
  // The shallow comparison keeps the earlier value while a new one is equal field by field, so a
  // rebuilt but unchanged recording causes no render.
  const recording = useCompanionState(useShallow((state) => state.meetings.recording));

  return (
    <div
      className="pointer-events-none fixed inset-0 overflow-clip"
      style={
        fadeOutDurationMs === null ? undefined : { opacity: 0, transition: `opacity ${fadeOutDurationMs}ms ease-in` }
      }
    >
      <CanvasLayer />
      <OverlayDrawings />
      {isHome && isActing && <ActingFrame />}
      <SettingsBox />
      {areSparksEnabled && <DaughterOrbs />}
      <div
        className={clsx(
          'absolute inset-0 transition-[opacity,visibility] duration-300',
          !isHome && 'invisible opacity-0',
        )}
      >
        <OrbAnchor />
        {pointLabel && <PointLabel text={pointLabel} />}
        <Caption />
      </div>
      {hasRoom && isRecordingPillShown(recording) && <MeetingRecordingPill recording={recording} />}
      {hasRoom && <WhisperSurfaces />}
      {isTourActive && isHome && fadeOutDurationMs === null && <TourLayer />}
    </div>
  );
}
