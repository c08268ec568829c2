import type { Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';

/** The pale shade, the full colour, or paper white, which covers the fills beneath it. */
export type IconFill = 'tint' | 'solid' | 'paper';

/** One drawing step of an icon, on a grid of `iconGridSize` units with y downward. */
export type IconPrimitive = { fill?: IconFill; isDetail?: boolean } & (
  | { type: 'polyline' | 'polygon' | 'curve'; points: Point[] }
  | { type: 'rect'; box: Rect; radius: number }
  | { type: 'ellipse'; center: Point; width: number; height: number }
  | { type: 'arc'; center: Point; width: number; height: number; start: number; stop: number }
);

export const iconGridSize = 48;

/** Points, or their coordinates written as in SVG: "8,22 24,8". */
type Outline = string | Point[];

function pointsOf(outline: Outline): Point[] {
  if (typeof outline !== 'string') return outline;
  return outline.split(' ').map((pair) => {
    const [x = 0, y = 0] = pair.split(',').map(Number);
    return { x, y };
  });
}

/** Left out of a tiny icon, where it would only be a blot. */
export function detail(step: IconPrimitive): IconPrimitive {
  return { ...step, isDetail: true };
}

export function line(outline: Outline): IconPrimitive {
  return { type: 'polyline', points: pointsOf(outline) };
}

export function polygon(outline: Outline, fill?: IconFill): IconPrimitive {
  return { type: 'polygon', points: pointsOf(outline), fill };
}

export function curve(outline: Outline): IconPrimitive {
  return { type: 'curve', points: pointsOf(outline) };
}

/** A closed curve. It has a corner where it begins, which gives a drop or a flame its tip. */
export function blob(outline: Outline, fill?: IconFill): IconPrimitive {
  const points = pointsOf(outline);
  return { type: 'curve', points: [...points, ...points.slice(0, 1)], fill };
}

export function rect(x: number, y: number, width: number, height: number, radius = 0, fill?: IconFill): IconPrimitive {
  return { type: 'rect', box: { x, y, width, height }, radius, fill };
}

export function ellipse(x: number, y: number, width: number, height: number, fill?: IconFill): IconPrimitive {
  return { type: 'ellipse', center: { x, y }, width, height, fill };
}

export function circle(x: number, y: number, diameter: number, fill?: IconFill): IconPrimitive {
  return ellipse(x, y, diameter, diameter, fill);
}

/** `from` and `to` are in half turns, clockwise from the right: 1 to 2 is the upper half. */
export function arc(x: number, y: number, width: number, height: number, from: number, to: number): IconPrimitive {
  return { type: 'arc', center: { x, y }, width, height, start: from * Math.PI, stop: to * Math.PI };
}
