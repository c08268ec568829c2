/*
 * Runs the page side and the main side of the bridge against each other in one process, with two
 * event emitters and a map in place of Electron's messaging. A method called on `pavu` travels
 * through the transport to whatever `serveOperations` registered, while a push goes from
 * `pushToPage` through the second emitter to the page's listener.
 */
import { EventEmitter } from 'node:events';
import { describe, expect, it, vi } from 'vitest';
import { type BridgeHandlers, pushToPage, serveOperations } from './mainSide';
import { operations } from './operations';
import { createPavuBridge } from './pageSide';

/** Joins the two sides of the bridge in one process. */
function connect(handlers: Partial<BridgeHandlers<string>>) {
  const requests = new EventEmitter();
  const pushes = new EventEmitter();
  const calls = new Map<string, (sender: string, ...values: unknown[]) => unknown>();
  serveOperations<string>(
    {
      on: (channel, listener) => requests.on(channel, listener),
      handle: (channel, handler) => calls.set(channel, handler),
    },
    handlers,
  );
  const pavu = createPavuBridge({
    // The transport puts the sender in front of the values, because every handler takes it as its
    // first argument.
    send: (channel, values) => requests.emit(channel, 'page', ...values),
    invoke: async (channel, values) => calls.get(channel)?.('page', ...values),
    subscribe(channel, listener) {
      pushes.on(channel, listener);
      return () => pushes.off(channel, listener);
    },
  });
  return { pavu, page: { send: (channel: string, value: unknown) => pushes.emit(channel, value) } };
}

describe('the page bridge', () => {
  it('offers its operations, no two of a kind on one channel', () => {
    // The kind is part of the address because a call and a subscription may share a channel, as
    // `getDeskLiveState` and `onDeskLiveState` do on `desk:live-state`.
    const addresses = Object.values(operations).map(({ kind, channel }) => `${kind} ${channel}`);
    expect(new Set(addresses).size).toBe(addresses.length);
    expect(Object.keys(connect({}).pavu)).toEqual(Object.keys(operations));
  });

  it('carries calls and one-way requests with their sender, filling in what was left out', async () => {
    const spawnAgent = vi.fn(() => 'a_1');
    const endDeskLive = vi.fn();
    const { pavu } = connect({ spawnAgent, endDeskLive });

    expect(await pavu.spawnAgent('Find a flight', true)).toBe('a_1');
    // Nothing is awaited here: an emitter runs its listeners before `emit` returns, so the handler
    // has already been called when the checks below run.
    pavu.endDeskLive(null);

    expect(spawnAgent).toHaveBeenCalledWith('page', 'Find a flight', true, null);
    expect(endDeskLive).toHaveBeenCalledWith('page', null, false);
  });

  it('pushes to a listener until it unsubscribes', () => {
    const { pavu, page } = connect({});
    const listener = vi.fn();
    const unsubscribe = pavu.onOverlayFadeOut(listener);

    pushToPage(page, 'onOverlayFadeOut', 400);
    unsubscribe();
    pushToPage(page, 'onOverlayFadeOut', 800);

    expect(listener.mock.calls).toEqual([[400]]);
  });
});
