import { mixColors } from '@common/color';
import { fullTurn, lerp } from '@common/numbers';
import type { AgentStatus } from '@common/sparks/agentsState';
import { needsYouColorsFor, type SparkColors, sparkIdentityFor } from '@common/sparks/sparkIdentity';

const easingPerSecond = 5;
const leanPeriodSeconds = 2.8;
/** The part of each period in which the star rises and falls. */
const sparkleShare = 0.11;

/** Each from 0 to 1. */
interface Temper {
  speed: number;
  swirl: number;
  glow: number;
  dim: number;
  opacity: number;
  lean: number;
}

export type AvatarMotion = Temper & SparkColors;

export interface Sparkle {
  strength: number;
  /** Where on the rim the star stands, in radians. */
  angle: number;
}

export const noSparkle: Sparkle = { strength: 0, angle: 1.2 };

const spent: Temper = { speed: 0.04, swirl: 0, glow: 0.14, dim: 1, opacity: 0.9, lean: 0 };
const tempers: Record<AgentStatus, Temper> = {
  working: { speed: 1, swirl: 1, glow: 0.7, dim: 0, opacity: 1, lean: 0 },
  queued: { speed: 0.45, swirl: 0.35, glow: 0.32, dim: 0.2, opacity: 0.55, lean: 0 },
  needs_you: { speed: 0.35, swirl: 0.12, glow: 0.8, dim: 0, opacity: 1, lean: 1 },
  done: { speed: 0.16, swirl: 0, glow: 0.5, dim: 0, opacity: 1, lean: 0 },
  failed: spent,
  stopped: spent,
};

export function targetMotion(status: AgentStatus, agentId: string): AvatarMotion {
  const identity = sparkIdentityFor(agentId);
  const { coreColor, haloColor } = status === 'needs_you' ? needsYouColorsFor(identity) : identity;
  return { ...tempers[status], coreColor, haloColor };
}

export function easeMotion(from: AvatarMotion, to: AvatarMotion, stepSeconds: number): AvatarMotion {
  const share = 1 - Math.exp(-easingPerSecond * stepSeconds);
  const eased = (key: keyof Temper) => lerp(from[key], to[key], share);
  return {
    coreColor: mixColors(from.coreColor, to.coreColor, share),
    haloColor: mixColors(from.haloColor, to.haloColor, share),
    speed: eased('speed'),
    swirl: eased('swirl'),
    glow: eased('glow'),
    dim: eased('dim'),
    opacity: eased('opacity'),
    lean: eased('lean'),
  };
}

/** From 0 up to 1 and back: how far a spark that needs the user leans towards them. */
export function leanWaveAt(seconds: number): number {
  return (1 - Math.cos((fullTurn * seconds) / leanPeriodSeconds)) / 2;
}

/** The star of a finished spark: a flash every few seconds, each at a new place on the upper rim. */
export function sparkleAt(seconds: number, seed: number): Sparkle {
  const periods = (seconds + 7 * seed) / lerp(5.5, 8.5, seed);
  const phase = fractionOf(periods);
  const place = fractionOf(Math.sin(Math.floor(periods) * 12.9898 + seed * 78.233) * 43758.5453);
  return {
    strength: phase < sparkleShare ? Math.sin((Math.PI * phase) / sparkleShare) ** 2 : 0,
    angle: lerp(0.5, 2.7, place),
  };
}

function fractionOf(value: number): number {
  return value - Math.floor(value);
}
