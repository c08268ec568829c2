/*
 * Builds the object through which a page talks to the main process, with one method for each row
 * of `operations`. A method only passes its channel and arguments to the transport, so the same
 * code serves Electron's preload script and a test that runs in one process.
 */
import type { Call, OneWay, Operation, Subscription } from './operationKinds';
import { type OperationName, type Operations, operations } from './operations';

export type Unsubscribe = () => void;

/**
 * Turns a row into its method's signature: `onOverlayFadeOut`, a subscription to a number, becomes
 * `(listener: (value: number) => void) => Unsubscribe`.
 */
type Method<Row> =
  Row extends Call<infer Values, infer Reply>
    ? (...values: Values) => Promise<Reply>
    : Row extends OneWay<infer Values>
      ? (...values: Values) => void
      : Row extends Subscription<infer Value>
        ? (listener: (value: Value) => void) => Unsubscribe
        : never;

/** The object that every page finds under the global name `pavu`. */
export type PavuBridge = { readonly [Name in OperationName]: Method<Operations[Name]> };

export const bridgeGlobalName = 'pavu';

/** How a host carries messages between one page and the main process. */
export interface BridgeTransport {
  send(channel: string, values: unknown[]): void;
  invoke(channel: string, values: unknown[]): Promise<unknown>;
  /** Each subscription stands alone, even when the same listener is given twice. */
  subscribe(channel: string, listener: (value: unknown) => void): Unsubscribe;
}

export function createPavuBridge(transport: BridgeTransport): PavuBridge {
  const methods = Object.entries(operations).map(([name, operation]) => [name, methodFor(operation, transport)]);
  // `Object.fromEntries` gives `any` here, so the compiler does not check that `methodFor` returns
  // what each row's type promises.
  const bridge: PavuBridge = Object.fromEntries(methods);
  // The three overrides must come after the spread to replace the plain methods. They fill in
  // omitted arguments, so `endDeskLive(null)` sends `[null, false]`, and they call `bridge`, not
  // the new object, which would recurse.
  return {
    ...bridge,
    spawnAgent: (task, includeScreenContext, placeId) => bridge.spawnAgent(task, includeScreenContext, placeId ?? null),
    startDeskLive: (site, recipeId, page) => bridge.startDeskLive(site, recipeId ?? null, page === true),
    endDeskLive: (signedIn, trouble) => bridge.endDeskLive(signedIn, trouble === true),
  };
}

function methodFor({ kind, channel }: Operation, transport: BridgeTransport) {
  switch (kind) {
    case 'oneWay':
      return (...values: unknown[]) => transport.send(channel, values);
    case 'call':
      return (...values: unknown[]) => transport.invoke(channel, values);
    case 'subscription':
      return (listener: (value: unknown) => void) => transport.subscribe(channel, listener);
  }
}
