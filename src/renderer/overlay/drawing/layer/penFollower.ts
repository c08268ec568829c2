import type { DrawingItem, DrawingItemOf } from '@common/drawing/drawingItem';
import { pointAlongPath } from '@common/geometry/point';
import type { DisplayPoint } from '@common/geometry/spaces';
import { onEveryFrame } from '@renderer/shared/dom/animationFrames';
import { markPenPath } from '../marks/markGeometry';
import type { DrawingSnapshot } from '../store/drawingStore';
import type { PenPoint, Reveals } from '../timeline';

const lingerMs = 200;
/** How much longer than its reveal each kind of item keeps the pen busy: a card goes on to write its title. */
const penWork: Partial<Record<DrawingItem['type'], number>> = { mark: 0, paperItem: 0, part: 0, paper: 800 };

type PenRoutes = ReadonlyMap<string, DisplayPoint[]>;

export interface PenListener {
  /** `null` also comes in the pause between two items. */
  onPen(point: DisplayPoint | null): void;
  /** All that was revealed has been drawn. */
  onPenRest(): void;
}

export function penRoutesOf(inkMarks: readonly DrawingItemOf<'mark'>[]): PenRoutes {
  return new Map(inkMarks.map(({ id, mark }) => [id, markPenPath(mark)]));
}

/** Tells where the pen is, of ink marks, cards and stages the one that began last. */
export class PenFollower {
  /** Where each card and stage is drawing now. They keep their own entries, under "paper:" or "scene:" and their id. */
  readonly penRef = { current: new Map<string, PenPoint>() };
  private reported = '';
  private hasDrawn = false;

  constructor(private readonly listener: PenListener) {}

  /** Runs until all that is revealed has been drawn. Returns the function that stops it sooner. */
  follow(routes: PenRoutes, timeline: Pick<DrawingSnapshot, 'items' | 'reveals' | 'fadingSince'>): () => void {
    const { items, reveals, fadingSince } = timeline;
    const endMs = penDeadline(items, reveals) + lingerMs;
    // What is fading goes on being drawn for a moment, and would pull the orb back from its way home.
    const holdsPen = ([key]: [string, unknown]) => !fadingSince.has(key.replace(/^(paper|scene):/, ''));
    const liveRoutes = new Map([...routes].filter(holdsPen));
    const stop = onEveryFrame(() => {
      const now = performance.now();
      const viewPoints = [...this.penRef.current].filter(holdsPen).map(([, point]) => point);
      const points = [...inkPenPoints(liveRoutes, reveals, now), ...viewPoints];
      this.report(points.reduce<PenPoint | null>((best, next) => (best && best.atMs >= next.atMs ? best : next), null));
      if (now < endMs || points.length > 0) return;
      stop();
      if (this.hasDrawn) this.listener.onPenRest();
      this.hasDrawn = false;
    });
    return stop;
  }

  private report(point: PenPoint | null): void {
    const key = point ? `${Math.round(point.x)},${Math.round(point.y)}` : '';
    if (key !== this.reported) this.listener.onPen(point && { x: point.x, y: point.y });
    this.reported = key;
    if (point) this.hasDrawn = true;
  }
}

function penDeadline(items: DrawingSnapshot['items'], reveals: Reveals): number {
  let deadlineMs = Number.NEGATIVE_INFINITY;
  for (const { id, type } of items.values()) {
    const [reveal, extraMs] = [reveals.get(id), penWork[type]];
    if (reveal && extraMs !== undefined)
      deadlineMs = Math.max(deadlineMs, reveal.startMs + reveal.durationMs + extraMs);
  }
  return deadlineMs;
}

function inkPenPoints(routes: PenRoutes, reveals: Reveals, now: number): PenPoint[] {
  return [...routes].flatMap(([id, route]) => {
    const reveal = reveals.get(id);
    if (!reveal || now < reveal.startMs || now >= reveal.startMs + reveal.durationMs) return [];
    return { ...pointAlongPath(route, (now - reveal.startMs) / reveal.durationMs), atMs: reveal.startMs };
  });
}
