import type { Point } from '@common/geometry/point';
import { type PointerEvent, type ReactNode, useRef, useState } from 'react';
import type { LayerContext } from './layerContext';

interface DragGroupProps {
  id: string;
  layer: LayerContext;
  /** `offset` is where the last drag ended. */
  children(offset: Point, startDrag: (press: PointerEvent) => void): ReactNode;
}

/** Carries a card or a stage. A drag moves the element itself, and only its end causes a render. */
export function DragGroup({ id, layer: { arrangement, reportMove }, children }: DragGroupProps) {
  const groupRef = useRef<HTMLDivElement>(null);
  const [offset, setOffset] = useState(() => arrangement.offsetOf(id));

  function move({ clientX: x, clientY: y }: MouseEvent) {
    arrangement.dragTo({ x, y });
    groupRef.current?.style.setProperty('translate', translationOf(arrangement.offsetOf(id)));
  }

  function startDrag(press: PointerEvent) {
    press.currentTarget.setPointerCapture(press.pointerId);
    arrangement.startDrag(id, { x: press.clientX, y: press.clientY });
    const dragging = new AbortController();
    const end = () => {
      dragging.abort();
      arrangement.endDrag();
      setOffset(arrangement.offsetOf(id));
      reportMove(id);
    };
    // The overlay lets the mouse go while Pavu acts. A release in that time shows only as a move with no button held.
    const follow = (event: MouseEvent) => (event.buttons === 0 ? end() : move(event));
    // On the window, so that the release is heard even if the drawing is erased from under the hand.
    const { signal } = dragging;
    window.addEventListener('pointermove', follow, { signal });
    window.addEventListener('pointerup', end, { signal });
    window.addEventListener('pointercancel', end, { signal });
  }

  return (
    <div ref={groupRef} className="absolute inset-0" style={{ translate: translationOf(offset) }}>
      {children(offset, startDrag)}
    </div>
  );
}

function translationOf({ x, y }: Point): string {
  return `${x}px ${y}px`;
}
