import { secondMs } from '@common/durations';
import { dipPerShapeUnit } from '@renderer/shared/orb/orbShape';
import type { OverlayOrb } from '../orb/overlayOrb';
import type { OrbLook } from './division/frames';

const restingCoreRadius = 0.3;
/** An orb that has shrunk to nothing, as it does with a portal, would make the shader divide by zero. */
const minimumOrbScale = 0.01;

export function orbLookOf({ motion, look }: OverlayOrb): OrbLook {
  const pixelsPerUnit = dipPerShapeUnit * Math.max(minimumOrbScale, motion.flightScale * look.scale * (1 + look.swell));
  return {
    center: { ...motion.position },
    pixelsPerUnit,
    coreRadius: (look.renderedCoreRadius ?? restingCoreRadius) * pixelsPerUnit,
    timeSeconds: look.renderedTimeSeconds ?? performance.now() / secondMs,
    swirlPhase: look.renderedSwirlPhase ?? 0,
    hover: look.hover,
    level: look.level,
  };
}
