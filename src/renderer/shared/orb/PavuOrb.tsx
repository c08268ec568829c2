/*
 * Ties a canvas to an `OrbRenderer` for as long as the component is mounted. The frame loop starts
 * once and reads the latest props through an effect event, so new inputs never rebuild the shader.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { onEveryFrame } from '../dom/animationFrames';
import { OrbRenderer, orbCanvasSize } from './orbRenderer';
import type { OrbVisualInputs } from './orbVisualInputs';

interface PavuOrbProps {
  /** Read on every frame: change it in place, or pass another. */
  inputs: OrbVisualInputs;
  /** Spares the GPU while the orb cannot be seen. */
  isPaused?: boolean;
}

export function PavuOrb({ inputs, isPaused = false }: PavuOrbProps) {
  const canvasRef = useRef<HTMLCanvasElement>(null);
  const draw = useEffectEvent((renderer: OrbRenderer, frameTimeMs: number) => {
    // A pause skips only the drawing. The loop goes on, and the first frame after it advances the
    // orb's clock by the whole gap.
    if (!isPaused) renderer.render(inputs, frameTimeMs);
  });

  useEffect(() => {
    if (!canvasRef.current) return;
    const renderer = new OrbRenderer(canvasRef.current);
    const stop = onEveryFrame((frameTimeMs) => draw(renderer, frameTimeMs));
    return () => {
      // The loop stops first, so that no frame reaches a disposed renderer.
      stop();
      renderer.dispose();
    };
  }, []);

  return (
    <canvas
      ref={canvasRef}
      className="pointer-events-none block max-w-none shrink-0"
      style={{ width: orbCanvasSize, height: orbCanvasSize }}
    />
  );
}
