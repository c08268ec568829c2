/*
 * Paints timed ink strokes onto a canvas for one moment in time. It goes through the strokes
 * twice, first for bands, fills and the wide glow, then for writing and the bright core, easing
 * each stroke's progress afresh in both passes. Nothing is kept between frames: the same strokes
 * and time give the same picture. Clearing the canvas is left to the caller.
 */
import { easeInOutCubic, easeOutCubic } from '@common/easing';
import type { Rect } from '@common/geometry/rect';
import { clamp01 } from '@common/numbers';
import type { InkStroke, InkText, InkTone } from './inkStroke';

const inkStyles = {
  dark: { core: '#E8F8FF', writing: '#EAF6FF', halo: 'rgba(10, 14, 30, 0.55)', bandOpacity: 0.2 },
  light: { core: '#0B6E9E', writing: '#0B3347', halo: 'rgba(255, 255, 255, 0.7)', bandOpacity: 0.34 },
} satisfies Record<InkTone, unknown>;

interface Brush {
  surface: CanvasRenderingContext2D;
  inkColor: string;
  opacity: number;
  style: (typeof inkStyles)[InkTone];
}

interface LinePass {
  color: string;
  width: number;
  blur: number;
  alpha: number;
}

/** Paints the strokes as they stand at `frameTimeMs`; an infinite time paints them complete. */
export function renderInkStrokes(
  surface: CanvasRenderingContext2D,
  strokes: readonly InkStroke[],
  frameTimeMs: number,
  inkColor: string,
  opacity: number,
  tone: InkTone = 'dark',
): void {
  const brush: Brush = { surface, inkColor, opacity, style: inkStyles[tone] };
  const sweep = (paint: (brush: Brush, stroke: InkStroke, eased: number) => void) => {
    for (const stroke of strokes) {
      // Leaves out strokes that have not begun; even at progress 0, a round cap or a band's
      // minimum width could leave a speck.
      if (frameTimeMs <= stroke.startTimeMs) continue;
      // An infinite frame time clamps to 1, and so does a duration of 0 once the start has passed.
      const progress = clamp01((frameTimeMs - stroke.startTimeMs) / stroke.durationMs);
      // Dash, alpha and shadow settings would otherwise leak into the next stroke, as a solid line
      // never resets the dash.
      surface.save();
      // A transparent shadow is not drawn at all, so the blur values set later have no effect on
      // flat strokes.
      surface.shadowColor = stroke.isFlat ? 'transparent' : inkColor;
      surface.lineCap = 'round';
      surface.lineJoin = 'round';
      paint(brush, stroke, stroke.easing === 'inOut' ? easeInOutCubic(progress) : easeOutCubic(progress));
      surface.restore();
    }
  };
  // All glow lies under all cores, or each stroke of a word would veil those that it touches.
  sweep(paintBeneath);
  sweep(paintCore);
}

function paintBeneath(brush: Brush, stroke: InkStroke, eased: number): void {
  if (stroke.band) paintBand(brush, stroke.band, eased);
  if (stroke.fill) {
    brush.surface.globalAlpha = brush.opacity * eased;
    brush.surface.fillStyle = stroke.fill;
    brush.surface.fill(stroke.path);
  }
  paintLine(brush, stroke, eased, { color: brush.inkColor, width: 7, blur: 18, alpha: 0.45 });
}

function paintCore(brush: Brush, stroke: InkStroke, eased: number): void {
  if (stroke.text) paintText(brush, stroke.text, eased);
  paintLine(brush, stroke, eased, { color: brush.style.core, width: 2.6, blur: 8, alpha: 1 });
}

function paintText({ surface, opacity, style }: Brush, { x, y, text, font, align }: InkText, eased: number): void {
  surface.globalAlpha = opacity * eased;
  surface.font = font;
  surface.textAlign = align;
  surface.textBaseline = 'middle';
  surface.strokeStyle = style.halo;
  surface.lineWidth = 3.5;
  surface.shadowBlur = 12;
  surface.strokeText(text, x, y);
  // Only the halo behind the letters is blurred; the fill on top stays sharp.
  surface.shadowBlur = 0;
  surface.fillStyle = style.writing;
  surface.fillText(text, x, y);
}

function paintBand({ surface, inkColor, opacity, style }: Brush, band: Rect, eased: number): void {
  surface.globalAlpha = opacity * style.bandOpacity;
  surface.fillStyle = inkColor;
  surface.shadowBlur = 10;
  surface.beginPath();
  // The width never drops below 0.1, and the radius is held to a third of the height so that thin
  // bars keep their shape.
  surface.roundRect(band.x, band.y, Math.max(0.1, band.width * eased), band.height, Math.min(6, band.height / 3));
  surface.fill();
}

function paintLine({ surface, opacity }: Brush, stroke: InkStroke, eased: number, pass: LinePass): void {
  const { path, length, dash, tracedDash, weight = 1 } = stroke;
  // Writing, bands and plain fills may come with no line at all.
  if (length === 0) return;

  if (dash) {
    surface.setLineDash(dash);
  } else if (tracedDash) {
    // Once complete, the plain pattern takes over, so an underestimated length can't leave the end
    // bare.
    surface.setLineDash(eased < 1 ? dashesUpTo(length * eased, tracedDash, length) : tracedDash);
  } else if (eased < 1) {
    // The length is only an estimate, so a finished line is drawn without the dash that would cut its end.
    surface.setLineDash([length, length]);
    // One dash as long as the line, slid back by what is still hidden: length 80 at 0.875 gives an
    // offset of 10, so 70 shows.
    surface.lineDashOffset = length * (1 - eased);
  }

  surface.strokeStyle = pass.color;
  surface.lineWidth = pass.width * weight;
  surface.shadowBlur = pass.blur;
  // Only a fixed dash fades, because its pattern can't also serve to reveal the line.
  surface.globalAlpha = pass.alpha * (dash ? opacity * eased : opacity);
  surface.stroke(path);
}

/** The pattern as far as the pen has come, and then a gap that outlasts the line. */
function dashesUpTo(reached: number, [on, off]: readonly [number, number], length: number): number[] {
  // With dashes of 6, gaps of 4 and 27 reached, two whole pairs fit and 7 remain, cut to a dash of
  // 6. For a length of 80 the result is 6, 4, 6, 4, 6, 160. The count stays even, since a canvas
  // repeats an odd list and would swap dashes with gaps.
  const whole = Math.floor(reached / (on + off));
  const last = Math.min(on, reached - whole * (on + off));
  return [...Array.from({ length: whole }, () => [on, off]).flat(), last, 2 * length];
}
