/*
 * Turns pointer events on the settings box into a move of the box. A press on a drag handle
 * records where the pointer and the box started, each move clamps the wanted rect into the work
 * area and shifts the layer by the difference, and the drop hands the last clamped rect to the
 * controller. The record in `dragRef` is also the sign that a drag is on, which the mouse claim
 * reads, so clearing it ends the drag.
 */
import { type Point, translate } from '@common/geometry/point';
import type { DisplayRect } from '@common/geometry/spaces';
import { isPrimaryButton } from '@renderer/shared/dom/inputEvents';
import { type PointerEvent, type RefObject, useEffect, useRef } from 'react';
import { isDragHandle } from '../controlCenter/dragHandle';
import { useOverlayPage } from '../page/overlayHooks';
import { clampBoxIntoWorkArea } from './boxPlacement';
import type { SettingsBoxController } from './settingsBoxController';

interface BoxDrag {
  pointerId: number;
  startPointer: Point;
  startRect: DisplayRect;
  currentRect: DisplayRect;
}

/** The handlers that drag the box by its headers. Until the drop, only `layerRef` is translated and nothing renders. */
export function useBoxDrag(box: SettingsBoxController, layerRef: RefObject<HTMLElement | null>) {
  const { display, mouseClaims } = useOverlayPage();
  const dragRef = useRef<BoxDrag | null>(null);

  useEffect(() => {
    const releaseMouse = mouseClaims.add({
      hitTest: (point) => box.hitTest(point),
      isDragging: () => dragRef.current !== null,
    });
    // A box that is closed in mid-drag folds from where it stood.
    const stopWatching = box.view.subscribe(() => {
      if (!box.isTargetOpen) letGo(dragRef, layerRef.current);
    });
    return () => {
      releaseMouse();
      stopWatching();
    };
  }, [box, layerRef, mouseClaims]);

  function onPointerDown(event: PointerEvent<HTMLElement>): void {
    const startRect = box.restingRect;
    if (!isPrimaryButton(event) || !startRect || !isDragHandle(event.target)) return;
    event.preventDefault();
    // With the capture, moves and the release still come here when the pointer leaves the header.
    event.currentTarget.setPointerCapture(event.pointerId);
    const startPointer = { x: event.clientX, y: event.clientY };
    dragRef.current = { pointerId: event.pointerId, startPointer, startRect, currentRect: startRect };
  }

  function onPointerMove({ pointerId, clientX, clientY }: PointerEvent): void {
    const drag = dragRef.current;
    // This also covers the case of no drag, since undefined equals no pointer id.
    if (drag?.pointerId !== pointerId) return;
    const { startPointer, startRect } = drag;
    // Measured from the press and not from the last move, so clamping adds up no error. If the
    // edge allows 200 px and the pointer goes 300 and then back to 250, the box stays at 200.
    const wanted = translate(startRect, clientX - startPointer.x, clientY - startPointer.y);
    drag.currentRect = clampBoxIntoWorkArea(wanted, display.workArea);
    const { x, y } = drag.currentRect;
    layerRef.current?.style.setProperty('translate', `${x - startRect.x}px ${y - startRect.y}px`);
  }

  function onDrop({ pointerId }: PointerEvent): void {
    const drag = dragRef.current;
    if (drag?.pointerId !== pointerId) return;
    // The local `drag` keeps the rect after the ref is cleared. A cancelled pointer comes this way
    // too, so it also leaves the box where it was last shown.
    letGo(dragRef, layerRef.current);
    box.moveTo(drag.currentRect);
  }

  return { onPointerDown, onPointerMove, onPointerUp: onDrop, onPointerCancel: onDrop };
}

function letGo(dragRef: RefObject<BoxDrag | null>, layer: HTMLElement | null): void {
  dragRef.current = null;
  layer?.style.removeProperty('translate');
}
