import type { SketchPath } from '../style/sketch';
import { fadeIn, reducedFadeMs, selfDrawing, type ViewTiming } from './viewTiming';

const fills = { startShare: 0.35, share: 0.55, leastMs: 160 };
/** In slots: each stroke begins before the last has ended. */
const strokes = { stride: 0.85, length: 1.3, leastMs: 90 };

function attributesOf({ d, color, strokeWidth, isFill }: SketchPath) {
  return isFill ? { d, fill: color } : { d, stroke: color, strokeWidth };
}

/** The paths as they are, in their order. A sketch's paths never change places, so their position is their key. */
export function StillPaths({ paths }: { paths: SketchPath[] }) {
  return [...paths.entries()].map(([position, path]) => <path key={position} {...attributesOf(path)} />);
}

/** Outlines draw themselves one after another, while the fills fade in beneath them. */
export function SketchPaths({ paths, timing }: { paths: SketchPath[]; timing: ViewTiming }) {
  const { delayMs, durationMs, isReducedMotion } = timing;
  const areas = <StillPaths paths={paths.filter((path) => path.isFill)} />;
  const lines = paths.filter((path) => !path.isFill);
  if (isReducedMotion) {
    return (
      <g style={fadeIn(reducedFadeMs, delayMs)}>
        {areas}
        <StillPaths paths={lines} />
      </g>
    );
  }

  const slotMs = durationMs / Math.max(1, lines.length);
  const strokeMs = Math.max(strokes.leastMs, strokes.length * slotMs);
  return (
    <>
      <g style={fadeIn(Math.max(fills.leastMs, fills.share * durationMs), delayMs + fills.startShare * durationMs)}>
        {areas}
      </g>
      {[...lines.entries()].map(([position, path]) => (
        <path
          key={position}
          {...attributesOf(path)}
          {...selfDrawing(strokeMs, delayMs + strokes.stride * slotMs * position, path.passCount)}
        />
      ))}
    </>
  );
}
