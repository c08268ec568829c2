/*
 * Turns an icon's name into sketched strokes. `drawIcon` looks up the icon's steps, scales their
 * 48-unit grid to the wanted size, gives each step its pen, seed and colours, and hands it to
 * `sketchStep`, which places it around the icon's centre. The colours are passed in ready-made, in
 * the form that `iconColorsFor` returns.
 */
import type { Point } from '@common/geometry/point';
import { coinFillColor, coinStrokeColor, isInk, paperColor, strokeColor, tintColor } from '../style/palette';
import { type SketchPath, type SketchStyle, sketch } from '../style/sketch';
import { type IconFill, type IconPrimitive, iconGridSize } from './iconPrimitive';
import { iconPrimitives } from './iconPrimitives';

type IconColors = Record<'stroke' | IconFill, string>;

const tinySize = 30;
const tinyPen = { strokeWidth: 1.4, roughness: 0.5, bowing: 0.8, isSingleStroke: true };
const usualPen = { strokeWidth: 1.7, roughness: 0.85, bowing: 0.8 };
const curveWobbleShare = 0.4;
const fullWobbleWidth = 48;
const dotShare = 0.55;
const seedStride = 7919;

export function hasIcon(name: string): boolean {
  return iconPrimitives.has(name);
}

export function iconColorsFor(color: string | undefined, isCoin: boolean): IconColors {
  const isYellow = color === 'yellow';
  // Ink and yellow coins share one look. A coin of another colour falls through and is coloured
  // like any other icon.
  if (isCoin && (isYellow || isInk(color))) {
    return { stroke: coinStrokeColor, tint: tintColor('yellow'), solid: coinFillColor, paper: paperColor };
  }
  const stroke = strokeColor(color);
  return { stroke, tint: tintColor(color), solid: isYellow ? coinFillColor : stroke, paper: paperColor };
}

/** A name that no icon has is drawn as a dot. */
export function drawIcon(name: string, center: Point, size: number, colors: IconColors, seed: number): SketchPath[] {
  const { stroke } = colors;
  const steps = iconPrimitives.get(name);
  if (!steps || name === 'dot') {
    return sketch.circle(center, dotShare * size, {
      seed,
      stroke,
      fill: colors.solid,
      roughness: 0.6,
      isSingleStroke: true,
    });
  }
  const isTiny = size < tinySize;
  const pen = isTiny ? tinyPen : usualPen;
  const scale = size / iconGridSize;
  return steps.flatMap((step, index) => {
    // The index counts skipped details too, so the steps that remain keep the seeds they have at
    // the usual size.
    if (isTiny && step.isDetail) return [];
    const roughness = pen.roughness * steadiness(step, scale);
    const style = { ...pen, roughness, stroke, seed: seed + index * seedStride, fill: step.fill && colors[step.fill] };
    return sketchStep(step, center, scale, style);
  });
}

/** The generator shakes a curve by the same amount whatever its size, which would crumple wheels and eyes. */
function steadiness(step: IconPrimitive, scale: number): number {
  if (step.type === 'curve') return curveWobbleShare;
  // An ellipse 24 units wide at scale 1 gets half the wobble, and from 48 drawn units on it gets
  // all of it. A rect keeps its width inside `box`, so it gets the full amount at any size.
  return 'width' in step ? Math.min(1, (step.width * scale) / fullWobbleWidth) : 1;
}

function sketchStep(step: IconPrimitive, center: Point, scale: number, style: SketchStyle): SketchPath[] {
  // The grid's middle lands on `center`: at scale 2, a point at x = 34 ends up 20 to the right of
  // it.
  const place = ({ x, y }: Point) => ({
    x: center.x + (x - iconGridSize / 2) * scale,
    y: center.y + (y - iconGridSize / 2) * scale,
  });
  switch (step.type) {
    case 'polyline':
    case 'polygon':
    case 'curve':
      return sketch[step.type](step.points.map(place), style);
    case 'rect': {
      const box = { ...place(step.box), width: step.box.width * scale, height: step.box.height * scale };
      return step.radius ? sketch.roundedRect(box, step.radius * scale, style) : sketch.rect(box, style);
    }
    case 'ellipse':
      return sketch.ellipse(place(step.center), step.width * scale, step.height * scale, style);
    case 'arc':
      return sketch.arc(place(step.center), step.width * scale, step.height * scale, step.start, step.stop, style);
  }
}
