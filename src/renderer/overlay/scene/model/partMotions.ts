/*
 * Adds repeating movement to the poses that parts rest in, as a function of the time since each
 * motion's start. `SceneModel.step` puts every part back to rest before `playMotions` runs, so
 * offsets never pile up from frame to frame; a second call without that rest would add them twice.
 * A linkage is posed last, because it sets three parts at once and replaces some of what was added
 * before.
 */
import type { PartMotion } from '@common/drawing/scenePart';
import { secondMs } from '@common/durations';
import { fullTurn } from '@common/numbers';
import { type Object3D, Vector3 } from 'three';
import type { SceneEffects } from '../sceneEffects';
import { type PartViews, upAxis } from './partView';

/** Plays every motion on top of the resting poses. True when any plays or waits for its start. */
export function playMotions(motions: SceneEffects['motions'], views: PartViews, now: number): boolean {
  let isAmbient = false;
  for (const { target, motion, startMs } of motions) {
    const view = views.get(target);
    if (view?.revealAt === undefined) continue;
    // Set before the start is checked, so a revealed part whose motion is still to come already
    // counts.
    isAmbient = true;
    if (now < startMs) continue;
    const seconds = (now - startMs) / secondMs;
    poseNode(view.node, motion, seconds);
    if (motion.crankSlider) driveCrank(motion.crankSlider, views, seconds);
  }
  return isAmbient;
}

/**
 * Turns are applied in the node's own space. An orbit carries the position round but leaves the
 * orientation alone, and sliding and bobbing come after it, so their offsets are not carried
 * round.
 */
function poseNode(node: Object3D, { spin, orbit, swing, oscillate, pulse, bob }: PartMotion, seconds: number): void {
  const wave = ({ amount, period, phase = 0 }: { amount: number; period: number; phase?: number }) =>
    amount * Math.sin(fullTurn * (seconds / period + phase));

  if (spin) node.rotateOnAxis(new Vector3(...spin.axis), fullTurn * spin.speed * seconds);
  if (orbit) {
    const center = new Vector3(...orbit.center);
    const angle = fullTurn * orbit.speed * seconds;
    node.position
      .sub(center)
      .applyAxisAngle(new Vector3(...orbit.axis), angle)
      .add(center);
  }
  if (swing) node.rotateOnAxis(new Vector3(...swing.axis), wave(swing));
  if (oscillate) node.position.addScaledVector(new Vector3(...oscillate.axis), wave(oscillate));
  if (pulse) node.scale.setScalar(1 + wave(pulse));
  if (bob) node.position.y += wave(bob);
}

/** The crank turns about z, the piston slides on the vertical through the pivot, and the rod joins the two. */
function driveCrank(linkage: NonNullable<PartMotion['crankSlider']>, views: PartViews, seconds: number): void {
  const [crank, rod, piston] = [linkage.crank, linkage.rod, linkage.piston].map((id) => views.get(id));
  if (!crank || !rod || !piston) return;

  const { radius, length, speed, phase } = linkage;
  const pivot = new Vector3(...linkage.pivot);
  const angle = fullTurn * (seconds * speed + phase);
  const sideways = radius * Math.cos(angle);
  const pin = new Vector3(sideways, radius * Math.sin(angle), 0).add(pivot);
  // Pythagoras with the rod as the long side: radius 0.3, length 1 and angle 0 put the top at
  // 0.954 above the pivot. The floor of 0 avoids NaN when the crank reaches further sideways than
  // the rod is long.
  const top = pivot.clone().setY(pin.y + Math.sqrt(Math.max(0, length ** 2 - sideways ** 2)));
  // The piston's resting place counts as the top of its stroke, so its offset is zero or negative:
  // 0.954 - 1.3 = -0.346 in that example.
  const topDeadCenter = pivot.y + radius + length;
  const span = top.clone().sub(pin);

  crank.node.quaternion.copy(crank.baseQuaternion);
  crank.node.rotateZ(angle);
  piston.node.position.copy(piston.basePosition).y += top.y - topDeadCenter;
  rod.node.position.lerpVectors(pin, top, 0.5);
  rod.node.scale.set(1, span.length() / Math.max(0.001, rod.builtLength), 1);
  // `normalize` changes `span` in place, so its length has to be read before this.
  rod.node.quaternion.setFromUnitVectors(upAxis, span.normalize());
}
