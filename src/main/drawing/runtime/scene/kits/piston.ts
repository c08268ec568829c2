/*
 * Builds an engine from a turning crank group and a piston, rod, sleeve and head that are its
 * siblings, not its children. Sizes derive from crank radius and bore, and heights are measured
 * from a pivot just in front of the crank disc. One crankSlider motion, set on the crank, names
 * the rod and piston by id, so those parts must exist before it is queued.
 */
import type { Vector3 } from '@common/drawing/scenePart';
import { colorOr, numberOr, type Options } from '../../arguments';
import { type SceneBuilder, withMembers } from '../sceneBuilder';
import { added, vec3 } from '../vectors';
import { labelParts } from './kit';

/** The piston and rod stand this far in front of the crank disc. */
const pinDepth = 0.1;
/**
 * Keeps the spark's period finite: at speed 0 it is 1 / 0.05 = 20.
 */
const slowestFlash = 0.05;

/** A one-cylinder engine. The crank-slider motion keeps its moving parts joined. */
export function piston(scene: SceneBuilder, options: Options) {
  const { parent } = options;
  // A stroke is twice the crank radius, so the usual 0.6 gives 0.3. An explicit crankRadius wins
  // over stroke.
  const radius = numberOr(options.crankRadius, numberOr(options.stroke, 0.6) / 2);
  const length = numberOr(options.rodLength ?? options.rod, 3.2 * radius);
  const bore = numberOr(options.bore ?? options.radius, 0.32);
  const base = vec3(options.pos ?? options.at, [0, 0.6, 0]);
  const speed = numberOr(options.speed, 0.5);

  const crank = scene.group({ pos: base, parent });
  if (!crank) return null;
  // The axis option lays these cylinders along z, so the disc faces the viewer and the pin points
  // forward.
  const onCrank = { parent: crank, axis: 'z', material: 'metal' };
  scene.addPart('cylinder', [1.25 * radius, 0.12], { ...onCrank, color: '#8f949c' });
  scene.addPart('cylinder', [0.06, 0.32], { ...onCrank, pos: [radius, 0, pinDepth], color: '#5a5f68' });

  // Uses the parent's coordinates, since the rod and piston don't hang from the crank group.
  const pivot = added(base, [0, 0, pinDepth]);
  const aboveTop = (y: number) => added(pivot, [0, radius + length + y, 0]);
  const metal = { parent, material: 'metal' };
  const sliderLook = { ...metal, pos: aboveTop(0.4 * bore), color: colorOr(options.color, '#c3c7cf') };
  const slider = scene.addPart('cylinder', [0.95 * bore, 1.1 * bore], sliderLook);
  const rod = scene.rod(added(pivot, [radius, 0, 0]), aboveTop(0), { ...metal, radius: 0.05, color: '#6b7079' });
  const sleeveHeight = 2 * radius + 1.6 * bore;
  const sleeveLook = { parent, pos: aboveTop(0.2 * bore), color: '#bfe3f5', material: 'glass' };
  const sleeve = scene.addPart('cylinder', [1.08 * bore, sleeveHeight], sleeveLook);
  // The motion needs both ids, so if either part was refused the crank stays still.
  if (slider && rod) {
    const joined = { crank: crank.id, rod: rod.id, piston: slider.id };
    scene.animate(crank, {
      crankSlider: { ...joined, radius, length, speed, phase: numberOr(options.phase, 0), pivot },
    });
  }

  // Half the sleeve's height above its centre is its top edge, where the head begins.
  const top = addCylinderHead(scene, parent, aboveTop(0.2 * bore + sleeveHeight / 2), bore);
  scene.animate(top.spark, { pulse: { amount: 0.6, period: 1 / Math.max(slowestFlash, Math.abs(speed)) } });
  labelParts(scene, options, [
    [sleeve, 'cylinder'],
    [slider, 'piston'],
    [rod, 'connecting rod'],
    [crank, 'crankshaft'],
    [top.intakeValve, 'intake valve'],
    [top.exhaustValve, 'exhaust valve'],
    [top.sparkPlug, 'spark plug'],
  ]);
  // The handle keeps the crank's id, so moving it addresses the crank group and not the sibling
  // parts.
  return withMembers(crank, { crank, piston: slider, rod, sleeve, ...top });
}

function addCylinderHead(scene: SceneBuilder, parent: unknown, head: Vector3, bore: number) {
  // Offsets are in bores from the head: at bore 0.32, (0.55, 0.7) lands 0.176 right and 0.224 up.
  const at = (x: number, y: number, color: string, material = 'metal') => {
    return { parent, pos: added(head, [x, y, 0], bore), color, material };
  };
  return {
    head,
    headBlock: scene.addPart('box', [2.6 * bore, 0.5 * bore, 2.2 * bore], at(0, 0.25, '#8f949c')),
    intakeValve: scene.addPart('cylinder', [0.035, 0.9 * bore], at(-0.55, 0.7, '#3b7ff0')),
    exhaustValve: scene.addPart('cylinder', [0.035, 0.9 * bore], at(0.55, 0.7, '#e5484d')),
    sparkPlug: scene.addPart('cylinder', [0.05, 0.8 * bore], at(0, 0.75, '#f5f5f2', 'glossy')),
    spark: scene.ball(0.06, at(0, -0.1, '#ffd23f', 'glow')),
  };
}
