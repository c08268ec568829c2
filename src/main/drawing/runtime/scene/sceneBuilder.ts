/*
 * Turns requests for shapes into part ops on a shared queue and gives back frozen handles that
 * name them. The shape methods end in addPart, which settles look and place, emits the part and
 * then its copies. Labels and part changes go straight into a part that is still queued where
 * possible, and labels otherwise become ops of their own. A handle's id is what later calls use to
 * find the part again.
 */
import type { PartMotion, ScenePartShape, Vector3 } from '@common/drawing/scenePart';
import { listOf } from '@common/json';
import { clamp } from '@common/numbers';
import { maximumPartLabelLength, maximumPartPoints, type RequestedPart } from '../../protocol';
import { materialColors } from '../../sceneColors';
import { colorOr, idOf, numberWithin, type Options, textOf } from '../arguments';
import type { OpQueue } from '../opQueue';
import { copiesOf } from './partCopies';
import { added, negligibleLength, origin, scaled, up, vec3 } from './vectors';

/** A snapshot: it does not follow later moves. */
export interface PartHandle {
  id: string;
  kind: 'part';
  scene: string;
  shape: ScenePartShape;
  pos: Vector3;
  x: number;
  y: number;
  z: number;
  /** A repeated part stands for all its copies; this is the first of them by itself. */
  first?: PartHandle;
  /**
   * Holds the repeats without the original, which is in first.
   */
  copies?: PartHandle[];
}

type ShapeFields = Pick<RequestedPart, 'points' | 'radius' | 'closed' | 'depth' | 'ends' | 'text' | 'arc'>;

/** For parts made without a colour: yellow, blue, red, green, orange, purple, teal, pink. */
export const toyPalette = ['#f6c33c', '#3b7ff0', '#e5484d', '#3fae5a', '#f08a2c', '#8b5cf6', '#1fb5a3', '#f27eb0'];

const maximumMaterialLength = 12;
const sizeRange = [0.001, 200] as const;
const radiusRange = [0.002, 5] as const;
/**
 * Rotations that lay an upright shape along x or z. Any other axis, y included, adds no turn.
 */
const axisTurns = new Map<unknown, Vector3>([
  ['x', [0, 0, 90]],
  ['z', [90, 0, 0]],
]);

/** Makes the parts of one scene. Its methods give null when the turn's budget of ops is spent. */
export class SceneBuilder {
  /**
   * Counts emitted parts other than groups, copies included, to choose the next toy colour.
   */
  private paletteCount = 0;

  constructor(
    readonly queue: OpQueue,
    readonly sceneId: string,
  ) {}

  addPart(shape: ScenePartShape, size: number[], options: Options, fields?: ShapeFields): PartHandle | null {
    const material = textOf(options.material, maximumMaterialLength) || 'matte';
    // A material with a colour of its own beats the palette. The palette wraps round, so the ninth
    // part has the first colour again.
    const usualColor = materialColors.get(material) ?? toyPalette[this.paletteCount % toyPalette.length] ?? '';
    const part: RequestedPart = {
      shape,
      size: size.map((value) => clamp(value, ...sizeRange)),
      position: vec3(options.pos ?? options.at ?? options.position ?? origin),
      rotation: added(vec3(options.rot ?? options.rotation ?? origin), axisTurns.get(options.axis) ?? origin),
      color: colorOr(options.color, usualColor),
      material,
      parent: idOf(options.parent) ?? undefined,
      label: options.label ? textOf(options.label, maximumPartLabelLength) : undefined,
      ...fields,
    };
    // The original goes first because its copies refer to it by id.
    const handle = this.emit(part);
    if (!handle || shape === 'group') return handle;
    // A copy refused by the queue is left out of the list, so copies may be shorter than was asked
    // for.
    const copies = copiesOf(part, options).flatMap((copy) => this.emit({ ...copy, copyOf: handle.id }) ?? []);
    return copies.length > 0 ? withMembers(handle, { first: handle, copies }) : handle;
  }

  group(options: Options): PartHandle | null {
    return this.addPart('group', [], options);
  }

  ball(radius: number, options: Options): PartHandle | null {
    return this.addPart('sphere', [radius, radius, radius], options);
  }

  tube(through: unknown, options: Options): PartHandle | null {
    // The NaN fallback marks points without a usable x or y so that the filter can drop them,
    // while a missing z is simply 0. Dropping comes before the cut, so bad points don't use up the
    // limit.
    const points = listOf(through)
      .map((point) => vec3(point, [Number.NaN, Number.NaN, 0]))
      .filter(([x, y]) => !Number.isNaN(x + y))
      .slice(0, maximumPartPoints);
    if (points.length < 2) return this.refuse('s.tube needs at least two points');
    const radius = numberWithin(options.radius ?? options.thickness, 0.05, ...radiusRange);
    return this.addPart('tube', [], options, { points, radius, closed: Boolean(options.closed) });
  }

  rod(start: unknown, end: unknown, options: Options): PartHandle | null {
    const from = vec3(start);
    const to = vec3(end, up);
    const length = Math.hypot(...added(to, from, -1));
    // A rod this short has no direction to point in. It gives null without a note.
    if (length < negligibleLength) return null;
    const radius = numberWithin(options.radius ?? options.thickness, 0.04, ...radiusRange);
    // The place comes from the ends: [0, 0, 0] to [0, 2, 0] is centred on [0, 1, 0]. The rot and
    // axis set here override the caller's, which would compete with the ends.
    const placed = { ...options, pos: scaled(added(from, to), 0.5), rot: origin, axis: 'y' };
    return this.addPart(options.round ? 'capsule' : 'cylinder', [radius, length], placed, { ends: [from, to] });
  }

  label(handle: unknown, words: unknown): void {
    const target = idOf(handle);
    if (target === null) return;
    const text = textOf(words, maximumPartLabelLength);
    // A label on a queued part is written into it and costs no op of its own.
    const queued = this.queue.queuedPart(target);
    if (queued) queued.label = text;
    else this.queue.emit({ op: 'label', target, text });
  }

  /** For parts of this beat that were made one by one. It is written on the first, and means them all. */
  labelAlike([first, ...others]: unknown[], words: string): void {
    this.label(first, words);
    for (const other of others) {
      const queued = this.queue.queuedPart(idOf(other) ?? '');
      // The check against first keeps a part listed twice from becoming a copy of itself.
      if (queued && other !== first) queued.copyOf = idOf(first) ?? undefined;
    }
  }

  animate(handle: unknown, motion: PartMotion): void {
    const target = idOf(handle);
    if (target !== null) this.queue.emit({ op: 'animate', target, motion });
  }

  refuse(note: string): null {
    this.queue.note(note);
    return null;
  }

  private emit(part: RequestedPart): PartHandle | null {
    const id = this.queue.newId('m');
    const { sceneId: scene } = this;
    if (!this.queue.emit({ op: 'part', id, scene, part })) return null;
    // Counted after the queue accepts the part, so a refused one doesn't use up a colour.
    if (part.shape !== 'group') this.paletteCount++;
    const [x, y, z] = part.position;
    // The handle gets its own position array, so later changes to the queued part's position don't
    // reach it.
    const handle: PartHandle = { id, kind: 'part', scene, shape: part.shape, pos: [x, y, z], x, y, z };
    return Object.freeze(handle);
  }
}

export function withMembers<Members extends object>(handle: PartHandle, members: Members): PartHandle & Members {
  // Makes a new object and leaves the given handle as it was. A member with the same name as a
  // handle field replaces that field.
  return Object.freeze({ ...handle, ...members });
}
