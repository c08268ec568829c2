declare const signature: unique symbol;

/** Carries an operation's types for the compiler; at run time an operation is only its kind and its channel. */
interface Typed<Signature> {
  readonly channel: string;
  readonly [signature]?: Signature;
}

/** The page hands something over and hears nothing back. */
export interface OneWay<Values extends unknown[]> extends Typed<{ values: Values }> {
  readonly kind: 'oneWay';
}

/** The page asks and gets a promise of the reply. */
export interface Call<Values extends unknown[], Reply> extends Typed<{ values: Values; reply: Reply }> {
  readonly kind: 'call';
}

/** The main process pushes to whoever is listening at that moment; nothing is replayed. */
export interface Subscription<Value> extends Typed<{ value: Value }> {
  readonly kind: 'subscription';
}

export type Operation = OneWay<unknown[]> | Call<unknown[], unknown> | Subscription<unknown>;

export function oneWay<Values extends unknown[]>(channel: string): OneWay<Values> {
  return { kind: 'oneWay', channel };
}

export function call<Values extends unknown[], Reply>(channel: string): Call<Values, Reply> {
  return { kind: 'call', channel };
}

export function subscription<Value>(channel: string): Subscription<Value> {
  return { kind: 'subscription', channel };
}

/** The reply of a call that goes to the cloud. The page shows `error` unchanged. */
export type BridgeCallResult<Value = null> = { ok: true; value: Value } | { ok: false; error: string };

export function cloudCall<Values extends unknown[], Value = null>(
  channel: string,
): Call<Values, BridgeCallResult<Value>> {
  return call(channel);
}
