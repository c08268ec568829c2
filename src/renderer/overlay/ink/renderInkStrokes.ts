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
  for (const stroke of strokes) {
    if (frameTimeMs <= stroke.startTimeMs) continue;
    const progress = clamp01((frameTimeMs - stroke.startTimeMs) / stroke.durationMs);
    const eased = stroke.easing === 'inOut' ? easeInOutCubic(progress) : easeOutCubic(progress);
    surface.save();
    surface.shadowColor = inkColor;
    surface.lineCap = 'round';
    surface.lineJoin = 'round';
    if (stroke.text) paintText(brush, stroke.text, eased);
    else if (stroke.band) paintBand(brush, stroke.band, eased);
    else paintPath(brush, stroke, eased);
    surface.restore();
  }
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
  surface.shadowBlur = 0;
  surface.fillStyle = style.writing;
  surface.fillText(text, x, y);
}

function paintBand({ surface, inkColor, opacity, style }: Brush, band: Rect, eased: number): void {
  surface.globalAlpha = opacity * style.bandOpacity;
  surface.fillStyle = inkColor;
  surface.shadowBlur = 10;
  surface.beginPath();
  surface.roundRect(band.x, band.y, Math.max(0.1, band.width * eased), band.height, Math.min(6, band.height / 3));
  surface.fill();
}

function paintPath({ surface, inkColor, opacity, style }: Brush, stroke: InkStroke, eased: number): void {
  const { path, length, dash, tracedDash, fill } = stroke;
  if (fill) {
    surface.globalAlpha = opacity * eased;
    surface.fillStyle = fill;
    surface.fill(path);
  }
  if (length === 0) return;

  if (dash) {
    surface.setLineDash(dash);
  } else if (tracedDash) {
    surface.setLineDash(eased < 1 ? dashesUpTo(length * eased, tracedDash, length) : tracedDash);
  } else if (eased < 1) {
    // The length is only an estimate, so a finished line is drawn without the dash that would cut its end.
    surface.setLineDash([length, length]);
    surface.lineDashOffset = length * (1 - eased);
  }

  const lineOpacity = dash ? opacity * eased : opacity;
  const pass = (color: string, width: number, blur: number, alpha: number) => {
    surface.strokeStyle = color;
    surface.lineWidth = width;
    surface.shadowBlur = blur;
    surface.globalAlpha = alpha;
    surface.stroke(path);
  };
  pass(inkColor, 7, 18, 0.45 * lineOpacity);
  pass(style.core, 2.6, 8, lineOpacity);
}

/** The pattern as far as the pen has come, and then a gap that outlasts the line. */
function dashesUpTo(reached: number, [on, off]: readonly [number, number], length: number): number[] {
  const whole = Math.floor(reached / (on + off));
  const last = Math.min(on, reached - whole * (on + off));
  return [...Array.from({ length: whole }, () => [on, off]).flat(), last, 2 * length];
}
