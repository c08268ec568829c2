/*
 * Builds three space scenes: a body set circling a centre, a spiral of glowing stars and a black
 * hole with its disk. The orbit works on a part that already exists, while the other two make a
 * root of their own and hang their parts from it. Each hands its continuing motion to the scene as
 * an animation instead of computing later positions here.
 */
import { fullTurn } from '@common/numbers';
import { seededRandom } from '@common/seededRandom';
import { colorOr, countWithin, idOf, numberOr, type Options, optionsOf } from '../../arguments';
import { rad } from '../../arithmetic';
import { type SceneBuilder, withMembers } from '../sceneBuilder';
import { added, onCircle, turnedAbout, up, vec3 } from '../vectors';
import { kitRoot, labelParts, spinUpright } from './kit';

/**
 * A fixed seed makes the same options give the same galaxy again.
 */
const galaxySeed = 11;
/** How far round an arm winds, in radians. */
const armSweep = 2.2 * Math.PI;

/** Puts the body on a circle about the centre, draws that circle and sets the body going. */
export function orbit(scene: SceneBuilder, around: unknown, body: unknown, options: Options) {
  const target = idOf(body);
  if (target === null) return null;
  const center = vec3(around);
  const [x, , z] = added(vec3(optionsOf(body).pos, center), center, -1);
  // Without a given radius the body keeps its level distance from the centre: an offset of [3, 5,
  // 4] gives 5. A body standing on the centre gets 1.
  const radius = numberOr(options.radius, Math.hypot(x, z) || 1);
  // The start, the ring and the axis must share this lean, or the body would leave its drawn
  // circle.
  const lean = -numberOr(options.tilt, 0);

  const start = added(center, turnedAbout('z', lean, onCircle(radius, rad(options.angle))));
  // A part still in the queue is changed in place, so it first appears on the circle. Otherwise a
  // move of 0 seconds puts it there.
  const queued = scene.queue.queuedPart(target);
  if (queued) queued.position = start;
  else scene.queue.emit({ op: 'move', target, secs: 0, to: start });

  if (options.ring !== false) {
    const path = { pos: center, rot: [0, 0, lean], color: colorOr(options.ringColor, '#9aa0a8'), material: 'guide' };
    scene.addPart('torus', [radius, numberOr(options.ringThickness, 0.008)], path);
  }
  scene.animate(body, { orbit: { center, axis: turnedAbout('z', lean, up), speed: numberOr(options.speed, 0.08) } });
  return body;
}

export function galaxy(scene: SceneBuilder, options: Options) {
  const parent = kitRoot(scene, options);
  if (!parent) return null;
  const arms = countWithin(options.arms, 2, 1, 6);
  const stars = countWithin(options.stars, 160, 20, 320);
  const radius = numberOr(options.radius, 1.8);
  const starColors = [colorOr(options.color, '#9cc4ff'), '#ffffff', '#ffd9a0'];
  const core = { parent, color: colorOr(options.coreColor, '#ffe2a0'), material: 'glow' };
  scene.addPart('sphere', [0.14 * radius, 0.06 * radius, 0.14 * radius], core);

  // Stars draw from one sequence, so adding or reordering a draw in the loop changes the stars
  // that follow.
  const random = seededRandom(galaxySeed);
  for (let star = 0; star < stars; star++) {
    // A power below 1 pushes stars outwards: a draw of 0.5 becomes about 0.62.
    const outward = random() ** 0.7;
    // The spread narrows from 0.175 of the radius either way near the core to half that at the
    // rim.
    const scatter = (random() - 0.5) * 0.35 * radius * (1 - 0.5 * outward);
    const size = 0.012 + 0.026 * random();
    const height = (random() - 0.5) * 0.08 * radius;
    // Stars are dealt to the arms in turn. With two arms star 5 joins arm 1, half a turn round.
    const angle = armSweep * outward + (fullTurn * (star % arms)) / arms;
    const onArm = onCircle(radius * (0.12 + 0.88 * outward), angle, height);
    const pos = added(onArm, onCircle(scatter, angle - Math.PI / 2));
    scene.ball(size, { parent, pos, color: starColors[star % starColors.length], material: 'glow' });
  }
  spinUpright(scene, parent, numberOr(options.spin, 0.02));
  return parent;
}

export function blackHole(scene: SceneBuilder, options: Options) {
  const parent = kitRoot(scene, options);
  if (!parent) return null;
  const size = numberOr(options.size, 1);
  const upright = [90, 0, 0];
  const light = (color: string, rot: number[]) => ({ parent, color, rot, material: 'glow' });

  const horizon = scene.ball(0.5 * size, { parent, color: '#030303' });
  const diskLook = light(colorOr(options.color, '#ff9a3c'), [numberOr(options.tilt, 14), 0, 6]);
  // The inner edge at 0.72 leaves a gap round the horizon's 0.5 and the photon ring's 0.55.
  const disk = scene.addPart('ring', [0.72 * size, 2.1 * size], diskLook);
  const arcLook = { ...light(colorOr(options.color, '#ffb15c'), upright), pos: [0, 0, -0.12 * size] };
  const arc = scene.addPart('torus', [0.82 * size, 0.1 * size], arcLook);
  const photonRing = scene.addPart('torus', [0.55 * size, 0.025 * size], light('#fff2cc', upright));

  spinUpright(scene, disk, numberOr(options.spin, 0.08));
  labelParts(scene, options, [
    [horizon, 'event horizon'],
    [disk, 'accretion disk'],
    [arc, 'light bent over the top'],
  ]);
  return withMembers(parent, { horizon, disk, arc, photonRing });
}
