/*
 * Renders the canvas for the small orbs, with the overflow pill and the tooltip above it. A
 * `DaughterLayer` does the work outside React: it steps the row and draws on each frame, and its
 * `view` store causes a render here only when the pill count or the hover changes.
 */
import clsx from 'clsx';
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useFrameTransform, useOverlayPage, useOverlayView } from '../page/overlayHooks';
import { hasRoomAroundOrb } from '../page/overlayView';
import { DaughterTooltip } from './DaughterTooltip';
import { DaughterLayer } from './daughterLayer';
import type { DaughterRow } from './daughterRow';

/** A small orb beside Pavu's for every spark that is at work. */
export function DaughterOrbs() {
  const page = useOverlayPage();
  // The initializer keeps one layer for the component's life; its row carries the animation state.
  const [layer] = useState(() => new DaughterLayer(page));
  const { pillCount, isHovered, lastHovered } = useStore(layer.view);
  const canvasRef = useRef<HTMLCanvasElement>(null);

  // `start` returns its own stop function, which becomes the effect's cleanup.
  useEffect(() => (canvasRef.current ? layer.start(canvasRef.current) : undefined), [layer]);

  return (
    <>
      <canvas ref={canvasRef} className="absolute top-0 left-0 max-w-none" />
      {pillCount > 0 && <OverflowPill row={layer.row} count={pillCount} />}
      {lastHovered && (
        <DaughterTooltip row={layer.row} target={lastHovered} pillCount={pillCount} isShown={isHovered} />
      )}
    </>
  );
}

function OverflowPill({ row, count }: { row: DaughterRow; count: number }) {
  const isVisible = useOverlayView(hasRoomAroundOrb);
  // The position is read from the row as a frame transform, so the pill can move without a React
  // render.
  const pillRef = useFrameTransform(() =>
    row.pill ? `translate(${row.pill.position.x}px, ${row.pill.position.y}px)` : 'scale(0)',
  );
  return (
    <div
      ref={pillRef}
      className={clsx(
        'overlay-glass absolute top-0 left-0 -translate-1/2 rounded-full px-2 font-semibold text-[11px] text-pavu-periwinkle tabular-nums leading-5 transition-[opacity,visibility] duration-200',
        !isVisible && 'invisible opacity-0',
      )}
    >
      +{count}
    </div>
  );
}
