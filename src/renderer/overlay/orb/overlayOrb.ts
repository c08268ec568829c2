/*
 * Joins the motion, form, scale and look of one display's orb. `follow` takes in each new
 * companion state and compares the new placement with the last one to decide whether to jump, fly
 * or stay. Pointing, pen and portal calls steer the motion and the shape director, and `step` then
 * advances both each frame and writes the result into `look`. Hit tests read that same `look`, so
 * they match the last frame stepped.
 */
import type { CompanionState } from '@common/companion/companionState';
import { arch } from '@common/easing';
import { distance, translate } from '@common/geometry/point';
import type { DisplayPoint } from '@common/geometry/spaces';
import { lerp } from '@common/numbers';
import { orbShapeHitRadius } from '@renderer/shared/orb/orbShape';
import { orbInputsForMood } from '@renderer/shared/orb/orbVisualInputs';
import { isFadingOut, type OrbPlacement, type OverlayViewStore } from '../page/overlayView';
import { easeTowardMood } from './orbMood';
import { OrbMotion, orbOffsetFromTarget } from './orbMotion';
import { OrbScaleAnimation, type ScaleChange } from './orbScaleAnimation';
import { OrbShapeDirector } from './orbShapeDirector';

const orbHitRadius = 28;
const minimumClickableScale = 0.6;
/** A pen that is still moving must not pull the orb back out of its flight home. */
const penStopMs = 300;

const hoverEasing = 0.15;
const hoverSwell = 0.07;
const pulseSwell = 0.12;
const tourPulseDecay = 0.94;

const growIntoPortal: ScaleChange = { to: 1, durationMs: 750, delayMs: 350 };
const shrinkWithPortal: ScaleChange = { to: 0, durationMs: 420 };
const growBackHome: ScaleChange = { to: 1, durationMs: 600, delayMs: 120 };
/**
 * Shorter than the 420 ms shrink, so the orb reaches the portal's centre before it has vanished.
 */
const flightIntoPortalMs = 300;

/** The orb of one display: where it goes, what form it takes and how it looks. */
export class OverlayOrb {
  readonly motion: OrbMotion;
  readonly look = orbInputsForMood('resting');
  /** Lowered by a surface that draws the orb itself for a while. */
  orbOpacity = 1;
  /** Raised, up to 1, by a surface whose own body fuses with the orb. */
  mergePulse = 0;
  private readonly shapeDirector = new OrbShapeDirector();
  /**
   * The placement last answered by `follow`, which can lag behind the view's own state.
   */
  private placement: OrbPlacement;
  private isSpeaking = false;
  private scaleAnimation: OrbScaleAnimation | null = null;
  private tourPulse = 0;
  private penStopTimeMs = Number.NEGATIVE_INFINITY;

  constructor(private readonly view: OverlayViewStore) {
    const { homePosition } = view.getState();
    this.motion = new OrbMotion(homePosition);
    // Starts as not home, so the first `follow` that finds the orb here jumps to the resting point
    // instead of flying.
    this.placement = { isHome: false, homePosition, portal: null };
  }

  get isHome(): boolean {
    return this.placement.isHome;
  }

  get restingPoint(): DisplayPoint {
    const { portal, homePosition } = this.placement;
    return portal ? { x: portal.centerX, y: portal.centerY } : homePosition;
  }

  /** Answers a new state, once the view holds the placement that comes of it. */
  follow(state: CompanionState): void {
    const isSpeaking = state.voiceState === 'responding';
    this.shapeDirector.setEnabled(state.isShapeshiftEnabled);
    // Passed on only when it changes, because each repeated `false` would restart the linger timer
    // and keep the head on.
    if (isSpeaking !== this.isSpeaking) this.shapeDirector.onSpeakingChange(isSpeaking);
    this.isSpeaking = isSpeaking;

    const previous = this.placement;
    // Must be replaced before the two calls below, which read the new resting point from it.
    this.placement = this.view.getState();
    if (this.placement.portal?.phase !== previous.portal?.phase) this.followPortal();
    // Comes after the portal step, so that a flight into a closing portal is seen as running and
    // left alone.
    this.followHome(previous);
  }

  /** Parks beside the target, and shows the label on arrival. */
  pointAt(target: DisplayPoint, { label, durationMs }: { label?: string | null; durationMs?: number }): void {
    this.showLabel(null);
    this.shapeDirector.onPointAt();
    // A held orb ignores the flight, and a later flight drops this callback; in both cases the
    // label stays hidden.
    this.motion.flyTo(this.pointingSpotOf(target), { durationMs, onArrive: () => this.showLabel(label ?? null) });
  }

  showLabel(pointLabel: string | null): void {
    this.view.setState({ pointLabel });
  }

  returnHome(): void {
    this.penStopTimeMs = performance.now();
    this.showLabel(null);
    this.shapeDirector.onReturnHome();
    if (this.isHome) this.motion.flyTo(this.restingPoint);
  }

  /** The orb holds the pen with which a drawing is being made. */
  followPen(penPoint: DisplayPoint | null): void {
    // A released orb that is still settling counts as dragged too; following the pen would cut its
    // spring short.
    if (!penPoint || !this.isHome || this.placement.portal || this.motion.isBeingDragged) return;
    if (performance.now() - this.penStopTimeMs < penStopMs) return;
    this.shapeDirector.onPointAt();
    this.motion.guideTo(this.pointingSpotOf(penPoint));
  }

  /** Sends the orb home if it is still beside a drawing that is closed or finished. */
  releasePen(): void {
    // A flight or drag begun since then has already cleared the guide, so the orb is not called
    // back from it.
    if (!this.isHome || !this.motion.isGuided) return;
    this.shapeDirector.onReturnHome();
    this.motion.flyTo(this.restingPoint);
  }

  /** Swells once. */
  pulse(): void {
    // `arch` is near 0 here and peaks at 0.5. Decaying by 0.94 per frame, the value passes that
    // peak after about 11 frames and then fades, which makes one swell.
    this.tourPulse = 0.999;
  }

  /** Takes over from an animation that still runs. */
  animateOrbScale(change: ScaleChange): void {
    // Begins at the scale shown now, so the size does not jump.
    this.scaleAnimation = new OrbScaleAnimation(this.look.scale, change);
  }

  isPointOverOrb(point: DisplayPoint): boolean {
    const { look, motion } = this;
    const isWithinReach = this.isHome && !this.placement.portal && !isFadingOut(this.view.getState());
    if (!isWithinReach || look.scale < minimumClickableScale) return false;
    // The reach follows the form and the swell: a head's 44.8 points shrink to about 36.7 in
    // mid-flight, at a scale of 0.82.
    return distance(point, motion.position) <= orbShapeHitRadius(look.shape, orbHitRadius) * motion.flightScale;
  }

  step(frameTimeMs: number, state: CompanionState | null, isHovered: boolean): void {
    const { look } = this;
    this.motion.step(frameTimeMs);
    this.shapeDirector.step(frameTimeMs);
    // Read after the director's step, so that the look gets this frame's weights.
    look.shape = this.shapeDirector.shapeState;
    // The animation is kept after it ends, when it goes on returning its final scale.
    if (this.scaleAnimation) look.scale = this.scaleAnimation.scaleAt(frameTimeMs);
    if (state) easeTowardMood(look, state);

    this.tourPulse *= tourPulseDecay;
    look.hover = lerp(look.hover, isHovered ? 1 : 0, hoverEasing);
    look.swell = hoverSwell * look.hover + pulseSwell * (this.mergePulse + arch(this.tourPulse));
  }

  dispose(): void {
    this.shapeDirector.dispose();
  }

  private pointingSpotOf(target: DisplayPoint): DisplayPoint {
    // The arrow and the sphere stop at different distances from the target.
    const offset = this.shapeDirector.pointingOffset(orbOffsetFromTarget);
    return translate(target, offset.x, offset.y);
  }

  private followPortal(): void {
    const phase = this.placement.portal?.phase;
    this.shapeDirector.onPortalChange(phase === 'opening' || phase === 'open');
    if (phase === 'opening') {
      this.motion.jumpTo(this.restingPoint);
      // Must be set before the animation is created, which takes the current scale as its start.
      this.look.scale = 0;
      this.animateOrbScale(growIntoPortal);
    } else if (phase === 'closing') {
      // The placement still has its portal in this phase, so the resting point is the portal's
      // centre.
      this.motion.flyTo(this.restingPoint, { durationMs: flightIntoPortalMs });
      this.animateOrbScale(shrinkWithPortal);
    } else if (!phase) {
      // With the portal gone the resting point is the home position again, and the orb grows there
      // after a short delay.
      this.motion.jumpTo(this.restingPoint);
      this.animateOrbScale(growBackHome);
    }
  }

  private followHome(previous: OrbPlacement): void {
    const { isHome, homePosition, portal } = this.placement;
    if (!isHome || this.motion.isFlying || this.motion.isHeld) return;
    // After a drop the new home may be the very point where the spring is settling; a flight would
    // interrupt it.
    if (this.motion.isSettlingAt(homePosition)) return;
    // The orb has just come to this display, so there is no earlier place here to fly from.
    if (!previous.isHome) this.motion.jumpTo(this.restingPoint);
    else if (!portal && distance(homePosition, previous.homePosition) > 0) this.motion.flyTo(homePosition);
  }
}
