/*
 * Draws the places as regions of light on a canvas and reports which one the pointer is over. The
 * regions serve both the drawing and the hit test, and hover and selection are only passed up,
 * coming back as props that start a new drawing.
 */
import { onEveryFrame } from '@renderer/shared/dom/animationFrames';
import clsx from 'clsx';
import { type MouseEvent, useLayoutEffect, useRef } from 'react';
import { drawMind, type MindFrame } from './drawMind';
import { regionAt } from './regions';

/** Every point of light is a gradient, and filling them is what a frame costs. */
const maximumPixelRatio = 2;

interface MindCanvasProps extends Omit<MindFrame, 'time'> {
  onHover(placeId: string | null): void;
  onSelect(placeId: string | null): void;
}

export function MindCanvas(props: MindCanvasProps) {
  const { width, height, regions, selectedId, hoveredId, isStill, onHover, onSelect } = props;
  const canvasRef = useRef<HTMLCanvasElement>(null);
  // A display with a ratio of 3 is drawn at 2, and one with 1.5 keeps it.
  const pixelRatio = Math.min(maximumPixelRatio, devicePixelRatio);

  // Before the paint, since a canvas that changes its size is blank.
  useLayoutEffect(() => {
    const context = canvasRef.current?.getContext('2d');
    if (!context) return;
    const draw = (time: number) => {
      // Set outright on each draw, because resizing a canvas resets its transform and scaling step
      // by step would add up.
      context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
      drawMind(context, { width, height, regions, selectedId, hoveredId, isStill, time });
    };
    draw(performance.now());
    // A still picture is drawn once per change of its inputs, with no frame loop.
    return isStill ? undefined : onEveryFrame(draw);
  }, [width, height, pixelRatio, regions, selectedId, hoveredId, isStill]);

  function placeIdUnder({ currentTarget, clientX, clientY }: MouseEvent): string | null {
    const shown = currentTarget.getBoundingClientRect();
    // The canvas may be shown scaled. At half size, a pointer 100 pixels from its left edge means
    // x = 200 in the regions' coordinates.
    const zoom = shown.width / width;
    return regionAt(regions, { x: (clientX - shown.left) / zoom, y: (clientY - shown.top) / zoom })?.place.id ?? null;
  }

  return (
    <canvas
      ref={canvasRef}
      role="img"
      aria-label="Pavu's mind: your places as regions of light around the core"
      width={Math.round(width * pixelRatio)}
      height={Math.round(height * pixelRatio)}
      style={{ width, height }}
      className={clsx('absolute top-0 left-0 mask-t-from-88%', hoveredId && 'cursor-pointer')}
      onMouseMove={(event) => onHover(placeIdUnder(event))}
      onMouseLeave={() => onHover(null)}
      onClick={(event) => onSelect(placeIdUnder(event))}
    />
  );
}
