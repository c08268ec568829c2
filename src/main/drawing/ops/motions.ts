/*
 * Reads the two ops that set drawn things in motion, move and animate. Both look up their target
 * on the board first and give null, without a note, when it is not there. A move works out an
 * absolute end place and writes it into the target's own record, while an animate leaves the part
 * as it is and adds an item of its own to the board.
 */
import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { PartMotion, ScenePart, Vector3 } from '@common/drawing/scenePart';
import type { PointPair } from '@common/drawing/screenMark';
import { isRecord } from '@common/json';
import type { DrawingBoard } from '../drawingBoard';
import { cardPoint } from '../paperLimits';
import { maximumMoveSecs, motionPeriodRange } from '../protocol';
import { added, axisVector, origin, up } from '../runtime/scene/vectors';
import { drawnAt, leaveOut, type OpReader } from './opReading';
import { type Fields, fieldsOf, num, vec2, vec3 } from './values';

type Glide = Pick<DrawingItemOf<'move'>, 'to' | 'rotation'>;

/** The board's record takes the new place at once, so that a later `by` and the inventory start from there. */
export const readMove: OpReader = (op, reading) => {
  const { id, board } = reading;
  const target = drawnAt(board, op.target);
  if (!target) return null;

  let glide: Glide | null;
  // Arrows, dividers, highlights and cross-outs have no x of their own, so they end up at the note
  // below.
  if (target.type === 'part') glide = movePart(target.part, op);
  else if (target.type === 'paperItem' && 'x' in target.item) glide = moveOnCard(target.item, op);
  else return leaveOut(reading, 'move works on 3D parts and things on the paper');
  return glide && { type: 'move', id, target: target.id, ...glide, secs: num(op.secs, 1, 0, maximumMoveSecs) };
};

function movePart(part: ScenePart, op: Fields): Glide {
  const glide: { to?: Vector3; rotation?: Vector3 } = {};
  // An absolute `to` wins over a relative `by`. A part at [1, 0, 0] moved by [0, 2, 0] glides to
  // [1, 2, 0], and the same op again takes it to [1, 4, 0], because the position is stored below.
  if (Array.isArray(op.to)) glide.to = vec3(op.to, part.position);
  else if (Array.isArray(op.by)) glide.to = added(part.position, vec3(op.by, origin));
  if (Array.isArray(op.rotation)) glide.rotation = vec3(op.rotation, part.rotation);
  part.position = glide.to ?? part.position;
  part.rotation = glide.rotation ?? part.rotation;
  return glide;
}

function moveOnCard(item: { x: number; y: number }, op: Fields): Glide | null {
  const by = vec2(op.by);
  // Here too `to` wins. With neither a usable `to` nor a usable `by` there is no move at all.
  const wanted: PointPair | undefined = vec2(op.to) ?? (by && [item.x + by[0], item.y + by[1]]);
  if (!wanted) return null;
  const to = cardPoint(wanted);
  // The record gets the very point that the glide ends at, after cardPoint, so the two cannot
  // drift apart.
  [item.x, item.y] = to;
  return { to };
}

export const readAnimate: OpReader = (op, reading) => {
  const { id, board } = reading;
  const target = drawnAt(board, op.target);
  if (!target) return null;
  if (target.type !== 'part') return leaveOut(reading, 'animate works on 3D parts');

  const asked = fieldsOf(op.motion);
  // Crank, rod and piston of a linkage on the board take no other motion, as it would work against
  // the one that drives them. An op that brings a crankSlider itself is let through.
  if (!isRecord(asked.crankSlider) && isDrivenByCrank(board, target.id)) {
    return leaveOut(
      reading,
      'the engine already moves its piston, rod and crank together, so that extra motion was left out',
    );
  }
  const motion = motionFrom(asked, board);
  // The values are tested rather than the keys, because a linkage with a missing part leaves a
  // crankSlider key that holds undefined.
  if (!Object.values(motion).some(Boolean)) return leaveOut(reading, 'an animate had no motion it could use');
  return board.remember({ type: 'animate', id, target: target.id, motion });
};

function isDrivenByCrank(board: DrawingBoard, partId: string): boolean {
  return board
    .all('animate')
    .some(
      ({ motion: { crankSlider: driven } }) => driven && [driven.crank, driven.rod, driven.piston].includes(partId),
    );
}

const axisOf = (kind: Fields) => axisVector(vec3(kind.axis, up));
/**
 * A negative speed is allowed and turns the other way.
 */
const speedOf = (kind: Fields, usual: number) => num(kind.speed, usual, -5, 5);
const periodOf = (kind: Fields, usual: number) => num(kind.period, usual, ...motionPeriodRange);
const phaseOf = (kind: Fields) => num(kind.phase, 0, -10, 10);

function motionFrom(
  { spin, orbit, oscillate, swing, pulse, bob, crankSlider }: Fields,
  board: DrawingBoard,
): PartMotion {
  // The kinds do not exclude each other, so one op can combine several. An empty record is enough
  // to ask for one: `spin: {}` turns about the up axis at 0.25.
  const motion: PartMotion = {};
  if (isRecord(spin)) motion.spin = { axis: axisOf(spin), speed: speedOf(spin, 0.25) };
  if (isRecord(orbit)) {
    motion.orbit = { center: vec3(orbit.center, origin), axis: axisOf(orbit), speed: speedOf(orbit, 0.1) };
  }
  if (isRecord(oscillate)) motion.oscillate = toAndFro(oscillate, num(oscillate.amount, 0.2, -50, 50), 1.5);
  if (isRecord(swing)) motion.swing = toAndFro(swing, num(swing.amount, 0.35, -6.3, 6.3), 1.6);
  if (isRecord(pulse)) motion.pulse = { amount: num(pulse.amount, 0.08, 0, 2), period: periodOf(pulse, 1.2) };
  if (isRecord(bob)) motion.bob = { amount: num(bob.amount, 0.08, 0, 20), period: periodOf(bob, 2.4) };
  if (isRecord(crankSlider)) motion.crankSlider = linkageFrom(crankSlider, board);
  return motion;
}

function toAndFro(kind: Fields, amount: number, usualPeriod: number) {
  return { axis: axisOf(kind), amount, period: periodOf(kind, usualPeriod), phase: phaseOf(kind) };
}

function linkageFrom(kind: Fields, board: DrawingBoard): PartMotion['crankSlider'] {
  const [crank, rod, piston] = [kind.crank, kind.rod, kind.piston].map((reference) => drawnAt(board, reference));
  // All three references must name parts on the board; with one of them missing there is no
  // linkage, not half of one.
  if (crank?.type !== 'part' || rod?.type !== 'part' || piston?.type !== 'part') return undefined;
  return {
    crank: crank.id,
    rod: rod.id,
    piston: piston.id,
    radius: num(kind.radius, 0.3, 0.01, 50),
    length: num(kind.length, 1, 0.02, 100),
    speed: speedOf(kind, 0.5),
    phase: phaseOf(kind),
    pivot: vec3(kind.pivot, origin),
  };
}
