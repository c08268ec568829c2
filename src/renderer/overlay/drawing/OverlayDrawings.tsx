import { isDrawingEvent } from '@common/overlay/overlayEvent';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { useReducedMotion } from '@renderer/shared/hooks/useReducedMotion';
import { useSubscription } from '@renderer/shared/hooks/useSubscription';
import { sendOverlayAction } from '@renderer/shared/pavuBridge';
import { useEffect, useRef, useState } from 'react';
import type { OverlaySurfaceShare } from '../page/mouseClaims';
import { useOverlayPage } from '../page/overlayHooks';
import { DrawingLayer } from './layer/DrawingLayer';
import { DrawingStore } from './store/drawingStore';

/** Joins the drawing layer to its page: the main process's events, the mouse and the orb, which holds the pen. */
export function OverlayDrawings() {
  const { display, orb, mouseClaims } = useOverlayPage();
  const [store] = useState(() => new DrawingStore());
  const sharedRef = useRef<OverlaySurfaceShare>(null);
  const isReducedMotion = useReducedMotion();

  useSubscription(pavu.onOverlayEvent, (event) => {
    if (event.type === 'clearDrawings') store.clear();
    else if (isDrawingEvent(event)) store.handle(event, display.key);
  });

  useEffect(
    () =>
      mouseClaims.add({
        hitTest: (point) => sharedRef.current?.hitTest(point) ?? false,
        isDragging: () => sharedRef.current?.isDragging?.() ?? false,
        yieldsWhileActing: true,
      }),
    [mouseClaims],
  );

  return (
    <DrawingLayer
      store={store}
      displaySize={display}
      isReducedMotion={isReducedMotion}
      sharedRef={sharedRef}
      onPen={(point) => orb.followPen(point)}
      onPenRest={() => {
        // A drawing that outlasts the voice has kept the orb from going home with it.
        if (useCompanionStore.getState().companionState?.voiceState === 'idle') orb.releasePen();
      }}
      onClosed={(id) => {
        orb.releasePen();
        sendOverlayAction({ type: 'drawingClosed', id });
      }}
      onMoved={(move) => sendOverlayAction({ type: 'drawingMoved', ...move })}
      onAsk={(text) => sendOverlayAction({ type: 'askFollowUp', text })}
    />
  );
}
