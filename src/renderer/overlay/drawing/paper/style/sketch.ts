import type { Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import rough from 'roughjs';
import type { Drawable, Op, Options } from 'roughjs/bin/core';

/** An area to fill with `color`, or a line to stroke with it. */
export interface SketchPath {
  d: string;
  color: string;
  strokeWidth: number;
  isFill: boolean;
  /** How many times the line goes over its shape. */
  passCount: number;
}

export interface SketchStyle {
  /** The same seed and shape wobble the same way every time. */
  seed: number;
  stroke: string;
  strokeWidth?: number;
  roughness?: number;
  bowing?: number;
  isSingleStroke?: boolean;
  fill?: string;
  fillStyle?: 'solid' | 'hachure';
  hachureGap?: number;
  hachureAngle?: number;
  fillWeight?: number;
}

const generator = rough.generator();
const seedModulus = 2_000_000_000;
const pathCommands: Record<Op['op'], string> = { move: 'M', lineTo: 'L', bcurveTo: 'C' };
const stepsPerUnit = 100;

function optionsFor(style: SketchStyle): Options {
  const { seed, stroke, strokeWidth = 1.8, roughness = 1.1, bowing = 1, fill, fillStyle = 'solid' } = style;
  const { hachureGap, hachureAngle, fillWeight } = style;
  return {
    // To the generator, seed 0 means a different wobble every time.
    seed: Math.max(1, Math.floor(seed) % seedModulus),
    stroke,
    strokeWidth,
    roughness,
    bowing,
    disableMultiStroke: style.isSingleStroke === true,
    preserveVertices: true,
    // The generator would miss an ellipse's radii by up to a twentieth, and so its wash and what stands on its line.
    curveFitting: 1,
    ...(fill && { fill, fillStyle }),
    ...(hachureGap && { hachureGap }),
    ...(fillWeight && { fillWeight }),
    ...(hachureAngle !== undefined && { hachureAngle }),
  };
}

/** Hatching comes back as lines, so it is drawn in like any other stroke. */
function toSketchPaths({ sets, options }: Drawable): SketchPath[] {
  const { stroke, strokeWidth, fill = stroke, fillWeight, disableMultiStroke } = options;
  return sets.map(({ type, ops }) => {
    const isOutline = type === 'path';
    const passCount = isOutline && !disableMultiStroke ? 2 : 1;
    return {
      d: pathData(isOutline ? inUnbrokenPasses(ops, passCount) : ops),
      color: isOutline ? stroke : fill,
      strokeWidth: !isOutline && fillWeight > 0 ? fillWeight : strokeWidth,
      isFill: type === 'fillPath',
      passCount,
    };
  });
}

/**
 * The generator lifts the pen after each side, and goes over one side twice before the next. Revealed like that, all
 * sides would spring up at once; joined into whole passes, the line runs around the shape as a hand draws it.
 */
function inUnbrokenPasses(ops: Op[], passCount: number): Op[] {
  const passes = Array.from({ length: passCount }, (): Op[] => []);
  let piece = -1;
  for (const step of ops) {
    if (step.op === 'move') piece++;
    passes[piece % passCount]?.push(step.op === 'move' && piece >= passCount ? { ...step, op: 'lineTo' } : step);
  }
  return passes.flat();
}

/** The generator's own writer takes longer than the sketching. */
function pathData(ops: Op[]): string {
  let d = '';
  for (const { op, data } of ops) {
    d += pathCommands[op];
    for (const coordinate of data) d += `${Math.round(coordinate * stepsPerUnit) / stepsPerUnit} `;
  }
  return d;
}

function roundedRectPathData({ x, y, width, height }: Rect, wantedRadius: number): string {
  const radius = Math.min(wantedRadius, width / 2, height / 2);
  const [right, bottom] = [x + width, y + height];
  const cornerTo = (toX: number, toY: number) => `A${radius} ${radius} 0 0 1 ${toX} ${toY}`;
  return [
    `M${x + radius} ${y}`,
    `H${right - radius} ${cornerTo(right, y + radius)}`,
    `V${bottom - radius} ${cornerTo(right - radius, bottom)}`,
    `H${x + radius} ${cornerTo(x, bottom - radius)}`,
    `V${y + radius} ${cornerTo(x + radius, y)}`,
  ].join(' ');
}

function pairs(points: readonly Point[]): [number, number][] {
  return points.map(({ x, y }) => [x, y]);
}

/** Hand-drawn shapes. Angles are in radians and grow clockwise, as y grows downward. */
export const sketch = {
  line: (from: Point, to: Point, style: SketchStyle) =>
    toSketchPaths(generator.line(from.x, from.y, to.x, to.y, optionsFor(style))),
  curve: (points: readonly Point[], style: SketchStyle) =>
    toSketchPaths(generator.curve(pairs(points), optionsFor(style))),
  polyline: (points: readonly Point[], style: SketchStyle) =>
    toSketchPaths(generator.linearPath(pairs(points), optionsFor(style))),
  polygon: (points: readonly Point[], style: SketchStyle) =>
    toSketchPaths(generator.polygon(pairs(points), optionsFor(style))),
  rect: ({ x, y, width, height }: Rect, style: SketchStyle) =>
    toSketchPaths(generator.rectangle(x, y, width, height, optionsFor(style))),
  roundedRect: (box: Rect, radius: number, style: SketchStyle) =>
    toSketchPaths(generator.path(roundedRectPathData(box, radius), optionsFor(style))),
  ellipse: ({ x, y }: Point, width: number, height: number, style: SketchStyle) =>
    toSketchPaths(generator.ellipse(x, y, width, height, optionsFor(style))),
  circle: ({ x, y }: Point, diameter: number, style: SketchStyle) =>
    toSketchPaths(generator.circle(x, y, diameter, optionsFor(style))),
  arc: ({ x, y }: Point, width: number, height: number, start: number, stop: number, style: SketchStyle) =>
    toSketchPaths(generator.arc(x, y, width, height, start, stop, false, optionsFor(style))),
};
