import { type Rect, rectCenter, rectsOverlap, squareAround } from '@common/geometry/rect';
import type { AgentStatus } from '@common/sparks/agentsState';
import { sparkIdentityFor } from '@common/sparks/sparkIdentity';
import { type AvatarMotion, easeMotion, leanWaveAt, noSparkle, sparkleAt, targetMotion } from './avatarMotion';
import type { AvatarDrawing } from './sparkAvatarRenderer';

/** Shares of the placeholder's width. The glow spills over its box, which is why one canvas covers the view. */
const coreShare = 0.36;
const reachShare = 0.74;
const stillLeanWave = 0.5;

export interface AvatarSubject {
  agentId: string;
  status: AgentStatus;
}

export interface AvatarFrame {
  seconds: number;
  stepSeconds: number;
  /** The user prefers reduced motion. */
  isStill: boolean;
}

/** One avatar's clock and mood, from frame to frame. */
export class LivingAvatar {
  private clockSeconds = 0;
  private motion: AvatarMotion | undefined;

  /** `box` and `clip` are in buffer pixels. An avatar that is out of sight gives null, and lives on. */
  advance({ agentId, status }: AvatarSubject, frame: AvatarFrame, box: Rect, clip: Rect): AvatarDrawing | null {
    const { seconds, stepSeconds, isStill } = frame;
    const { swirlPhase, swirlSpeed, swirlDirection, grain } = sparkIdentityFor(agentId);
    const target = targetMotion(status, agentId);
    this.motion = this.motion && !isStill ? easeMotion(this.motion, target, stepSeconds) : target;
    if (!isStill) this.clockSeconds += stepSeconds * this.motion.speed * swirlSpeed;

    const center = rectCenter(box);
    const reach = box.width * reachShare;
    if (box.width < 1 || !rectsOverlap(squareAround(center, reach), clip)) return null;

    const { coreColor, haloColor, swirl, glow, dim, opacity } = this.motion;
    const lean = this.motion.lean * (isStill ? stillLeanWave : leanWaveAt(seconds + swirlPhase));
    return {
      center,
      reach,
      clip,
      coreColor,
      haloColor,
      swirl,
      dim,
      opacity,
      grain,
      direction: swirlDirection,
      time: this.clockSeconds + swirlPhase,
      radius: box.width * coreShare * (1 + 0.05 * lean),
      lean: { x: 0.1 * lean, y: 0.035 * lean },
      glow: glow + 0.22 * lean,
      sparkle: status === 'done' && !isStill ? sparkleAt(seconds, grain) : noSparkle,
    };
  }
}
