import type { Size } from '@common/geometry/rect';
import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import type { FrameInfo } from '../frameInfo';
import type { InteractionPhase, StageMargins } from '../sceneCamera';
import { SceneRenderer } from '../sceneRenderer';

interface RendererSettings {
  size: Size;
  isReducedMotion: boolean;
  isOnLightBackdrop: boolean;
  marginsFor(labels: string[]): StageMargins;
  onFrame(info: FrameInfo): void;
  onInteraction(phase: InteractionPhase): void;
}

/** A renderer for as long as the stage is mounted, on a canvas put first inside `box`. */
export function useSceneRenderer(box: RefObject<HTMLElement | null>, settings: RendererSettings): SceneRenderer | null {
  const { size, isReducedMotion, isOnLightBackdrop } = settings;
  const [renderer, setRenderer] = useState<SceneRenderer | null>(null);
  const marginsFor = useEffectEvent(settings.marginsFor);
  const reportFrame = useEffectEvent(settings.onFrame);
  const reportInteraction = useEffectEvent(settings.onInteraction);

  useEffect(() => {
    // A canvas whose context was given back cannot be used again, so each renderer has its own.
    const canvas = document.createElement('canvas');
    canvas.className = 'pointer-events-auto absolute inset-0 size-full';
    box.current?.prepend(canvas);
    let isHeld = false;
    const created = new SceneRenderer(canvas, {
      isReducedMotion,
      isOnPaper: isOnLightBackdrop,
      marginsFor: (labels) => marginsFor(labels),
      onFrame: (info) => reportFrame(info),
      onInteraction(phase) {
        isHeld = phase === 'start';
        canvas.style.cursor = isHeld ? 'grabbing' : 'grab';
        reportInteraction(phase);
      },
    });
    canvas.style.cursor = 'grab';
    setRenderer(created);
    return () => {
      // The overlay keeps the mouse until it hears that the turn has ended.
      if (isHeld) reportInteraction('end');
      created.dispose();
      canvas.remove();
    };
  }, [box, isReducedMotion, isOnLightBackdrop]);

  useEffect(
    () => renderer?.resize(size.width, size.height, devicePixelRatio || 1),
    [renderer, size.width, size.height],
  );
  return renderer;
}
