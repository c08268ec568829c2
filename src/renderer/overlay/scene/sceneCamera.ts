import type { Size } from '@common/geometry/rect';
import { lerp } from '@common/numbers';
import { MathUtils, PerspectiveCamera, Vector3 } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import type { ModelExtent } from './model/modelExtent';

export type InteractionPhase = 'start' | 'end';

/** The points that the model leaves clear on either side, and above and below. */
export interface StageMargins {
  beside: number;
  above: number;
}

interface CameraListener {
  onInteraction(phase: InteractionPhase): void;
  onChange(): void;
}

const cameraFov = 30;
const viewDirection = new Vector3(0.82, 0.58, 1.55).normalize();
const flatViewDirection = new Vector3(0.55, 1.45, 1.25).normalize();
/** A model lower than this share of its width is looked at from above. */
const flatShare = 0.22;
const minimumFramingRadius = 0.4;
const framingMargin = 1.12;
/** The camera's distance, in radii of the model. */
const closestZoom = 1.6;
/** Whatever margins are asked for, a model keeps this share of the stage. */
const minimumModelShare = 0.42;
/** The share of the way that is eased in a sixtieth of a second. */
const easingShare = 0.08;

/** From how far a sphere spans this share of the stage's height. */
function distanceToFit(radius: number, share: number): number {
  return radius / Math.sin(Math.atan(Math.tan(MathUtils.degToRad(cameraFov / 2)) * share));
}

/** Frames the model, turns it slowly once it is built, and gives way to the user's own turning and zooming. */
export class SceneCamera {
  readonly camera = new PerspectiveCamera(cameraFov, 1, 0.05, 400);
  framingRadius = 1.6;
  isUserControlling = false;
  hasUserMoved = false;

  private readonly controls: OrbitControls;
  private readonly goalTarget = new Vector3(0, 0.8, 0);
  private goalDirection = viewDirection;
  private goalDistance = 7;
  private levelRadius = 0;
  private margins: StageMargins = { beside: 0, above: 0 };
  private size: Size = { width: 1, height: 1 };

  constructor(canvas: HTMLElement | null, listener: CameraListener) {
    this.controls = Object.assign(new OrbitControls(this.camera, canvas), {
      enableDamping: true,
      dampingFactor: easingShare,
      enablePan: false,
      rotateSpeed: 0.7,
      zoomSpeed: 0.7,
      autoRotateSpeed: 1.6,
    });
    this.jumpToGoal();
    for (const phase of ['start', 'end'] as const) {
      this.controls.addEventListener(phase, () => {
        this.isUserControlling = phase === 'start';
        this.hasUserMoved = true;
        this.controls.autoRotate = false;
        listener.onInteraction(phase);
        listener.onChange();
      });
    }
    this.controls.addEventListener('change', listener.onChange);
  }

  /** The camera eases there over the next frames. */
  frame({ frameBox, radius, levelRadius }: ModelExtent, margins: StageMargins): void {
    const { x, y, z } = frameBox.getSize(new Vector3());
    this.goalDirection = y < flatShare * Math.max(x, z) ? flatViewDirection : viewDirection;
    frameBox.getCenter(this.goalTarget);
    this.framingRadius = Math.max(minimumFramingRadius, radius);
    this.levelRadius = levelRadius;
    this.margins = margins;
    this.applyFraming();
  }

  resize(size: Size): void {
    this.size = size;
    this.camera.aspect = size.width / size.height;
    this.applyFraming();
    this.jumpToGoal();
  }

  jumpToGoal(): void {
    this.controls.target.copy(this.goalTarget);
    this.placeCamera(this.goalDirection, this.goalDistance);
  }

  resetView(): void {
    this.hasUserMoved = false;
    this.controls.autoRotate = false;
    this.placeCamera(this.goalDirection, this.goalDistance);
  }

  /** True while the camera moves for another reason than the turntable. */
  step(elapsedSeconds: number, isTurntableOn: boolean): boolean {
    this.controls.autoRotate = isTurntableOn;
    const isEasing = !this.hasUserMoved && this.ease(1 - (1 - easingShare) ** (60 * elapsedSeconds), isTurntableOn);
    const isCoasting = this.controls.update(elapsedSeconds) && !isTurntableOn;
    this.camera.updateMatrixWorld();
    return isEasing || isCoasting;
  }

  dispose(): void {
    this.controls.dispose();
  }

  private applyFraming(): void {
    const { aspect } = this.camera;
    const shareLeftBy = (margin: number, side: number) => Math.max(minimumModelShare, 1 - (2 * margin) / side);
    this.goalDistance = Math.max(
      distanceToFit(this.framingRadius, Math.min(1, aspect)) * framingMargin,
      distanceToFit(this.framingRadius, shareLeftBy(this.margins.above, this.size.height)),
      distanceToFit(this.levelRadius, aspect * shareLeftBy(this.margins.beside, this.size.width)),
    );
    // From inside the model its bounds mean nothing, and the stage would lose the mouse and its pill.
    this.controls.minDistance = closestZoom * this.framingRadius;
    // A very large model must not fall behind the far plane, nor be zoomed out of sight.
    this.controls.maxDistance = 4 * this.goalDistance;
    this.camera.far = Math.max(400, this.controls.maxDistance + this.framingRadius);
    this.camera.updateProjectionMatrix();
  }

  private ease(share: number, isTurntableOn: boolean): boolean {
    const { target } = this.controls;
    const direction = this.camera.position.clone().sub(target);
    const distance = lerp(direction.length(), this.goalDistance, share);
    const isTurning = direction.normalize().distanceTo(this.goalDirection) > 0.002 && !isTurntableOn;
    if (isTurning) direction.lerp(this.goalDirection, share).normalize();
    target.lerp(this.goalTarget, share);
    this.placeCamera(direction, distance);
    return isTurning || target.distanceTo(this.goalTarget) > 0.001 || Math.abs(distance - this.goalDistance) > 0.002;
  }

  private placeCamera(direction: Vector3, distance: number): void {
    this.camera.position.copy(this.controls.target).addScaledVector(direction, distance);
    this.camera.lookAt(this.controls.target);
  }
}
