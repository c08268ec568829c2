/*
 * Computes the panel's position on each render from the stored point, or the default one, clamped
 * to the current height and work area. The handle's pointer events move the stored point, and it
 * is saved when the drag ends. A mouse claim tells the overlay page which points belong to the
 * panel and whether a drag is going on.
 */
import type { Point } from '@common/geometry/point';
import { isPrimaryButton } from '@renderer/shared/dom/inputEvents';
import { useElementSize } from '@renderer/shared/hooks/useElementSize';
import { type DOMAttributes, type PointerEvent, useEffect, useRef, useState } from 'react';
import { isPointOverElement } from '../../page/mouseClaims';
import { useOverlayPage } from '../../page/overlayHooks';
import {
  clampIntoBounds,
  defaultPosition,
  loadPosition,
  maximumPanelHeight,
  panelWidth,
  savePosition,
} from './panelPosition';

/**
 * Stands in for the height until the panel has been measured.
 */
const guessedPanelHeight = 520;

/** Where the panel stands: kept inside the work area as it grows, dragged by its handle, remembered for each display. */
export function usePanelPlacement() {
  const { display, mouseClaims } = useOverlayPage();
  const [panelRef, { height }] = useElementSize({ width: panelWidth, height: guessedPanelHeight });
  const dragRef = useRef<{ pointerId: number; grabOffset: Point } | null>(null);
  const [storedPosition, setStoredPosition] = useState(() => loadPosition(display.key));
  // Clamped here without changing the stored point, so a panel pushed up by its own growth returns
  // to its place when it shrinks.
  const position = clampIntoBounds(
    storedPosition ?? defaultPosition(height, display.workArea),
    height,
    display.workArea,
  );

  // Both callbacks read refs when called, so the claim need not be renewed for each drag or
  // resize.
  useEffect(
    () =>
      mouseClaims.add({
        hitTest: (point) => isPointOverElement(panelRef.current, point),
        isDragging: () => dragRef.current !== null,
      }),
    [mouseClaims, panelRef],
  );

  function endDrag({ pointerId }: PointerEvent) {
    if (dragRef.current?.pointerId !== pointerId) return;
    dragRef.current = null;
    // Still null if the handle was pressed but never moved; the default position is then not saved
    // as a choice.
    if (storedPosition) savePosition(display.key, storedPosition);
  }

  const handleProps: DOMAttributes<HTMLElement> = {
    onPointerDown(event) {
      const { pointerId, clientX, clientY, target } = event;
      // Buttons inside the handle must keep their clicks, so a press on one starts no drag.
      if (!isPrimaryButton(event) || (target instanceof Element && target.closest('button'))) return;
      // The offset keeps the grabbed spot under the pointer: a panel at x 944 pressed at 1000
      // gives 56, and moving to 900 puts it at 844.
      dragRef.current = { pointerId, grabOffset: { x: clientX - position.x, y: clientY - position.y } };
      // Capture keeps the moves coming when the pointer runs ahead of the handle.
      event.currentTarget.setPointerCapture(pointerId);
      event.preventDefault();
    },
    onPointerMove({ pointerId, clientX, clientY }) {
      if (dragRef.current?.pointerId !== pointerId) return;
      const { x, y } = dragRef.current.grabOffset;
      setStoredPosition(clampIntoBounds({ x: clientX - x, y: clientY - y }, height, display.workArea));
    },
    onPointerUp: endDrag,
    onPointerCancel: endDrag,
  };

  const style = {
    left: position.x,
    top: position.y,
    width: panelWidth,
    maxHeight: maximumPanelHeight(display.workArea),
  };
  return { panelRef, style, handleProps };
}
