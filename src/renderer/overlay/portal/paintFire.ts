import { fullTurn } from '@common/numbers';
import type { Ring, Spark } from './portalSparks';

const orbitingStreakSeconds = 0.05;
const freeStreakSeconds = 0.035;
const whiteHotLife = 0.75;
/** Pairs of a place across the bed, from its inner edge, and the opacity there. */
const emberBedProfile = [
  [0, 0],
  [0.2, 0.16],
  [0.42, 0.62],
  [0.62, 0.24],
  [0.8, 0.07],
  [1, 0],
] as const;

const emberColor = (alpha: number) => `rgba(235, 95, 15, ${alpha})`;

/** Sparks cool from white-hot through gold and orange to ember red. */
function sparkColor(remainingLife: number): string {
  if (remainingLife > whiteHotLife) return 'rgb(255, 246, 214)';
  if (remainingLife > 0.5) return 'rgb(255, 205, 110)';
  if (remainingLife > 0.25) return 'rgb(255, 140, 40)';
  return 'rgb(210, 70, 20)';
}

/** A warm band just inside the rim; the middle stays clear for the orb. */
export function paintInnerGlow(context: CanvasRenderingContext2D, ring: Ring, strength: number): void {
  const { centerX, centerY, radius } = ring;
  const glow = context.createRadialGradient(centerX, centerY, 0.2 * radius, centerX, centerY, 1.08 * radius);
  glow.addColorStop(0, 'rgba(40, 18, 8, 0)');
  glow.addColorStop(0.82, `rgba(255, 120, 30, ${0.08 * strength})`);
  glow.addColorStop(0.97, `rgba(255, 170, 70, ${0.28 * strength})`);
  glow.addColorStop(1, 'rgba(255, 140, 40, 0)');
  context.fillStyle = glow;
  context.beginPath();
  context.arc(centerX, centerY, 1.1 * radius, 0, fullTurn);
  context.fill();
}

export function paintRing(context: CanvasRenderingContext2D, ring: Ring, fullRadius: number, strength: number): void {
  context.strokeStyle = `rgba(255, 150, 50, ${0.35 * strength})`;
  context.lineWidth = 0.07 * fullRadius;
  context.shadowColor = 'rgba(255, 140, 40, 0.9)';
  context.shadowBlur = 28;
  context.beginPath();
  context.arc(ring.centerX, ring.centerY, ring.radius, 0, fullTurn);
  context.stroke();
  context.shadowBlur = 0;
}

export function paintSpark(context: CanvasRenderingContext2D, spark: Spark): void {
  const remainingLife = 1 - spark.ageSeconds / spark.lifetimeSeconds;
  const width = spark.thickness * (0.5 + 0.7 * remainingLife);
  context.globalAlpha = Math.min(1, 1.4 * remainingLife);
  traceStreak(context, spark);
  // Away from the ring's bed of embers, a white-hot spark needs an edge of its own to show over a white window.
  if (remainingLife > whiteHotLife && !spark.orbitsPortal) {
    context.strokeStyle = emberColor(0.5);
    context.lineWidth = 2 * width;
    context.stroke();
  }
  context.strokeStyle = sparkColor(remainingLife);
  context.lineWidth = width;
  context.stroke();
}

/** Back along the spark's velocity, so that fast sparks draw long. */
function traceStreak(context: CanvasRenderingContext2D, spark: Spark): void {
  const streakSeconds = spark.orbitsPortal ? orbitingStreakSeconds : freeStreakSeconds;
  context.beginPath();
  context.moveTo(spark.x, spark.y);
  context.lineTo(spark.x - spark.velocityX * streakSeconds, spark.y - spark.velocityY * streakSeconds);
}

/** Fire that adds up to white vanishes over a white window, unless the ring burns on a bed of embers. */
export function paintEmberBed(context: CanvasRenderingContext2D, ring: Ring, strength: number): void {
  const { centerX, centerY, radius } = ring;
  const bed = context.createRadialGradient(centerX, centerY, 0.8 * radius, centerX, centerY, 1.3 * radius);
  for (const [stop, alpha] of emberBedProfile) bed.addColorStop(stop, emberColor(alpha * strength));
  context.fillStyle = bed;
  context.beginPath();
  context.arc(centerX, centerY, 1.3 * radius, 0, fullTurn);
  context.fill();
}
