import type { DrawingItem } from '@common/drawing/drawingItem';
import type { DrawingEvent } from '@common/overlay/overlayEvent';
import { type FadeTimes, fadeOutMs, type Reveals } from '../timeline';
import { lineUp } from './lineUp';
import { idsRemovedBy, type Removal } from './removals';

const hurryMs = 260;
/** A beat this young belongs to the sentence after the one that has just ended. */
const hurryGraceMs = 700;
const dropDelayMs = fadeOutMs + 30;

export interface DrawingSnapshot {
  displayKey: string | null;
  /** In the order in which they were first planned. */
  items: ReadonlyMap<string, DrawingItem>;
  /** An item without a reveal is planned but not yet seen. */
  reveals: Reveals;
  fadingSince: FadeTimes;
  revision: number;
}

const emptySnapshot: DrawingSnapshot = {
  displayKey: null,
  items: new Map(),
  reveals: new Map(),
  fadingSince: new Map(),
  revision: 0,
};

/** One display's timeline: what is planned, when each thing draws so as to keep up with the voice, and when it goes. */
export class DrawingStore {
  private snapshot = emptySnapshot;
  private timelineEndMs = Number.NEGATIVE_INFINITY;
  private readonly beatStarts = new Map<string, number>();
  private readonly listeners = new Set<() => void>();

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  readonly getSnapshot = (): DrawingSnapshot => this.snapshot;

  handle(event: Exclude<DrawingEvent, { type: 'clearDrawings' }>, displayKey: string, now = performance.now()): void {
    if (event.type === 'drawReveal') this.reveal(event.itemIds, event.speakingMs, now);
    else if (event.type === 'drawDrop') this.drop(event.itemIds);
    else if (event.type === 'drawHurry') this.hurry(now);
    else if (event.displayKey === displayKey) this.plan(displayKey, event.items);
  }

  /** Takes a card or a stage away, with everything on it. */
  close(id: string): void {
    this.takeAway({ type: 'erase', id: `close-${id}`, target: id });
  }

  clear(): void {
    this.fadeOut([...this.snapshot.items.keys()]);
  }

  private plan(displayKey: string, planned: readonly DrawingItem[]): void {
    const items = new Map(this.snapshot.items);
    for (const item of planned) items.set(item.id, item);
    this.update({ displayKey, items });
  }

  private reveal(ids: readonly string[], speakingMs: number, now: number): void {
    const { items, reveals: revealed } = this.snapshot;
    const due = ids.flatMap((id) => (revealed.has(id) ? [] : (items.get(id) ?? [])));
    if (due.length === 0) return;

    const beatStartMs = Math.max(now, this.timelineEndMs);
    const { places, endMs } = lineUp(due, beatStartMs, speakingMs);
    const reveals = new Map(revealed);
    for (const { item, reveal } of places) {
      reveals.set(item.id, reveal);
      this.beatStarts.set(item.id, beatStartMs);
      this.scheduleChange(item, reveal.startMs - now);
    }
    this.timelineEndMs = endMs;
    this.update({ reveals });
  }

  private scheduleChange(item: DrawingItem, delayMs: number): void {
    if (item.type === 'erase' || item.type === 'clear') {
      setTimeout(() => this.takeAway(item), delayMs);
    } else if (item.type === 'recolor' || item.type === 'label' || item.type === 'move') {
      // The views compare these with the clock as they render, so they need a render once the time has come.
      setTimeout(() => this.update({}), delayMs + 1);
    }
  }

  /** The sentence is over: its ink ends with it instead of trailing into the next. */
  private hurry(now: number): void {
    const deadlineMs = now + hurryMs;
    const late = [...this.snapshot.reveals].filter(
      ([id, { startMs, durationMs }]) =>
        startMs + durationMs > deadlineMs && this.beatStartOf(id) <= now - hurryGraceMs,
    );
    if (late.length === 0) return;

    const reveals = new Map(this.snapshot.reveals);
    for (const [id, { startMs, durationMs }] of late) {
      if (startMs > now) reveals.set(id, { startMs: now, durationMs: Math.min(durationMs, hurryMs) });
      else reveals.set(id, { startMs, durationMs: deadlineMs - startMs });
    }
    this.timelineEndMs = Math.min(this.timelineEndMs, deadlineMs);
    this.update({ reveals });
  }

  private beatStartOf(id: string): number {
    return this.beatStarts.get(id) ?? 0;
  }

  private takeAway(removal: Removal): void {
    this.fadeOut(idsRemovedBy(removal, [...this.snapshot.items.values()]));
  }

  private fadeOut(ids: readonly string[]): void {
    if (ids.length === 0) return;
    const now = performance.now();
    const fadingSince = new Map(this.snapshot.fadingSince);
    for (const id of ids) if (!fadingSince.has(id)) fadingSince.set(id, now);
    this.update({ fadingSince });
    setTimeout(() => this.drop(ids), dropDelayMs);
  }

  private drop(ids: readonly string[]): void {
    const items = new Map(this.snapshot.items);
    const reveals = new Map(this.snapshot.reveals);
    const fadingSince = new Map(this.snapshot.fadingSince);
    const forget = (id: string) => {
      for (const table of [items, reveals, fadingSince, this.beatStarts]) table.delete(id);
    };
    ids.forEach(forget);
    for (const item of items.values()) if ('target' in item && !items.has(item.target)) forget(item.id);

    if (items.size === 0) this.timelineEndMs = Number.NEGATIVE_INFINITY;
    this.update({ items, reveals, fadingSince });
  }

  private update(changes: Partial<DrawingSnapshot>): void {
    this.snapshot = { ...this.snapshot, ...changes, revision: this.snapshot.revision + 1 };
    for (const listener of this.listeners) listener();
  }
}
