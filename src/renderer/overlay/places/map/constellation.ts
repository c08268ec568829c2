import { distance, type Point } from '@common/geometry/point';
import { fullTurn } from '@common/numbers';
import type { Place } from '@common/places/place';
import { hash, seeded } from './seededRandom';

const fullWeight = 40;
const fewestNodes = 6;
const mostNodes = 24;
const shapeSalt = 7;

/** Its position lies within the unit circle. */
export interface ShapeNode extends Point {
  size: number;
  /** Of its twinkle, in radians. */
  phase: number;
}

interface Shape {
  nodes: ShapeNode[];
  links: [ShapeNode, ShapeNode][];
}

const shapeCache = new Map<string, Shape>();

/** From 0 for an empty place to 1 for one that holds a lot. */
export function fullnessOf({ weight }: Pick<Place, 'weight'>): number {
  return Math.min(1, weight / fullWeight);
}

/** A place's own constellation. It gains points as the place grows, and keeps those that it had. */
export function shapeFor(place: Pick<Place, 'id' | 'weight'>): Shape {
  const count = fewestNodes + Math.round(fullnessOf(place) * (mostNodes - fewestNodes));
  const key = `${place.id}:${count}`;
  const shape = shapeCache.get(key) ?? buildShape(seeded(hash(place.id, shapeSalt)), count);
  shapeCache.set(key, shape);
  return shape;
}

function buildShape(random: () => number, count: number): Shape {
  const nodes = Array.from({ length: count }, () => {
    const angle = random() * fullTurn;
    // The root spreads the points evenly over the disc.
    const radius = Math.sqrt(random());
    const size = 1.2 + random() * 2.6;
    return { x: Math.cos(angle) * radius, y: Math.sin(angle) * radius, size, phase: random() * fullTurn };
  });
  const links = nodes.flatMap((node, index): Shape['links'] => {
    const nearest = nodes
      .filter((other) => other !== node)
      .reduce((best, other) => (distance(node, other) < distance(node, best) ? other : best));
    return index < nodes.indexOf(nearest) ? [[node, nearest]] : [];
  });
  return { nodes, links };
}
