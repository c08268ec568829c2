/**
 * Describes the marks that can be drawn on the screen as a union told apart by `kind`. The meaning
 * of `x` and `y` depends on that kind: `markBounds` reads them as the centre of a circle, pill or
 * badge, but as the top-left corner of a box, region or highlight.
 */
export type PointPair = [x: number, y: number];

/** How bright the screen is under a drawing. */
export type ScreenTone = 'light' | 'dark';

/**
 * With "left" the text starts at `x`; with "center" its middle lies there.
 */
export type MarkAlignment = 'left' | 'center';

/** Something drawn straight onto the screen, in display points. */
export type ScreenMark =
  | { kind: 'circle'; x: number; y: number; r: number }
  | { kind: 'box'; x: number; y: number; w: number; h: number; r?: number }
  | { kind: 'region'; x: number; y: number; w: number; h: number; label?: string }
  | { kind: 'highlight'; x: number; y: number; w: number; h: number }
  | { kind: 'underline'; x: number; y: number; w: number }
  | { kind: 'arrow'; x1: number; y1: number; x2: number; y2: number }
  | { kind: 'line'; x1: number; y1: number; x2: number; y2: number }
  | { kind: 'path'; points: PointPair[]; closed: boolean }
  | { kind: 'pill'; x: number; y: number; text: string }
  | { kind: 'badge'; x: number; y: number; text: string }
  | { kind: 'text'; x: number; y: number; text: string; size: 'small' | 'normal' | 'large'; align: MarkAlignment }
  | { kind: 'write'; x: number; y: number; text: string; size: number; align: MarkAlignment };

/**
 * `ScreenMarkOf<'circle'>` is the member with `r`.
 */
export type ScreenMarkOf<Kind extends ScreenMark['kind']> = Extract<ScreenMark, { kind: Kind }>;
