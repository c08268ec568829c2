/*
 * Mounts the canvas and has it painted from the page's frame callback, outside React's rendering.
 * The effect sizes the canvas, scales its context and creates the painter before it subscribes;
 * each frame then gathers a fresh scene and hands it over.
 */
import { useCompanionStore } from '@renderer/shared/companionStore';
import { useEffect, useRef } from 'react';
import { useOverlayPage } from '../page/overlayHooks';
import { CanvasPainter } from './canvasPainter';

/** The portal, the comet tail, the lasso, the tour's ink and the ripples. */
export function CanvasLayer() {
  const page = useOverlayPage();
  const canvasRef = useRef<HTMLCanvasElement>(null);
  const { width, height } = page.display;

  useEffect(() => {
    const context = canvasRef.current?.getContext('2d');
    if (!context) return;
    const { display, orb, firePortal, marks } = page;
    const pixelRatio = window.devicePixelRatio || 1;
    // Setting the size resets the context, its transform included, so the scaling has to follow.
    // At a ratio of 1.5, a display 1440 points wide gets 2160 pixels, while drawing still counts
    // to 1440.
    context.canvas.width = Math.round(display.width * pixelRatio);
    context.canvas.height = Math.round(display.height * pixelRatio);
    const painter = new CanvasPainter(context, display);

    // A context that was lost across sleep comes back without its transform.
    const scaleToPoints = () => context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
    scaleToPoints();
    context.canvas.oncontextrestored = scaleToPoints;

    return page.onFrame((frameTimeMs) => {
      // Read from the store on each frame, so a change shows in the next one without running the
      // effect again.
      const isActing = useCompanionStore.getState().companionState?.voiceState === 'acting';
      const trail = orb.isHome ? orb.motion.trail : [];
      painter.paint({ firePortal, marks, trail, trailColor: orb.look.haloColor, isActing }, frameTimeMs);
    });
  }, [page]);

  return <canvas ref={canvasRef} className="absolute top-0 left-0" style={{ width, height }} />;
}
