import type { Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';

export interface InkPath {
  path: Path2D;
  /** An estimate, by which the line is revealed; 0 means that there is no line. */
  length: number;
}

export interface InkText extends Point {
  text: string;
  font: string;
  align: 'left';
}

/** One timed piece of glowing ink: writing when it has `text`, a highlighter bar when it has `band`, else a line. */
export interface InkStroke extends InkPath {
  startTimeMs: number;
  durationMs: number;
  /** Absent, the stroke eases out. */
  easing?: 'inOut';
  /** A dashed line fades in whole instead of drawing itself. */
  dash?: number[];
  /** A dashed line that does draw itself, dash by dash. */
  tracedDash?: readonly [on: number, off: number];
  /** The line's thickness, as a multiple of the usual. */
  weight?: number;
  /** Without the blur of its glow, which is most of its cost. */
  isFlat?: boolean;
  fill?: string;
  band?: Rect;
  /** `y` is the vertical middle of the text. */
  text?: InkText;
}

/** What lies under the ink. */
export type InkTone = 'dark' | 'light';
