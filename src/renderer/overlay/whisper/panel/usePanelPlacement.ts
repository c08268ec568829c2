import type { Point } from '@common/geometry/point';
import { type DOMAttributes, type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { isPointOverElement } from '../../page/mouseClaims';
import { useOverlayPage } from '../../page/overlayHooks';
import { clampIntoBounds, defaultPosition, loadPosition, savePosition } from './panelPosition';

const guessedPanelHeight = 520;
const primaryButton = 0;

/** Where the panel stands: kept inside the work area as it grows, dragged by its handle, remembered for each display. */
export function usePanelPlacement() {
  const { display, mouseClaims } = useOverlayPage();
  const panelRef = useRef<HTMLDivElement>(null);
  const dragRef = useRef<{ pointerId: number; grabOffset: Point } | null>(null);
  const [storedPosition, setStoredPosition] = useState(() => loadPosition(display.key));
  const [height, setHeight] = useState(guessedPanelHeight);
  const position = clampIntoBounds(
    storedPosition ?? defaultPosition(height, display.workArea),
    height,
    display.workArea,
  );

  useLayoutEffect(() => {
    const panel = panelRef.current;
    if (!panel) return;
    setHeight(panel.offsetHeight);
    const observer = new ResizeObserver(() => setHeight(panel.offsetHeight));
    observer.observe(panel);
    return () => observer.disconnect();
  }, []);

  useEffect(
    () =>
      mouseClaims.add({
        hitTest: (point) => isPointOverElement(panelRef.current, point),
        isDragging: () => dragRef.current !== null,
      }),
    [mouseClaims],
  );

  function endDrag({ pointerId }: PointerEvent) {
    if (dragRef.current?.pointerId !== pointerId) return;
    dragRef.current = null;
    if (storedPosition) savePosition(display.key, storedPosition);
  }

  const handleProps: DOMAttributes<HTMLElement> = {
    onPointerDown(event) {
      const { pointerId, clientX, clientY, target } = event;
      if (event.button !== primaryButton || (target instanceof Element && target.closest('button'))) return;
      dragRef.current = { pointerId, grabOffset: { x: clientX - position.x, y: clientY - position.y } };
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

  return { panelRef, position, handleProps };
}
