/*
 * Turns a shape into sketched paths. The shared style comes from shapeStyle, and the shape then
 * decides which sketch call uses it; polygons and curves have their points thinned first. Sizes
 * come from the item's radii and places from the geometry. Rotation is not applied here but left
 * to the caller.
 */
import { type PaperShape, usualHatchGap } from '@common/drawing/paperItem';
import { type Point, pathLength } from '@common/geometry/point';
import { rectAround } from '@common/geometry/rect';
import { arrowHead } from '../layout/arrows/arrowGeometry';
import type { GeometryOf } from '../layout/paperGeometry';
import { isInk, strokeColor } from '../style/palette';
import { type SketchPath, type SketchStyle, sketch } from '../style/sketch';

export const rectCornerRadius = 6;
const guideColor = '#6f6f6b';
const largeRadius = 60;
const fullWobbleRadius = 30;
const hatching = { fillStyle: 'hachure', fillWeight: 1, hachureAngle: -41 } as const;
const thinnedFromCount = 40;
const longestDoubledCurve = 30;
const fullWobbleSpacing = 20;
const innerRingShare = 1.02;
const curveHeadLength = 15;
const seedOffsets = { innerRing: 3, head: 5 };

export function shapePaths(
  item: PaperShape,
  { center, points }: GeometryOf<'shape'>,
  color: string | undefined,
  seed: number,
): SketchPath[] {
  const style = shapeStyle(item, color, seed);
  const [width, height] = [2 * item.rx, 2 * item.ry];
  switch (item.shape) {
    // A glow has no strokes; its wash is all that shows.
    case 'glow':
      return [];
    case 'dot':
      // A dot is filled with its stroke colour whatever fill the item asks for.
      return sketch.circle(center, width, { ...style, fill: style.stroke, fillStyle: 'solid', isSingleStroke: true });
    case 'circle':
    case 'ring':
    case 'ellipse':
      return sketch.ellipse(center, width, height, style);
    case 'disk':
      // The ellipse call takes full width and height, so 1.02 times a radius makes a ring of about
      // half the size: with radii of 50, the outer ellipse is 100 wide and the inner one 51.
      return [
        ...sketch.ellipse(center, width, height, style),
        ...sketch.ellipse(center, innerRingShare * item.rx, innerRingShare * item.ry, {
          seed: seed + seedOffsets.innerRing,
          stroke: style.stroke,
          strokeWidth: 1.3,
          roughness: 0.8,
          isSingleStroke: true,
        }),
      ];
    case 'rect':
      return sketch.roundedRect(rectAround(center, { width, height }), rectCornerRadius, style);
    case 'polygon':
      return sketch.polygon(thinned(points), style);
    case 'curve':
      // A curve takes only the colour from the shared style, so the item's fill has no effect on
      // its strokes.
      return curvePaths(thinned(points), item.arrow, { seed, stroke: style.stroke, strokeWidth: 2 });
  }
}

function shapeStyle(item: PaperShape, color: string | undefined, seed: number): SketchStyle {
  const { shape, fill, label, rx, ry, hatchGap = usualHatchGap } = item;
  // A bare ring or ellipse is an orbit or the like, and stays in the background.
  const isGuide = (shape === 'ring' || shape === 'ellipse') && !label && fill === 'none';
  // Only an ink guide turns grey; one with a colour of its own keeps it.
  const stroke = isGuide && isInk(color) ? guideColor : strokeColor(color);
  const outlineWidth = shape === 'ring' ? 2.1 : 1.9;
  // The longer radius sets the wobble: 15 gives a roughness of 0.475, 30 to 60 gives 0.95, and
  // anything above 60 gives 0.7.
  const radius = Math.max(rx, ry);
  // A small shape that shook as much as the others would be crumpled.
  const roughness = radius > largeRadius ? 0.7 : 0.95 * Math.min(1, radius / fullWobbleRadius);
  // Fills of 'none' and 'soft' add no fill here, since spreading false adds nothing; the soft one
  // is painted as a wash by ShapeView.
  return {
    seed,
    stroke,
    strokeWidth: isGuide ? 1.4 : outlineWidth,
    roughness: shape === 'dot' ? Math.min(0.6, roughness) : roughness,
    isSingleStroke: isGuide,
    ...(fill === 'solid' && { fill: stroke }),
    ...(fill === 'hatch' && { fill: stroke, ...hatching, hachureGap: hatchGap }),
  };
}

/** Each point adds its own wobble, so a dense outline would come out furry. */
function thinned(points: Point[]): Point[] {
  if (points.length < thinnedFromCount) return points;
  // The last point is kept even at an odd index, or the outline would stop short: 40 points leave
  // the 20 even ones and the last, 21 in all.
  return points.filter((_, index) => index % 2 === 0 || index === points.length - 1);
}

/** Points that lie close together must stray less, or a small arc would come out lumpy. */
function steadiness(points: Point[]): number {
  // Twenty points along a length of 200 are 10 apart on average and give 0.5, so the curve's
  // roughness falls to 0.375. The list must not be empty, which curvePaths checks before it calls.
  return Math.min(1, pathLength(points) / points.length / fullWobbleSpacing);
}

function curvePaths(points: Point[], hasHead: boolean, pen: SketchStyle): SketchPath[] {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return [];
  // Two points make a straight line. For longer curves the count is taken after thinning, so 50
  // original points arrive as 26 and are still drawn with doubled strokes.
  const body =
    points.length === 2
      ? sketch.line(first, last, { ...pen, roughness: 0.8 })
      : sketch.curve(points, {
          ...pen,
          roughness: 0.75 * steadiness(points),
          bowing: 0.5,
          isSingleStroke: points.length > longestDoubledCurve,
        });
  if (!hasHead) return body;
  // The head takes its direction from the third-last point, since the very last segment may be too
  // short to show where the curve is heading. With fewer than three points the first one serves.
  const head = arrowHead(last, points.at(-3) ?? first, curveHeadLength);
  return [...body, ...sketch.polyline(head, { ...pen, seed: pen.seed + seedOffsets.head })];
}
