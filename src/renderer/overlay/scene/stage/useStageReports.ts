import type { Point } from '@common/geometry/point';
import type { DisplayRect } from '@common/geometry/spaces';
import { useEffect, useEffectEvent, useRef } from 'react';
import type { SceneStageProps } from './sceneStageProps';

/** The pen hovers a little right of and above the part that is popping in. */
const penLift = 18;

/** What the stage tells the drawing layer, and takes back when it goes. */
export function useStageReports({ scene: { id, rect }, offset, penRef, onHitRectChange }: SceneStageProps) {
  const lastHitRect = useRef('');

  function pen(point: Point | null): void {
    const key = `scene:${id}`;
    if (!point) return void penRef.current.delete(key);
    const x = rect.x + offset.x + point.x + penLift;
    const y = rect.y + offset.y + point.y - penLift;
    penRef.current.set(key, { x, y, atMs: performance.now() });
  }

  function hitRect(hit: DisplayRect | null): void {
    const key = hit ? `${hit.x},${hit.y},${hit.width},${hit.height}` : '';
    if (key !== lastHitRect.current) onHitRectChange(hit);
    lastHitRect.current = key;
  }

  const withdraw = useEffectEvent(() => {
    pen(null);
    hitRect(null);
  });
  useEffect(() => () => withdraw(), []);
  return { pen, hitRect };
}
