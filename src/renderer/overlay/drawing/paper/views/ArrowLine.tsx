/*
 * Draws one arrow as a sketched shaft with one or two heads that appear in turn. The curve is
 * sampled once, and those samples set the roughness, the shaft's points and the size of the
 * dashes. A solid shaft and the heads go to SketchPaths to draw themselves, while a dashed shaft
 * is uncovered by DashedShaft.
 */
import { type Point, pathLength } from '@common/geometry/point';
import { boundsOfPoints, inflateRect } from '@common/geometry/rect';
import { clamp } from '@common/numbers';
import { memo, useId } from 'react';
import { sampleCurve } from '../layout/arrows/arrowCurve';
import { arrowHeads } from '../layout/arrows/arrowGeometry';
import { paperColor, strokeColor } from '../style/palette';
import { type SketchPath, sketch } from '../style/sketch';
import { SketchPaths, StillPaths } from './SketchPaths';
import { fadeIn, phase, reducedFadeMs, selfDrawing, type ViewTiming } from './viewTiming';
import { haloWidth } from './WrittenView';

/**
 * These are plain values, so memo can tell an unchanged arrow by comparing them and skip sketching
 * it again.
 */
interface ArrowLineProps extends ViewTiming {
  length: number;
  bend: number;
  isDashed: boolean;
  isDouble: boolean;
  color: string | undefined;
  seed: number;
}

/**
 * The heads begin at 0.62, before the shaft ends at 0.66, so there is no pause between them.
 */
const shares = { shaftEnd: 0.66, headStart: 0.62, headEnd: 0.78 };
const samplesPerShaftPoint = 5;
/** A short arrow that shook as much as a long one would be a scribble. */
const fullWobbleLength = 200;
const leastRoughness = 0.35;
const haloFadeMs = 120;
const maskWidth = 10;
/** An arrow longer than any card gets longer dashes, not more. */
const dashes = { length: 7, most: 200 };

/** An arrow's shaft and heads, from the origin to the right. */
export const ArrowLine = memo(({ length, bend, isDashed, isDouble, color, seed, ...timing }: ArrowLineProps) => {
  const curve = { start: { x: 0, y: 0 }, end: { x: length, y: 0 }, bend };
  const samples = sampleCurve(curve);
  // A path 100 long gets a roughness of 0.5, one of 40 is raised from 0.2 to 0.35, and from 200 on
  // it stays 1. A dashed shaft is a single pass, since the dashes of a second could fill the gaps
  // of the first.
  const pen = {
    seed,
    stroke: strokeColor(color),
    strokeWidth: 1.9,
    roughness: clamp(pathLength(samples) / fullWobbleLength, leastRoughness, 1),
    bowing: 0.6,
    isSingleStroke: isDashed,
  };
  // The last sample is kept only if its index is a multiple of 5, which matters for the shaft's
  // end if the sampling changes.
  const shaftPoints = samples.filter((_, index) => index % samplesPerShaftPoint === 0);
  const shaft = sketch.curve(shaftPoints, pen);
  // Each head has its own seed, counted on from the shaft's, so that two heads differ in their
  // wobble.
  const barbs = arrowHeads(curve, isDouble).flatMap((head, index) =>
    sketch.polyline(head, { ...pen, seed: seed + 1 + index }),
  );
  const shaftTiming = phase(timing, 0, shares.shaftEnd);
  const headTiming = phase(timing, shares.headStart, shares.headEnd);

  // SVG paints in this order: the wide paper-coloured halo comes first and clears the ground
  // around the heads without covering the shaft or the heads themselves.
  return (
    <>
      <path
        d={joined(barbs)}
        stroke={paperColor}
        strokeWidth={haloWidth}
        style={fadeIn(haloFadeMs, headTiming.delayMs)}
      />
      {isDashed ? (
        <DashedShaft paths={shaft} samples={samples} timing={shaftTiming} />
      ) : (
        <SketchPaths paths={shaft} timing={shaftTiming} />
      )}
      <SketchPaths paths={barbs} timing={headTiming} />
    </>
  );
});

/**
 * Each path starts with its own move command, so the joined data still holds separate strokes.
 */
function joined(paths: SketchPath[]): string {
  return paths.map((path) => path.d).join(' ');
}

/** A stroke draws itself by means of its dashes, so one that has dashes of its own is uncovered through a mask. */
function DashedShaft({ paths, samples, timing }: { paths: SketchPath[]; samples: Point[]; timing: ViewTiming }) {
  // Dashes stay 7 long up to a path of 2800; one of 4000 gets dashes of 10, with gaps as long, and
  // so still 200 of them.
  const dashLength = Math.max(dashes.length, pathLength(samples) / (2 * dashes.most));
  // A mask is found by an id that counts for the whole page, so each arrow needs one of its own.
  const maskId = useId();
  const { delayMs, durationMs, isReducedMotion } = timing;
  // The white stroke uncovers the dashes as it grows. The mask's area is given in drawing units
  // and widened, because one relative to a flat arrow's bounds would have hardly any height. With
  // reduced motion the mask is complete from the start, and the group fades in instead.
  return (
    <>
      <mask id={maskId} maskUnits="userSpaceOnUse" {...inflateRect(boundsOfPoints(samples), maskWidth)}>
        <path
          d={joined(paths)}
          stroke="white"
          strokeWidth={maskWidth}
          {...(!isReducedMotion && selfDrawing(durationMs, delayMs))}
        />
      </mask>
      <g
        mask={`url(#${maskId})`}
        strokeDasharray={dashLength}
        style={isReducedMotion ? fadeIn(reducedFadeMs, delayMs) : undefined}
      >
        <StillPaths paths={paths} />
      </g>
    </>
  );
}
