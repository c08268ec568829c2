import type { Point } from '@common/geometry/point';
import { fullTurn, lerp } from '@common/numbers';

/** One ember of the portal's fire. Velocities are in points a second. */
export interface Spark {
  x: number;
  y: number;
  velocityX: number;
  velocityY: number;
  ageSeconds: number;
  lifetimeSeconds: number;
  thickness: number;
  /** Held on the spinning ring, rather than flying free under drag and gravity. */
  orbitsPortal: boolean;
}

export interface Ring {
  centerX: number;
  centerY: number;
  radius: number;
}

/** 1 is clockwise on screen. */
export type SpinDirection = 1 | -1;

const flungShare = 0.22;
const ringSpring = 6;
const airDrag = 1.6;
const gravity = 140;

function between(minimum: number, maximum: number): number {
  return lerp(minimum, maximum, Math.random());
}

/** A spark thrown off the pointer's last stretch; the further the charge, the livelier. */
export function chargingSpark(from: Point, to: Point, progress: number): Spark {
  const along = Math.random();
  const direction = Math.atan2(to.y - from.y, to.x - from.x) + between(-0.8, 0.8);
  const speed = between(60, 180 + 260 * progress);
  return {
    x: lerp(from.x, to.x, along),
    y: lerp(from.y, to.y, along),
    velocityX: Math.cos(direction) * speed,
    velocityY: Math.sin(direction) * speed,
    ageSeconds: 0,
    lifetimeSeconds: between(0.25, 0.6 + 0.5 * progress),
    thickness: between(1, 2 + 1.5 * progress),
    orbitsPortal: false,
  };
}

export function burstSpark(portal: Ring, spin: SpinDirection): Spark {
  const speed = between(160, 680);
  return {
    ...launchFromRim(portal, portal.radius, speed, 0.6 * speed * spin),
    lifetimeSeconds: between(0.4, 1.1),
    thickness: between(1, 3.2),
    orbitsPortal: false,
  };
}

export function ringSpark(portal: Ring, ringRadius: number, spin: SpinDirection): Spark {
  const isFlung = Math.random() < flungShare;
  const radius = ringRadius + between(-0.07, 0.07) * portal.radius;
  return {
    ...launchFromRim(portal, radius, isFlung ? between(140, 400) : 10, between(280, 660) * spin),
    lifetimeSeconds: between(0.35, 0.95),
    thickness: between(0.5, 1.6),
    orbitsPortal: !isFlung,
  };
}

function launchFromRim({ centerX, centerY }: Ring, radius: number, outwardSpeed: number, tangentialSpeed: number) {
  const angle = between(0, fullTurn);
  const cosine = Math.cos(angle);
  const sine = Math.sin(angle);
  return {
    x: centerX + cosine * radius,
    y: centerY + sine * radius,
    velocityX: cosine * outwardSpeed - sine * tangentialSpeed,
    velocityY: sine * outwardSpeed + cosine * tangentialSpeed,
    ageSeconds: 0,
  };
}

/** Once the ring is gone, the sparks that orbited it fall like the others. */
export function advanceSpark(spark: Spark, ring: Ring | null, elapsedSeconds: number): void {
  spark.ageSeconds += elapsedSeconds;
  if (spark.orbitsPortal && ring) holdOnRing(spark, ring, elapsedSeconds);
  else fall(spark, elapsedSeconds);
  spark.x += spark.velocityX * elapsedSeconds;
  spark.y += spark.velocityY * elapsedSeconds;
}

/** A centripetal pull keeps the spark circling at its own speed, and a spring draws it to the ring. */
function holdOnRing(spark: Spark, ring: Ring, elapsedSeconds: number): void {
  const offsetX = spark.x - ring.centerX;
  const offsetY = spark.y - ring.centerY;
  const distance = Math.max(1, Math.hypot(offsetX, offsetY));
  const squaredSpeed = spark.velocityX ** 2 + spark.velocityY ** 2;
  const pull = (squaredSpeed / distance + ringSpring * (distance - ring.radius)) * elapsedSeconds;
  spark.velocityX -= (offsetX / distance) * pull;
  spark.velocityY -= (offsetY / distance) * pull;
}

function fall(spark: Spark, elapsedSeconds: number): void {
  const retained = 1 - airDrag * elapsedSeconds;
  spark.velocityX *= retained;
  spark.velocityY = spark.velocityY * retained + gravity * elapsedSeconds;
}
