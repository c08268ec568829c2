/*
 * Frames a Whisper session in a draggable card whose header is the drag handle. While the session
 * runs it shows the live body, and once the phase is "off" and a last session exists it shows the
 * end card. Collapsing and the choice of whisper on view are kept here, above both bodies.
 */
import { useCompanionState } from '@renderer/shared/companionStore';
import { AmbientBackground } from '@renderer/shared/decoration/AmbientBackground';
import { GripIcon } from '@renderer/shared/icons';
import { useState } from 'react';
import { EndCardBody } from './EndCardBody';
import { LiveBody } from './live/LiveBody';
import { EndCardTopRow, LiveTopRow } from './topRows';
import { usePanelPlacement } from './usePanelPlacement';

/** The floating card in which a session is run, and which turns into its write-up. */
export function WhisperPanel() {
  const whisper = useCompanionState((state) => state.whisper);
  const { panelRef, style, handleProps } = usePanelPlacement();
  const [isCollapsed, setIsCollapsed] = useState(false);
  const [viewIndex, setViewIndex] = usePager(whisper?.replies.length ?? 0);
  // This return has to stay below the hooks, which React needs called in the same order on each
  // render.
  if (!whisper) return null;

  const endedSession = whisper.phase === 'off' ? whisper.lastSession : null;
  // Collapsing unmounts the body, so state held inside it is lost, while viewIndex survives.
  const collapse = { isCollapsed, onToggle: () => setIsCollapsed(!isCollapsed) };
  const body = endedSession ? (
    <EndCardBody session={endedSession} />
  ) : (
    <LiveBody whisper={whisper} viewIndex={viewIndex} onView={setViewIndex} />
  );

  return (
    <div
      ref={panelRef}
      role="dialog"
      aria-label="Whisper"
      data-covers-orb
      className="whisper-frame pointer-events-auto absolute flex flex-col rounded-3xl text-[16px] motion-safe:animate-pavu-rise"
      style={style}
    >
      <div className="relative flex min-h-0 flex-col overflow-clip rounded-[23px]">
        <AmbientBackground />
        <header
          {...handleProps}
          className="relative flex h-13 shrink-0 cursor-grab touch-none items-center gap-2 px-3 active:cursor-grabbing"
        >
          <GripIcon className="text-pavu-text-tertiary/70" />
          {endedSession ? <EndCardTopRow collapse={collapse} /> : <LiveTopRow whisper={whisper} collapse={collapse} />}
        </header>
        {!isCollapsed && body}
      </div>
    </div>
  );
}

/** Which whisper is on view: the latest, whenever one arrives or is hidden. */
function usePager(replyCount: number): [number, (index: number) => void] {
  // With no replies the index is 0, not -1.
  const latest = { replyCount, index: Math.max(0, replyCount - 1) };
  const [pager, setPager] = useState(latest);
  // With index 0 on view out of 3, a fourth reply changes the count and moves the view to index 3.
  if (pager.replyCount !== replyCount) setPager(latest);
  // Storing the current count with the chosen index keeps the check above from undoing the choice.
  return [pager.index, (index) => setPager({ replyCount, index })];
}
