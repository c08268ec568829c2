/*
 * Keeps a paged list in a zustand store. Loading from the start and loading more share one path,
 * which differs only in the items it keeps and the cursor it sends.
 */
import type { BridgeCallResult } from '@bridge/operationKinds';
import type { DeskHistoryPage, DeskHistoryQuery } from '@common/desk/deskTask';
import { createStore } from 'zustand/vanilla';

interface PagedListState<Item> {
  items: Item[];
  cursor: string | null;
  isLoading: boolean;
  problem: string | null;
}

/** A list that the cloud hands out a page at a time. Only the answer to the latest request counts. */
export class PagedList<Item> {
  readonly state = createStore<PagedListState<Item>>(() => ({
    items: [],
    cursor: null,
    isLoading: true,
    problem: null,
  }));
  private loadNumber = 0;
  /** The query that the items and the cursor answer. */
  private listedQuery: DeskHistoryQuery = {};

  constructor(
    private readonly readPage: (query: DeskHistoryQuery) => Promise<BridgeCallResult<DeskHistoryPage<Item>>>,
  ) {}

  loadFromStart(query: DeskHistoryQuery): Promise<void> {
    return this.load(query, [], undefined);
  }

  async loadMore(): Promise<void> {
    const { items, cursor, isLoading } = this.state.getState();
    // Without a cursor there is no further page, and during a load the call does nothing, so a
    // page is not appended twice.
    if (cursor && !isLoading) await this.load(this.listedQuery, items, cursor);
  }

  private async load(query: DeskHistoryQuery, kept: Item[], before: string | undefined): Promise<void> {
    const loadNumber = ++this.loadNumber;
    this.state.setState({ isLoading: true });
    const result = await this.readPage({ ...query, before });
    // A newer load has begun and owns the loading flag now, so this one leaves the state alone.
    if (loadNumber !== this.loadNumber) return;
    if (!result.ok) return this.state.setState({ isLoading: false, problem: result.error });
    // Set only on success: after a failed new query, items, cursor and query still match.
    this.listedQuery = query;
    const { items, nextCursor } = result.value;
    this.state.setState({ items: [...kept, ...items], cursor: nextCursor, isLoading: false, problem: null });
  }
}
