import type { Point } from '@common/geometry/point';
import { cursorFormOffsetFromTarget, type OrbShapeState } from '@renderer/shared/orb/orbShape';
import { OrbShapeMorph } from './orbShapeMorph';

/** The head outlasts the pauses between sentences. */
const speakingLingerMs = 1400;

/** Chooses the orb's form: an arrow while it is out pointing, a head while it talks, else the sphere. */
export class OrbShapeDirector {
  private readonly morph = new OrbShapeMorph();
  private isEnabled = false;
  private isPointing = false;
  private isInPortal = false;
  private isSpeaking = false;
  private speakingLingerTimer: ReturnType<typeof setTimeout> | undefined;

  /** Null while the orb is a plain sphere for good, which the renderer draws more cheaply. */
  get shapeState(): OrbShapeState | null {
    const { morph } = this;
    return this.isEnabled || morph.isMorphing || morph.targetShape !== 'sphere' ? morph.state : null;
  }

  step(frameTimeMs: number): void {
    if (this.shapeState) this.morph.step(frameTimeMs);
  }

  /** How far from a target the orb's centre stops. */
  pointingOffset(sphereOffset: Point): Point {
    return this.isEnabled ? cursorFormOffsetFromTarget : sphereOffset;
  }

  setEnabled(isEnabled: boolean): void {
    this.isEnabled = isEnabled;
    this.applyForm();
  }

  onPointAt(): void {
    this.isPointing = true;
    this.applyForm();
  }

  onReturnHome(): void {
    this.isPointing = false;
    this.setSpeaking(false);
  }

  onPortalChange(isInPortal: boolean): void {
    this.isInPortal = isInPortal;
    this.applyForm();
  }

  onSpeakingChange(isSpeaking: boolean): void {
    if (isSpeaking) {
      this.setSpeaking(true);
    } else if (this.isSpeaking) {
      clearTimeout(this.speakingLingerTimer);
      this.speakingLingerTimer = setTimeout(() => this.setSpeaking(false), speakingLingerMs);
    }
  }

  dispose(): void {
    clearTimeout(this.speakingLingerTimer);
  }

  private setSpeaking(isSpeaking: boolean): void {
    clearTimeout(this.speakingLingerTimer);
    this.isSpeaking = isSpeaking;
    this.applyForm();
  }

  private applyForm(): void {
    if (!this.isEnabled) this.morph.setShape('sphere');
    else if (this.isPointing) this.morph.setShape('cursor', { cursorAngle: 0 });
    else this.morph.setShape(this.isInPortal || this.isSpeaking ? 'head' : 'sphere');
  }
}
