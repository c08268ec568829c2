import { adoptLostFocus } from '@renderer/shared/dom/focus';
import { rectStyle } from '@renderer/shared/dom/rectStyle';
import { useEscape } from '@renderer/shared/hooks/useEscape';
import { useSubscription } from '@renderer/shared/hooks/useSubscription';
import { sendOverlayAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { Activity, useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { SettingsBoxContent } from '../controlCenter/SettingsBoxContent';
import { useOverlayPage, useOverlayView } from '../page/overlayHooks';
import { keepTabInside } from './boxFocus';
import { settingsBoxCornerRadius } from './boxMetrics';
import { CellDivisionRenderer } from './division/cellDivisionRenderer';
import { SettingsBoxController } from './settingsBoxController';
import { useBoxDrag } from './useBoxDrag';

/** The panel that divides out of the orb and holds the control center. */
export function SettingsBox() {
  const page = useOverlayPage();
  const layerRef = useRef<HTMLDivElement>(null);
  const canvasRef = useRef<HTMLCanvasElement>(null);
  const dialogRef = useRef<HTMLDivElement>(null);
  const [box] = useState(
    () => new SettingsBoxController(page, () => canvasRef.current && new CellDivisionRenderer(canvasRef.current)),
  );
  const { boxRect, hasDivision, isBackgroundVisible, ...content } = useStore(box.view);
  const isShown = useOverlayView((view) => view.isSettingsBoxShown);
  const dragHandlers = useBoxDrag(box, layerRef);
  const hasBackground = isBackgroundVisible || !hasDivision;

  useSubscription(pavu.onOverlayEvent, (event) => box.handleEvent(event));
  useEscape(() => {
    if (box.isTargetOpen) sendOverlayAction({ type: 'closeSettingsBox' });
  });

  useEffect(() => {
    // Ahead of the orb's own listener, so that the orb and the mother trade places within one frame.
    const stopFrames = page.onFrame((frameTimeMs) => box.step(frameTimeMs));
    return () => {
      stopFrames();
      box.dispose();
    };
  }, [page, box]);

  // The box is inert while it opens, and a view that wants the focus for a field of its own has taken it by now.
  useEffect(() => {
    if (content.isContentVisible) adoptLostFocus(dialogRef.current);
  }, [content.isContentVisible]);

  return (
    <div ref={layerRef} className="absolute top-0 left-0">
      <canvas ref={canvasRef} hidden={!isShown} className="absolute max-w-none" />
      {boxRect && (
        <div
          ref={dialogRef}
          role="dialog"
          aria-label="Control center"
          inert={!content.isContentVisible}
          tabIndex={-1}
          onKeyDown={keepTabInside}
          {...dragHandlers}
          className={clsx(
            'absolute overflow-clip outline-none',
            content.isContentVisible && 'pointer-events-auto',
            !isShown && 'invisible opacity-0',
            !hasDivision && 'starting:opacity-0 bg-pavu-void transition-[opacity,visibility] duration-180',
          )}
          style={{ ...rectStyle(boxRect), borderRadius: settingsBoxCornerRadius }}
        >
          {/* Folded away, the content keeps its state while its timers, listeners and animations stop. */}
          <Activity mode={isShown ? 'visible' : 'hidden'}>
            <SettingsBoxContent {...content} isBackgroundVisible={hasBackground} />
          </Activity>
          <div className={clsx('settings-box-rim', !hasBackground && 'opacity-0')} />
        </div>
      )}
    </div>
  );
}
