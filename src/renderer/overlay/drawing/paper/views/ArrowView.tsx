/*
 * Draws an arrow in overlapping stages: the line first, tokens popping in along it once the line
 * is done, and a label that starts while the line is still under way. The line gets what the
 * tokens' strides leave of the reveal, and both tokens and label are timed from that shortened
 * line. Only the line sits inside the carriage's transform; tokens and label are placed directly
 * at their own points.
 */
import type { PaperArrow } from '@common/drawing/paperItem';
import { distance } from '@common/geometry/point';
import { memo } from 'react';
import { drawIcon, iconColorsFor } from '../icons/drawIcon';
import type { ArrowCurve } from '../layout/arrows/arrowCurve';
import type { GeometryOf } from '../layout/paperGeometry';
import { paperColor, textColor } from '../style/palette';
import { ArrowLine } from './ArrowLine';
import { StillPaths } from './SketchPaths';
import { animation, fadeIn, phase, type ViewProps } from './viewTiming';
import { WrittenView } from './WrittenView';

interface TokenProps {
  icon: string;
  color: string | undefined;
  seed: number;
  delayMs: number;
  isReducedMotion: boolean;
}

const leastLineMs = 240;
/**
 * A share of the line's time, not of the whole reveal: a line of 670 ms has its label begin after
 * 368.5 ms and take the remaining 301.5 ms.
 */
const labelStartShare = 0.55;
/** From one length at which arrows are sketched to the next. Stretching by half of it does not show. */
const lengthStep = 1.1;
const seedOffsets = { label: 3, token: 40 };
const token = { size: 17, discRadius: 10, strideMs: 110, popMs: 300, fadeMs: 240 };
const popEasing = 'cubic-bezier(0.3, 0.7, 0.4, 1.2)';

export function ArrowView(props: ViewProps<GeometryOf<'arrow'>> & { item: PaperArrow }) {
  const { item, geometry, color, seed, timing } = props;
  const { curve, tokenPoints, label } = geometry;
  const lineMs = Math.max(leastLineMs, timing.durationMs - token.strideMs * tokenPoints.length);
  const line = { ...timing, durationMs: lineMs };
  const { length, transform } = carriageOf(curve);

  return (
    <>
      <g transform={transform}>
        <ArrowLine
          {...line}
          length={length}
          bend={curve.bend}
          isDashed={item.dashed}
          isDouble={item.double}
          color={color}
          seed={seed}
        />
      </g>
      {[...tokenPoints.entries()].map(([position, { x, y }]) => (
        <g key={position} transform={`translate(${x.toFixed(2)} ${y.toFixed(2)})`}>
          <TokenView
            icon={item.tokens?.icon ?? 'dot'}
            color={color}
            seed={seed + seedOffsets.token + position}
            delayMs={timing.delayMs + lineMs + token.strideMs * position}
            isReducedMotion={timing.isReducedMotion}
          />
        </g>
      ))}
      {label && (
        <WrittenView
          written={label}
          color={textColor(color)}
          seed={seed + seedOffsets.label}
          timing={phase(line, labelStartShare)}
          hasHalo
        />
      )}
    </>
  );
}

/**
 * An arrow that follows a gliding item changes in every frame, and sketching is costly. So it is sketched lying flat,
 * at the nearest of a few lengths, and turned and stretched onto its ends.
 */
function carriageOf({ start, end }: ArrowCurve): { length: number; transform: string } {
  // Lengths are rounded on a log scale: a distance of 100 gives 48 steps and a length of about 97,
  // stretched by 3%. The lower bound of 1 keeps the logarithm finite when both ends coincide; the
  // matrix then shrinks the line to a point.
  const steps = Math.round(Math.log(Math.max(1, distance(start, end))) / Math.log(lengthStep));
  const length = lengthStep ** steps;
  // These are the cosine and sine of the arrow's direction, each times the stretch, so one matrix
  // turns and scales evenly. It carries (0, 0) to the start and (length, 0) exactly to the end.
  const [along, across] = [(end.x - start.x) / length, (end.y - start.y) / length];
  const matrix = [along, across, -across, along, start.x, start.y];
  return { length, transform: `matrix(${matrix.map((entry) => entry.toFixed(4)).join(' ')})` };
}

/**
 * All props are primitives, so memo's shallow comparison holds from frame to frame and the icon is
 * not sketched again. The position must therefore stay on the group around it rather than become a
 * prop.
 */
const TokenView = memo(({ icon, color, seed, delayMs, isReducedMotion }: TokenProps) => {
  const isCoin = icon === 'coin';
  const colors = iconColorsFor(isCoin ? undefined : color, isCoin);
  return (
    <g
      className="wb-pop"
      style={isReducedMotion ? fadeIn(token.fadeMs, delayMs) : animation('wb-pop', token.popMs, popEasing, delayMs)}
    >
      <circle r={token.discRadius} fill={paperColor} />
      <StillPaths paths={drawIcon(icon, { x: 0, y: 0 }, token.size, colors, seed)} />
    </g>
  );
});
