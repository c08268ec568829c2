/*
 * Draws a shape in layers: a soft wash at the bottom, the sketched strokes over it, and the label
 * with its leader on top. All of them take overlapping shares of one reveal, so each starts before
 * the layer under it has finished. Wash and LabelView receive the same props as ShapeView, except
 * that the label's geometry replaces the shape's.
 */
import type { PaperShape } from '@common/drawing/paperItem';
import { useId } from 'react';
import type { GeometryOf, ShapeLabel } from '../layout/paperGeometry';
import { glowColor, leaderColor, textColor, textColorOn } from '../style/palette';
import { sketch } from '../style/sketch';
import { SketchPaths } from './SketchPaths';
import { rectCornerRadius, shapePaths } from './shapePaths';
import { fadeIn, phase, reducedFadeMs, type ViewProps } from './viewTiming';
import { WrittenView } from './WrittenView';

type ShapeProps = ViewProps<GeometryOf<'shape'>> & { item: PaperShape };

/**
 * With a label and 1000 ms, the strokes run from 0 to 700, the leader from 550 to 700 and the
 * label from 660 to 1000. Without a label the strokes take the whole time.
 */
const shares = { wash: 0.8, softStart: 0.3, pathsEnd: 0.7, leaderStart: 0.55, labelStart: 0.66 };
const leastWashMs = 300;
/** Opacities at offsets from the middle. A cornered shape is washed almost evenly, right into its corners. */
const washStops = {
  glow: { '0%': 0.5, '45%': 0.2, '100%': 0 },
  round: { '0%': 0.62, '70%': 0.3, '100%': 0.1 },
  cornered: { '0%': 0.3, '100%': 0.2 },
};
const leaderPen = { stroke: leaderColor, strokeWidth: 1.25, roughness: 0.55, bowing: 0.4, isSingleStroke: true };
const leaderDot = { radius: 2.6, fadeMs: 160 };
const seedOffsets = { leader: 11, label: 21 };

export function ShapeView(props: ShapeProps) {
  const { item, geometry, color, seed, timing } = props;
  const { center, label } = geometry;
  // The points of a curve or polygon already lie where they belong.
  const isTurned = item.rotation !== 0 && item.shape !== 'curve' && item.shape !== 'polygon';
  // SVG turns clockwise for positive angles because its y axis points down, so the minus sign
  // makes the item's rotation count anticlockwise. The label stays outside the turned group and
  // remains upright.
  return (
    <>
      <g transform={isTurned ? `rotate(${-item.rotation} ${center.x} ${center.y})` : undefined}>
        {(item.shape === 'glow' || item.fill === 'soft') && <Wash {...props} />}
        <SketchPaths
          paths={shapePaths(item, geometry, color, seed)}
          timing={phase(timing, 0, label ? shares.pathsEnd : 1)}
        />
      </g>
      {label && <LabelView {...props} geometry={label} />}
    </>
  );
}

function Wash({ item: { shape, rx, ry }, geometry: { center, points }, color, timing }: ShapeProps) {
  // Gradient ids are looked up across the whole document, so each wash needs one of its own, or
  // shapes would fill themselves with each other's colours.
  const gradientId = useId();
  const isGlow = shape === 'glow';
  const isCornered = shape === 'rect' || shape === 'polygon';
  // A radial gradient by default spans the bounding box and reaches its last stop at the middle of
  // each side. The corners beyond keep that last opacity, which is why the cornered stops end at
  // 0.2 and not near zero.
  const stops = isGlow ? washStops.glow : washStops[isCornered ? 'cornered' : 'round'];
  const stopColor = glowColor(color ?? (isGlow ? 'yellow' : 'ink'));
  // A reveal of 1000 ms gives a fade of 800, while one of 200 ms gives 300 instead of 160, so that
  // the wash does not flash up.
  const fadeMs = timing.isReducedMotion ? reducedFadeMs : Math.max(leastWashMs, shares.wash * timing.durationMs);
  return (
    <g fill={`url(#${gradientId})`} style={fadeIn(fadeMs, phase(timing, isGlow ? 0 : shares.softStart).delayMs)}>
      <radialGradient id={gradientId}>
        {Object.entries(stops).map(([offset, opacity]) => (
          <stop key={offset} offset={offset} stopColor={stopColor} stopOpacity={opacity} />
        ))}
      </radialGradient>
      {shape === 'rect' && (
        <rect x={center.x - rx} y={center.y - ry} width={2 * rx} height={2 * ry} rx={rectCornerRadius} />
      )}
      {shape === 'polygon' && <polygon points={points.map(({ x, y }) => `${x},${y}`).join(' ')} />}
      {!isCornered && <ellipse cx={center.x} cy={center.y} rx={rx} ry={ry} />}
    </g>
  );
}

function LabelView({ item, geometry: label, color, seed, timing }: ViewProps<ShapeLabel> & { item: PaperShape }) {
  // The fill matters to the text only when the label lies on it. Outside labels and those of
  // curves count as lying on bare paper, whatever the fill. On a solid ground the text colour is
  // chosen against the fill, and on hatching the words get a halo.
  const ground = item.labelSide === 'inside' && item.shape !== 'curve' ? item.fill : 'none';
  // An empty leader leaves the anchor undefined, and then neither dot nor line is drawn. Otherwise
  // the dot marks the leader's first point and appears as the line sets out.
  const [anchor] = label.leader;
  const leaderTiming = phase(timing, shares.leaderStart, shares.pathsEnd);
  return (
    <>
      {anchor && (
        <>
          <circle
            cx={anchor.x}
            cy={anchor.y}
            r={leaderDot.radius}
            fill={leaderColor}
            style={fadeIn(leaderDot.fadeMs, leaderTiming.delayMs)}
          />
          <SketchPaths
            paths={sketch.polyline(label.leader, { ...leaderPen, seed: seed + seedOffsets.leader })}
            timing={leaderTiming}
          />
        </>
      )}
      <WrittenView
        written={label}
        color={ground === 'solid' ? textColorOn(color) : textColor(color)}
        hasHalo={ground === 'hatch'}
        seed={seed + seedOffsets.label}
        timing={phase(timing, shares.labelStart)}
      />
    </>
  );
}
