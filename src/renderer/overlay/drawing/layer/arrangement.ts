/*
 * Keeps, by item id, how far drawings have been dragged, how much taller they have become and
 * which models were turned, and tests a pointer against the result. A drag runs from startDrag
 * through dragTo to endDrag, and its offset stays after the end. hitTest joins these measures with
 * the planned rectangles. Nothing here tells anyone of a change, so callers must read the state
 * again.
 */
import type { DrawingItemOf } from '@common/drawing/drawingItem';
import { type Point, translate } from '@common/geometry/point';
import { distanceToRect, type Size } from '@common/geometry/rect';
import type { DisplayPoint, DisplayRect } from '@common/geometry/spaces';
import { clamp } from '@common/numbers';
import type { Reveals } from '../timeline';
import type { DrawingGroups } from './drawingGroups';

const origin: Point = { x: 0, y: 0 };

/** As a share of the display's width and height. */
const farthestDrag = 0.8;

export interface DrawingMove {
  id: string;
  /** The whole way from where the item was planned. */
  dx: number;
  dy: number;
  isTurned: boolean;
}

/** Where the drawings really are, once the user has dragged them and they have taken the room that they need. */
export class Arrangement {
  private readonly offsets = new Map<string, Point>();
  private readonly growth = new Map<string, number>();
  /**
   * Measured as if the stage had not been dragged, since hitTest applies the offset itself.
   */
  private readonly stageHitRects = new Map<string, DisplayRect>();
  private readonly pillRowHeights = new Map<string, number>();
  private readonly turnedStages = new Set<string>();
  private readonly turningStages = new Set<string>();
  private drag: { id: string; pointer: DisplayPoint; offset: Point } | null = null;

  constructor(private readonly displaySize: Size) {}

  get isDragging(): boolean {
    // Turning a model counts too, though it leaves drag null.
    return this.drag !== null || this.turningStages.size > 0;
  }

  offsetOf(id: string): Point {
    return this.offsets.get(id) ?? origin;
  }

  moveOf(id: string): DrawingMove {
    const { x: dx, y: dy } = this.offsetOf(id);
    return { id, dx, dy, isTurned: this.turnedStages.has(id) };
  }

  startDrag(id: string, pointer: DisplayPoint): void {
    this.drag = { id, pointer, offset: this.offsetOf(id) };
  }

  dragTo({ x, y }: DisplayPoint): void {
    if (!this.drag) return;
    const { id, pointer, offset } = this.drag;
    const within = (value: number, extent: number) => clamp(value, -farthestDrag * extent, farthestDrag * extent);
    // Reckoned from the offset at the start of the drag, not from the last step, so repeated calls
    // do not add up. On a display 1000 wide, an offset of 300 with the pointer 600 further right
    // gives 900, held to 800.
    this.offsets.set(id, {
      x: within(offset.x + x - pointer.x, this.displaySize.width),
      y: within(offset.y + y - pointer.y, this.displaySize.height),
    });
  }

  endDrag(): void {
    this.drag = null;
  }

  startTurn(id: string): void {
    this.turningStages.add(id);
  }

  endTurn(id: string): void {
    // True only for a turn that had begun, so a stray end marks nothing as turned.
    if (this.turningStages.delete(id)) this.turnedStages.add(id);
  }

  setGrowth(id: string, extraHeight: number): void {
    this.growth.set(id, extraHeight);
  }

  setStageHitRect(id: string, rect: DisplayRect | null): void {
    if (rect) this.stageHitRects.set(id, rect);
    else this.stageHitRects.delete(id);
  }

  /** Long questions wrap onto more rows than were planned for them. */
  setPillRowHeight(id: string, height: number): void {
    this.pillRowHeights.set(id, height);
  }

  hitTest(point: DisplayPoint, { cards, freeStages, freeFollowups }: DrawingGroups, reveals: Reveals): boolean {
    // The pointer is moved back by the offset instead of the rectangle forward. A rectangle not
    // yet known is no hit.
    const isOver = (rect: DisplayRect | undefined, { x, y }: Point) =>
      rect !== undefined && distanceToRect(translate(point, -x, -y), rect) === 0;
    const isOverPills = ({ id, rect }: DrawingItemOf<'followups'>, offset: Point) =>
      reveals.has(id) && isOver({ ...rect, height: Math.max(rect.height, this.pillRowHeights.get(id) ?? 0) }, offset);

    // A card's paper and pills count only once revealed; a free stage counts as soon as it has a
    // hit rectangle.
    return (
      cards.some(({ paper: { id, rect }, followups }) => {
        const offset = this.offsetOf(id);
        const growth = this.growth.get(id) ?? 0;
        if (reveals.has(id) && isOver({ ...rect, height: rect.height + growth }, offset)) return true;
        // Growth pushes the pills down with the card's lower edge: 50 more height puts them 50
        // lower.
        return followups.some((set) => isOverPills(set, translate(offset, 0, growth)));
      }) ||
      freeStages.some(({ scene: { id } }) => isOver(this.stageHitRects.get(id), this.offsetOf(id))) ||
      freeFollowups.some((set) => isOverPills(set, origin))
    );
  }
}
