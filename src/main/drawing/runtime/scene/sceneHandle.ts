/*
 * Opens 3D scenes and makes the handles that programs build on. `scene3d` queues a `scene` op and
 * returns a handle only if the queue takes it, while `makeScene` makes a handle for a given id
 * without queuing a scene. The primitives and kits on one handle share a single `SceneBuilder`,
 * and loose arguments pass through `optionsOf` on the way to a kit.
 */
import { isFiniteNumber } from '@common/numbers';
import { maximumSceneTitleLength, usualFreeStage } from '../../protocol';
import { idOf, numberOr, type Options, optionsOf, textOf } from '../arguments';
import type { OpQueue } from '../opQueue';
import { dna } from './kits/dna';
import { flame } from './kits/flame';
import { gears } from './kits/gears';
import { lattice } from './kits/lattice';
import { spring, wheel } from './kits/machineParts';
import { molecule } from './kits/molecule';
import { piston } from './kits/piston';
import { rocket } from './kits/rocket';
import { blackHole, galaxy, orbit } from './kits/space';
import { primitives } from './primitives';
import { SceneBuilder } from './sceneBuilder';

export function scene3d(queue: OpQueue, given: unknown) {
  const { title, at } = optionsOf(given);
  const id = queue.newId('s');
  const words = title ? textOf(title, maximumSceneTitleLength) : undefined;
  return queue.emit({ op: 'scene', id, at: placementOf(optionsOf(at)), title: words }) ? makeScene(queue, id) : null;
}

/**
 * The paper test comes first, so a paper's own `x` can't turn it into a free stage. Without a
 * finite `x` the rest of `at` is ignored; `{ x: 50, width: 300 }` gives y 0, w 300 and the usual
 * height.
 */
function placementOf(at: Options) {
  if (at.kind === 'paper') return { paper: idOf(at) };
  if (!isFiniteNumber(at.x)) return 'auto';
  const w = numberOr(at.w ?? at.width, usualFreeStage.w);
  const h = numberOr(at.h ?? at.height, usualFreeStage.h);
  return { x: at.x, y: numberOr(at.y, 0), w, h };
}

/** A handle that builds on the scene, whichever beat or turn opened it. */
export function makeScene(queue: OpQueue, id: string) {
  const scene = new SceneBuilder(queue, id);
  const kit =
    <Made>(build: (scene: SceneBuilder, options: Options) => Made) =>
    (options: unknown) =>
      build(scene, optionsOf(options));

  // Later keys win, so a kit would replace a primitive of the same name.
  return Object.freeze({
    id,
    kind: 'scene',
    ...primitives(scene),
    dna: kit(dna),
    gears: (list: unknown, options: unknown) => gears(scene, list, optionsOf(options)),
    molecule: (formula: unknown, options: unknown) => molecule(scene, formula, optionsOf(options)),
    orbit: (center: unknown, body: unknown, options: unknown) => orbit(scene, center, body, optionsOf(options)),
    spring: kit(spring),
    lattice: (kind: unknown, size: unknown, options: unknown) => lattice(scene, kind, size, optionsOf(options)),
    galaxy: kit(galaxy),
    wheel: kit(wheel),
    blackHole: kit(blackHole),
    piston: kit(piston),
    flame: kit(flame),
    rocket: kit(rocket),
  });
}
