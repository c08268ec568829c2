/*
 * Keeps the state of the fire and its sparks, and paints them on a canvas. `setPortal` and
 * `emitChargingTrail` feed it, `update` moves time on, and `render` draws the result without
 * changing it. One strength from 0 to 1 governs the ring's size, brightness and emission, and one
 * spark array with a fixed cap is shared by all sources. The spin taken from the charging trail is
 * kept for the bursts and ring sparks that follow.
 */
import type { Point } from '@common/geometry/point';
import { clamp01, lerp } from '@common/numbers';
import type { PortalState } from '@common/overlay/portalState';
import { paintEmberBed, paintInnerGlow, paintRing, paintSpark } from './paintFire';
import {
  advanceSpark,
  burstSpark,
  chargingSpark,
  type Ring,
  ringSpark,
  type Spark,
  type SpinDirection,
} from './portalSparks';

type PortalGeometry = Pick<PortalState, 'centerX' | 'centerY' | 'radius' | 'phase'>;

const maximumSparkCount = 5200;
/** Sparks a second, at full strength. */
const ringEmissionRate = 3400;
const portalOpeningDurationSeconds = 0.7;
const portalClosingDurationSeconds = 0.55;
const ignitionSparkCount = 420;
const collapseSparkCount = 260;
/**
 * At strength 0 the ring has this share of its full radius, so a portal of radius 120 starts at
 * 42.
 */
const ignitionRadiusShare = 0.35;

/** The ring of fire of open conversation, and the sparks that stream from the gesture that opens it. */
export class FirePortalRenderer {
  sparks: Spark[] = [];
  private portal: PortalGeometry | null = null;
  private portalStrength = 0;
  private spinDirection: SpinDirection = 1;
  /** The fraction of a spark owed to the next frame, which keeps the rate independent of the frame rate. */
  private emissionCarry = 0;

  /**
   * Sparks outlive the portal, so a null portal alone does not make the fire idle.
   */
  get isIdle(): boolean {
    return this.portal === null && this.sparks.length === 0;
  }

  /**
   * Bursts hang on the change from the previous portal, so repeating a phase adds none. Strength
   * restarts at 0 only when there was no portal before; a new position or radius keeps it.
   */
  setPortal(portal: PortalGeometry | null): void {
    const previous = this.portal;
    this.portal = portal;
    if (!portal) return;
    if (!previous) {
      this.portalStrength = 0;
      this.burst(portal, ignitionSparkCount);
    }
    if (portal.phase === 'closing' && previous?.phase !== 'closing') this.burst(portal, collapseSparkCount);
  }

  /** The ring will spin the way the pointer circles. */
  emitChargingTrail(points: readonly Point[], center: Point, progress: number): void {
    const [from, to] = points.slice(-2);
    if (!from || !to) return;
    // Cross product of the two offsets from the center. With y pointing down, a positive value is
    // clockwise: from (100, 0) to (100, 20) gives 2000, so the spin is 1. A straight move through
    // the center gives 0 and counts as clockwise.
    const turn = (from.x - center.x) * (to.y - center.y) - (from.y - center.y) * (to.x - center.x);
    this.spinDirection = turn >= 0 ? 1 : -1;
    this.emit(Math.round(lerp(6, 40, progress)), () => chargingSpark(from, to, progress));
  }

  /**
   * Strength moves first, so emission and the ring that holds the sparks use this frame's size. A
   * closing portal emits no more ring sparks but still holds those in orbit as it shrinks.
   */
  update(elapsedSeconds: number): void {
    const { portal } = this;
    if (portal?.phase === 'closing') {
      this.portalStrength = clamp01(this.portalStrength - elapsedSeconds / portalClosingDurationSeconds);
    } else if (portal) {
      this.portalStrength = clamp01(this.portalStrength + elapsedSeconds / portalOpeningDurationSeconds);
      this.emitRingSparks(portal, elapsedSeconds);
    }

    const ring = portal && this.ringOf(portal);
    for (const spark of this.sparks) advanceSpark(spark, ring, elapsedSeconds);
    this.sparks = this.sparks.filter((spark) => spark.ageSeconds < spark.lifetimeSeconds);
  }

  /**
   * The sparks come last because painting them changes `globalAlpha`, which would dim the ring.
   * Save and restore keep that and the additive blending from leaking to later drawing.
   */
  render(context: CanvasRenderingContext2D): void {
    context.save();
    context.globalCompositeOperation = 'lighter';
    context.lineCap = 'round';
    if (this.portal && this.portalStrength > 0) {
      const ring = this.ringOf(this.portal);
      paintEmberBed(context, ring, this.portalStrength);
      paintInnerGlow(context, ring, this.portalStrength);
      paintRing(context, ring, this.portal.radius, this.portalStrength);
    }
    for (const spark of this.sparks) paintSpark(context, spark);
    context.restore();
  }

  /** The ring as it burns now: it grows and shrinks with the strength. */
  private ringOf({ centerX, centerY, radius }: PortalGeometry): Ring {
    return { centerX, centerY, radius: radius * lerp(ignitionRadiusShare, 1, this.portalStrength) };
  }

  private burst(portal: PortalGeometry, count: number): void {
    this.emit(count, () => burstSpark(portal, this.spinDirection));
  }

  private emitRingSparks(portal: PortalGeometry, elapsedSeconds: number): void {
    // At 144 frames a second and full strength, 23.6 sparks are due: 23 are made and 0.6 is
    // carried, so the next frame makes 24.
    const owed = this.emissionCarry + ringEmissionRate * this.portalStrength * elapsedSeconds;
    const { radius } = this.ringOf(portal);
    this.emissionCarry = owed % 1;
    this.emit(Math.floor(owed), () => ringSpark(portal, radius, this.spinDirection));
  }

  /**
   * At the cap new sparks are dropped and the old ones stay, so a large burst may come out short.
   */
  private emit(count: number, makeSpark: () => Spark): void {
    const total = Math.min(this.sparks.length + count, maximumSparkCount);
    while (this.sparks.length < total) this.sparks.push(makeSpark());
  }
}
