/*
 * Fades in the markers at the left edge of the box while WrittenView writes the text beside them,
 * each marker on the baseline of the text line with the same index.
 */
import type { GeometryOf } from '../layout/paperGeometry';
import { strokeColor, textColor } from '../style/palette';
import { lineStart } from '../text/handLines';
import { fadeIn, phase, type ViewProps } from './viewTiming';
import { WrittenView } from './WrittenView';

const markerFadeMs = 200;

/**
 * Four markers over 1000 ms start at 0, 250, 500 and 750 ms. That matches the writing only while
 * there is one marker for each text line.
 */
export function ListView({ geometry: { box, markers, text }, color, seed, timing }: ViewProps<GeometryOf<'list'>>) {
  return (
    <>
      {[...markers.entries()].map(([row, marker]) => (
        <text
          key={row}
          x={box.x}
          y={lineStart(text, row).y}
          fontSize={text.fontSize}
          fill={strokeColor(color)}
          style={fadeIn(markerFadeMs, phase(timing, row / markers.length).delayMs)}
        >
          {marker}
        </text>
      ))}
      <WrittenView written={text} color={textColor(color)} seed={seed} timing={timing} />
    </>
  );
}
