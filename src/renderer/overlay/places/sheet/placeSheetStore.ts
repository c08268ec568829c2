import type { BridgeCallResult } from '@bridge/operationKinds';
import { secondMs } from '@common/durations';
import type { PlaceDetail } from '@common/places/place';
import type { PlaceThingOf } from '@common/places/placeThing';
import { createStore } from 'zustand';

/** A read follows every failed change at once, and would take its problem away before anyone could see it. */
const shortestProblemMs = 4 * secondMs;
const sparkProblem = "Couldn't send it: sparks need Pavu Cloud and sparks turned on.";

export type ListItem = PlaceThingOf<'list'>['body']['items'][number];

interface SheetState {
  detail: PlaceDetail | null;
  problem: string | null;
  /** The place is being deleted, rested, relit or given a task. */
  isBusy: boolean;
}

/** One open place: what the sheet shows of it, and the changes, which show at once and are then asked for. */
export class PlaceSheetStore {
  readonly state = createStore<SheetState>(() => ({ detail: null, problem: null, isBusy: false }));
  /** Counts reads and edits, so that an answer older than either is dropped. */
  private generation = 0;
  private pendingEdits = 0;
  private problemStaysUntil = 0;
  private revision: number | null = null;

  constructor(private readonly placeId: string) {}

  /** Reads the place once for each revision of the list. */
  followRevision(revision: number): void {
    if (revision !== this.revision) void this.read();
    this.revision = revision;
  }

  async read(): Promise<void> {
    const generation = ++this.generation;
    const result = await pavu.getPlace(this.placeId);
    // It would undo an edit that is still on its way. The list is refreshed after each, which brings another read.
    if (generation !== this.generation || this.pendingEdits > 0) return;
    if (!result.ok) this.state.setState({ problem: result.error });
    else this.state.setState({ detail: result.value, ...(Date.now() >= this.problemStaysUntil && { problem: null }) });
  }

  toggleItem(thingId: string, { id, done }: ListItem): Promise<void> {
    return this.edit(
      withItems(thingId, (items) => items.map((item) => (item.id === id ? { ...item, done: !done } : item))),
      pavu.changePlaceList(thingId, done ? { uncheck: [id] } : { check: [id] }),
    );
  }

  removeItem(thingId: string, { id }: ListItem): Promise<void> {
    return this.edit(
      withItems(thingId, (items) => items.filter((item) => item.id !== id)),
      pavu.changePlaceList(thingId, { remove: [id] }),
    );
  }

  deleteThing(thingId: string): Promise<void> {
    return this.edit(
      ({ things }) => ({ things: things.filter(({ id }) => id !== thingId) }),
      pavu.deletePlaceThing(thingId),
    );
  }

  endLoop(loopId: string): Promise<void> {
    return this.edit(({ loops }) => ({ loops: loops.filter(({ id }) => id !== loopId) }), pavu.endPlaceLoop(loopId));
  }

  setDark(isDark: boolean): Promise<boolean> {
    return this.whileBusy(pavu.setPlaceDark(this.placeId, isDark));
  }

  deletePlace(): Promise<boolean> {
    return this.whileBusy(pavu.deletePlace(this.placeId));
  }

  sendSpark(task: string): Promise<boolean> {
    const spawning = pavu.spawnAgent(task, false, this.placeId);
    return this.whileBusy(
      spawning.then((sparkId) => (sparkId ? { ok: true, value: null } : { ok: false, error: sparkProblem })),
    );
  }

  private async edit(change: DetailChange, request: Promise<BridgeCallResult>): Promise<void> {
    this.generation++;
    this.pendingEdits++;
    this.state.setState(({ detail }) => ({ detail: detail && { ...detail, ...change(detail) } }));
    const result = await request;
    this.pendingEdits--;
    if (!this.report(result)) await this.read();
  }

  private async whileBusy(request: Promise<BridgeCallResult>): Promise<boolean> {
    this.state.setState({ isBusy: true });
    try {
      return this.report(await request);
    } finally {
      this.state.setState({ isBusy: false });
    }
  }

  private report(result: BridgeCallResult): boolean {
    if (!result.ok) {
      this.problemStaysUntil = Date.now() + shortestProblemMs;
      this.state.setState({ problem: result.error });
    }
    return result.ok;
  }
}

type DetailChange = (detail: PlaceDetail) => Partial<PlaceDetail>;

function withItems(thingId: string, change: (items: ListItem[]) => ListItem[]): DetailChange {
  return ({ things }) => ({
    things: things.map((thing) =>
      thing.id === thingId && thing.kind === 'list' ? { ...thing, body: { items: change(thing.body.items) } } : thing,
    ),
  });
}
