import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { DisplayRect } from '@common/geometry/spaces';
import { rectStyle } from '@renderer/shared/dom/rectStyle';
import { useLayoutEffect, useRef } from 'react';
import type { DrawingSnapshot } from '../store/drawingStore';
import { InkPainter } from './inkPainter';

const wakeAheadMs = 8;

interface InkCanvasProps extends Pick<DrawingSnapshot, 'reveals' | 'fadingSince'> {
  marks: readonly DrawingItemOf<'mark'>[];
  /** Fixed for the canvas's life: a new area takes a new key. */
  area: DisplayRect;
}

export function InkCanvas({ marks, area, reveals, fadingSince }: InkCanvasProps) {
  const canvasRef = useRef<HTMLCanvasElement>(null);
  const painterRef = useRef<InkPainter>(null);

  // Before the browser paints, or the ink that is already up would blink whenever the area grows.
  useLayoutEffect(() => {
    painterRef.current ??= createPainter(canvasRef.current, area);
    const painter = painterRef.current;
    if (!painter) return;
    painter.update(marks, { reveals, fadingSince });
    return paintUntilStill(painter);
  }, [marks, area, reveals, fadingSince]);

  return <canvas ref={canvasRef} data-ink className="absolute" style={rectStyle(area)} />;
}

function createPainter(canvas: HTMLCanvasElement | null, area: DisplayRect): InkPainter | null {
  const visible = canvas?.getContext('2d');
  const copy = document.createElement('canvas').getContext('2d');
  return visible && copy ? new InkPainter(visible, copy, area, window.devicePixelRatio || 1) : null;
}

/** Takes frames only while ink moves, and sleeps until a waiting mark is due. Returns the function that stops it. */
function paintUntilStill(painter: InkPainter): () => void {
  let request = 0;
  let wakeUp = 0;
  const requestFrame = () => {
    request = requestAnimationFrame(frame);
  };
  function frame() {
    const now = performance.now();
    const restMs = painter.paint(now) - now - wakeAheadMs;
    if (restMs <= 0) requestFrame();
    else if (Number.isFinite(restMs)) wakeUp = window.setTimeout(requestFrame, restMs);
  }
  frame();
  return () => {
    cancelAnimationFrame(request);
    clearTimeout(wakeUp);
  };
}
