import { EventEmitter } from 'node:events';
import { minuteMs, secondMs } from '@common/durations';
import {
  type Place,
  type PlaceDetail,
  type PlaceList,
  placeDetailSchema,
  placeListSchema,
  placeSchema,
} from '@common/places/place';
import { emptyPlacesState, type PlacesState } from '@common/places/placesState';
import type { PlaceThingKind, PlaceThingOf } from '@common/places/placeThing';
import type { AccountState } from '@common/shell/account';
import { accountService } from '@main/shell/cloud/accountService';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import { cloudJSONRequest, cloudWrite } from '@main/shell/cloud/cloudRequest';
import { Generation } from '@main/shell/generation';
import { SingleFlight } from '@main/shell/singleFlight';
import { Timer } from '@main/shell/timing';
import { z } from 'zod';
import { isSameName, normalizedName } from './names';
import { placePath, placesPath } from './placePaths';
import { formatPlacesBlock } from './placesBlock';

const refreshIntervalMs = 5 * minuteMs;
const seedingRefreshMs = 20 * secondMs;
const minimumPrefixLength = 3;
const maximumListedTextLength = 1000;

const detailAnswer = z.object({ place: placeDetailSchema });
const creationAnswer = z.object({
  place: placeSchema.pick({ id: true, name: true, isDark: true }),
  existed: z.boolean().default(false),
});

type WriteMethod = 'POST' | 'PATCH' | 'DELETE';

/** The one road to the user's places, which the cloud keeps. It holds the last list, so that no turn waits for it. */
export class PlacesManager extends EventEmitter<{ change: [PlacesState] }> {
  private state = emptyPlacesState;
  private userId: string | null = null;
  /** Aborts when its user leaves, so that a late answer can't bring their places back. */
  private readonly session = new Generation();
  private readonly refreshInFlight = new SingleFlight();
  private refreshAfterLatestWrite = Promise.resolve();
  private lastLoggedSummary = '';
  private readonly refreshTimer = new Timer();
  private readonly seedingTimer = new Timer();

  constructor() {
    super();
    accountService.on('change', this.followAccount);
    this.refreshTimer.repeat(refreshIntervalMs, () => void this.refresh());
    this.followAccount(accountService.currentState);
  }

  get currentState(): PlacesState {
    return this.state;
  }

  get places(): Place[] {
    return this.state.list?.items ?? [];
  }

  /** False before the first list, and while the cloud lists a place that cannot be read. */
  get hasEveryPlace(): boolean {
    return this.state.list?.unreadableCount === 0;
  }

  get placesBlock(): string {
    return formatPlacesBlock(this.places, { hasEveryPlace: this.hasEveryPlace });
  }

  /** Never fails: a failure shows as `error`, beside the last good list. Concurrent callers share one request. */
  async refresh(): Promise<void> {
    const { signal } = this.session;
    if (!this.state.isAvailable || signal.aborted) return;
    await this.refreshInFlight.run(() => this.readList(signal));
  }

  /** By id, by name, or by the beginning of a name. */
  find(reference: string): Place | null {
    const prefix = normalizedName(reference);
    const beginsAlike = ({ name }: Place) =>
      prefix.length >= minimumPrefixLength && normalizedName(name).startsWith(prefix);
    return this.findExactly(reference) ?? this.places.find(beginsAlike) ?? null;
  }

  /**
   * Like `find`, but also knows a place that was started or renamed a moment ago, as by the call before. A name's
   * beginning counts only in a list that is whole and fresh: "Car" may be a place that another lacks, and not "Career".
   */
  async findAfterWrites(reference: string, { isWholeName = false } = {}): Promise<Place | null> {
    if (!this.findExactly(reference)) await this.refreshAfterLatestWrite;
    return isWholeName || !this.hasEveryPlace || this.state.error ? this.findExactly(reference) : this.find(reference);
  }

  async detail(placeId: string): Promise<PlaceDetail> {
    return (await cloudJSONRequest(placePath(placeId), detailAnswer)).place;
  }

  async findThing<Kind extends PlaceThingKind>(
    placeId: string,
    title: string,
    kind: Kind,
  ): Promise<PlaceThingOf<Kind> | null> {
    const { things } = await this.detail(placeId);
    return (
      things.find((thing): thing is PlaceThingOf<Kind> => thing.kind === kind && isSameName(thing.title, title)) ?? null
    );
  }

  createPlace(name: string): Promise<z.infer<typeof creationAnswer>> {
    return this.writeAndRead(placesPath, 'POST', { name }, creationAnswer);
  }

  write(apiPath: string, method: WriteMethod, body?: object): Promise<void> {
    return cloudWrite(apiPath, { method, body }).finally(() => this.refreshAfterWrite());
  }

  writeAndRead<Data>(apiPath: string, method: WriteMethod, body: object, answer: z.ZodType<Data>): Promise<Data> {
    return cloudJSONRequest(apiPath, answer, { method, body }).finally(() => this.refreshAfterWrite());
  }

  dispose(): void {
    accountService.off('change', this.followAccount);
    this.refreshTimer.stop();
    this.endSession();
  }

  private findExactly(reference: string): Place | null {
    const { places } = this;
    return places.find(({ id }) => id === reference) ?? places.find(({ name }) => isSameName(name, reference)) ?? null;
  }

  /** A read that is already under way may have missed the write, so another follows it. */
  private refreshAfterWrite(): void {
    this.refreshAfterLatestWrite = this.refreshInFlight.current?.then(() => this.refresh()) ?? this.refresh();
  }

  private async readList(signal: AbortSignal): Promise<void> {
    try {
      const list = await cloudJSONRequest(placesPath, placeListSchema, {
        signal,
        maximumTextLength: maximumListedTextLength,
      });
      signal.throwIfAborted();
      this.logIfChanged(list);
      this.setState({ list, error: null, revision: this.state.revision + 1 });
      if (list.seeding && !this.seedingTimer.isRunning) {
        this.seedingTimer.start(seedingRefreshMs, () => void this.refresh());
      }
    } catch (error) {
      if (signal.aborted) return;
      console.warn(`🗺️ Couldn't refresh places: ${placeErrorText(error)}`);
      this.setState({ error: placeErrorText(error) });
    }
  }

  private readonly followAccount = ({ isSignedIn, userId }: AccountState): void => {
    if (isSignedIn === this.state.isAvailable && userId === this.userId) return;
    this.userId = userId;
    this.endSession();
    this.session.advance();
    this.setState({ isAvailable: isSignedIn, list: null, error: null });
    void this.refresh();
  };

  private endSession(): void {
    this.session.end();
    this.refreshInFlight.abandon();
    this.seedingTimer.stop();
  }

  private logIfChanged({ items, unreadableCount, seeding }: PlaceList): void {
    const unreadable = unreadableCount > 0 ? [`${unreadableCount} unreadable`] : [];
    const summary = [...items.map(summarize), ...unreadable].join(', ');
    if (summary === this.lastLoggedSummary) return;
    this.lastLoggedSummary = summary;
    console.log(`🗺️ Places: ${summary || 'none'}${seeding ? ' (gathering)' : ''}`);
  }

  private setState(changes: Partial<PlacesState>): void {
    this.state = { ...this.state, ...changes };
    this.emit('change', this.state);
  }
}

function summarize({ name, isDark, things }: Place): string {
  const titles = things.map(({ title }) => title).join(', ');
  return `${name}${isDark ? ' (dark)' : ''}${things.length > 0 ? ` [${titles}]` : ''}`;
}
