import type { DrawingItemOf } from '@common/drawing/drawingItem';
import { intersectRects, type Rect, rectArea, type Size, unionOfRects } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import { clamp01 } from '@common/numbers';
import { drawingInkColor } from '@renderer/shared/orb/orbPalette';
import type { InkStroke } from '../../ink/inkStroke';
import { renderInkStrokes } from '../../ink/renderInkStrokes';
import type { DrawingSnapshot } from '../store/drawingStore';
import { type FadeTimes, fadeOutMs, type Reveal } from '../timeline';
import { coarsened, glowBudget, glowCostOf } from './inkBudget';
import { markBox } from './markGeometry';
import { buildMarkStrokes } from './markStrokes';

const inkPixelBudget = 9_000_000;
const maximumPixelRatio = 2;
/** The last stroke of handwriting may end a little after its mark. */
const settleMs = 34;

type Surface = CanvasRenderingContext2D;

interface InkMark {
  item: DrawingItemOf<'mark'>;
  reveal: Reveal;
  strokes: InkStroke[];
  box: DisplayRect;
  /** What it takes of the budget; nothing when it is drawn flat. */
  glowCost: number;
}

/** The part of the display that the marks can reach, in whole points. */
export function inkAreaOf(marks: readonly DrawingItemOf<'mark'>[], display: Size): DisplayRect | null {
  const reach = roundOutward(unionOfRects(marks.map(({ mark }) => markBox(mark))));
  return intersectRects(reach, { x: 0, y: 0, width: display.width, height: display.height });
}

function roundOutward({ x, y, width, height }: Rect): Rect {
  const [left, top] = [Math.floor(x), Math.floor(y)];
  return { x: left, y: top, width: Math.ceil(x + width) - left, height: Math.ceil(y + height) - top };
}

/**
 * Paints all ink marks on one canvas. Glow is costly, so a finished mark is painted once, into an unseen copy,
 * and a frame restores from that copy only the patch in which something moves.
 */
export class InkPainter {
  private readonly pixelRatio: number;
  private readonly baked = new Set<string>();
  private marks = new Map<string, InkMark>();
  private fadingSince: FadeTimes = new Map();
  private isRepaintOwed = true;

  constructor(
    private readonly visible: Surface,
    private readonly copy: Surface,
    private readonly area: DisplayRect,
    devicePixelRatio: number,
  ) {
    this.pixelRatio = Math.min(devicePixelRatio, maximumPixelRatio, Math.sqrt(inkPixelBudget / rectArea(area)));
    for (const { canvas } of [visible, copy]) {
      canvas.width = Math.ceil(area.width * this.pixelRatio);
      canvas.height = Math.ceil(area.height * this.pixelRatio);
    }
  }

  update(
    items: readonly DrawingItemOf<'mark'>[],
    { reveals, fadingSince }: Pick<DrawingSnapshot, 'reveals' | 'fadingSince'>,
  ): void {
    const marks = new Map<string, InkMark>();
    let glowLeft = glowBudget;
    for (const item of items) {
      const reveal = reveals.get(item.id);
      const known = this.marks.get(item.id);
      if (!reveal) continue;
      const mark = known?.reveal === reveal ? known : inkMarkOf(item, reveal, this.area, glowLeft);
      marks.set(item.id, mark);
      glowLeft -= mark.glowCost;
    }
    if ([...this.marks.keys()].some((id) => !marks.has(id))) this.forgetCopy();
    this.marks = marks;
    this.fadingSince = fadingSince;
  }

  /** Paints the ink as it stands, and says when it next changes: `now` while it moves, infinity when all is still. */
  paint(now: number): number {
    const marks = [...this.marks.values()];
    const begun = marks.filter(({ reveal }) => reveal.startMs <= now);
    if (begun.some(({ item }) => this.fadingSince.has(item.id))) {
      this.paintAllLive(begun, now);
      return now;
    }

    const moving = begun.filter(({ reveal }) => now < reveal.startMs + reveal.durationMs + settleMs);
    const justFinished = begun.filter((mark) => !moving.includes(mark) && !this.baked.has(mark.item.id));
    for (const mark of justFinished) {
      this.paintMark(this.copy, mark, Number.POSITIVE_INFINITY);
      this.baked.add(mark.item.id);
    }

    // A mark can finish within one long frame, so its patch is restored too, or it would stay half drawn.
    const stale = this.isRepaintOwed ? [this.area] : [...moving, ...justFinished].map(({ box }) => box);
    if (stale.length > 0) this.restore(unionOfRects(stale));
    this.isRepaintOwed = false;
    for (const mark of moving) this.paintMark(this.visible, mark, now);

    if (moving.length > 0) return now;
    return Math.min(...marks.map(({ reveal }) => reveal.startMs).filter((startMs) => startMs > now));
  }

  private forgetCopy(): void {
    this.erase(this.copy, this.area);
    this.baked.clear();
    this.isRepaintOwed = true;
  }

  private paintAllLive(marks: readonly InkMark[], now: number): void {
    this.erase(this.visible, this.area);
    for (const mark of marks) {
      const fadedMs = now - (this.fadingSince.get(mark.item.id) ?? now);
      this.paintMark(this.visible, mark, now, clamp01(1 - fadedMs / fadeOutMs));
    }
    this.isRepaintOwed = true;
  }

  private paintMark(surface: Surface, { item, strokes }: InkMark, timeMs: number, opacity = 1): void {
    const { area, pixelRatio } = this;
    surface.setTransform(pixelRatio, 0, 0, pixelRatio, -area.x * pixelRatio, -area.y * pixelRatio);
    renderInkStrokes(surface, strokes, timeMs, drawingInkColor, opacity, item.tone);
  }

  private restore(patch: DisplayRect): void {
    const { x, y, width, height } = this.erase(this.visible, patch);
    this.visible.drawImage(this.copy.canvas, x, y, width, height, x, y, width, height);
  }

  /** Clears whole pixels, since a part of one would leave a seam in the glow. Returns those pixels. */
  private erase(surface: Surface, patch: DisplayRect): Rect {
    const { area, pixelRatio } = this;
    const pixels = roundOutward({
      x: (patch.x - area.x) * pixelRatio,
      y: (patch.y - area.y) * pixelRatio,
      width: patch.width * pixelRatio,
      height: patch.height * pixelRatio,
    });
    surface.resetTransform();
    surface.clearRect(pixels.x, pixels.y, pixels.width, pixels.height);
    return pixels;
  }
}

function inkMarkOf(item: DrawingItemOf<'mark'>, reveal: Reveal, area: DisplayRect, glowLeft: number): InkMark {
  const strokes = buildMarkStrokes(item.mark, reveal.startMs, reveal.durationMs, item.dashed);
  const glowCost = glowCostOf(item.mark, strokes, area);
  const isFlat = glowCost > glowLeft;
  return {
    item,
    reveal,
    strokes: strokes.map((stroke) => coarsened(stroke, isFlat)),
    box: markBox(item.mark),
    glowCost: isFlat ? 0 : glowCost,
  };
}
