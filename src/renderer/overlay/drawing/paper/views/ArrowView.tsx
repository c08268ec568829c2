import type { PaperArrow } from '@common/drawing/paperItem';
import { type Point, pathLength } from '@common/geometry/point';
import { inflateRect, type Rect } from '@common/geometry/rect';
import { clamp } from '@common/numbers';
import { useId } from 'react';
import { drawIcon, iconColorsFor } from '../icons/drawIcon';
import type { GeometryOf } from '../layout/paperGeometry';
import { paperColor, strokeColor, textColor } from '../style/palette';
import { type SketchPath, sketch } from '../style/sketch';
import { SketchPaths, StillPaths } from './SketchPaths';
import { animation, fadeIn, phase, reducedFadeMs, selfDrawing, type ViewProps, type ViewTiming } from './viewTiming';
import { haloWidth, WrittenView } from './WrittenView';

const leastLineMs = 240;
const shares = { shaftEnd: 0.66, headStart: 0.62, headEnd: 0.78, labelStart: 0.55 };
const samplesPerShaftPoint = 5;
/** A short arrow that shook as much as a long one would be a scribble. */
const fullWobbleLength = 200;
const leastRoughness = 0.35;
const haloFadeMs = 120;
const maskWidth = 10;
const seedOffsets = { head: 1, label: 3, token: 40 };
const token = { size: 17, discRadius: 10, strideMs: 110, popMs: 300, fadeMs: 240 };
const popEasing = 'cubic-bezier(0.3, 0.7, 0.4, 1.2)';

export function ArrowView({
  item,
  geometry,
  color,
  seed,
  timing,
}: ViewProps<GeometryOf<'arrow'>> & { item: PaperArrow }) {
  const { box, samples, heads, tokenPoints, label } = geometry;
  const lineMs = Math.max(leastLineMs, timing.durationMs - token.strideMs * tokenPoints.length);
  const line = { ...timing, durationMs: lineMs };
  const shaftTiming = phase(line, 0, shares.shaftEnd);
  const headTiming = phase(line, shares.headStart, shares.headEnd);

  const pen = {
    seed,
    stroke: strokeColor(color),
    strokeWidth: 1.9,
    roughness: clamp(pathLength(samples) / fullWobbleLength, leastRoughness, 1),
    bowing: 0.6,
    isSingleStroke: item.dashed,
  };
  const shaft = sketch.curve(
    samples.filter((_, index) => index % samplesPerShaftPoint === 0),
    pen,
  );
  const barbs = heads.flatMap((head, index) =>
    sketch.polyline(head, { ...pen, seed: seed + seedOffsets.head + index }),
  );

  return (
    <>
      <path
        d={joined(barbs)}
        stroke={paperColor}
        strokeWidth={haloWidth}
        style={fadeIn(haloFadeMs, headTiming.delayMs)}
      />
      {item.dashed ? (
        <DashedShaft paths={shaft} box={box} timing={shaftTiming} />
      ) : (
        <SketchPaths paths={shaft} timing={shaftTiming} />
      )}
      <SketchPaths paths={barbs} timing={headTiming} />
      {[...tokenPoints.entries()].map(([position, point]) => (
        <TokenView
          key={position}
          geometry={point}
          icon={item.tokens?.icon ?? 'dot'}
          color={color}
          seed={seed + seedOffsets.token + position}
          timing={{ ...timing, delayMs: timing.delayMs + lineMs + token.strideMs * position }}
        />
      ))}
      {label && (
        <WrittenView
          written={label}
          color={textColor(color)}
          seed={seed + seedOffsets.label}
          timing={phase(line, shares.labelStart)}
          hasHalo
        />
      )}
    </>
  );
}

function joined(paths: SketchPath[]): string {
  return paths.map((path) => path.d).join(' ');
}

/** A stroke draws itself by means of its dashes, so one that has dashes of its own is uncovered through a mask. */
function DashedShaft({ paths, box, timing }: { paths: SketchPath[]; box: Rect; timing: ViewTiming }) {
  const maskId = useId();
  const { delayMs, durationMs, isReducedMotion } = timing;
  return (
    <>
      <mask id={maskId} maskUnits="userSpaceOnUse" {...inflateRect(box, maskWidth)}>
        <path
          d={joined(paths)}
          stroke="white"
          strokeWidth={maskWidth}
          {...(!isReducedMotion && selfDrawing(durationMs, delayMs))}
        />
      </mask>
      <g
        mask={`url(#${maskId})`}
        strokeDasharray="7 7"
        style={isReducedMotion ? fadeIn(reducedFadeMs, delayMs) : undefined}
      >
        <StillPaths paths={paths} />
      </g>
    </>
  );
}

function TokenView({ geometry: point, icon, color, seed, timing }: ViewProps<Point> & { icon: string }) {
  const isCoin = icon === 'coin';
  const { delayMs, isReducedMotion } = timing;
  return (
    <g
      className="wb-pop"
      style={isReducedMotion ? fadeIn(token.fadeMs, delayMs) : animation('wb-pop', token.popMs, popEasing, delayMs)}
    >
      <circle cx={point.x} cy={point.y} r={token.discRadius} fill={paperColor} />
      <StillPaths paths={drawIcon(icon, point, token.size, iconColorsFor(isCoin ? undefined : color, isCoin), seed)} />
    </g>
  );
}
