import type { Call, OneWay, Subscription } from './operationKinds';
import { type OperationName, type Operations, operations } from './operations';

type NameOfKind<Kind> = {
  [Name in OperationName]: Operations[Name]['kind'] extends Kind ? Name : never;
}[OperationName];

/** What a page starts: the calls and the one-way requests. */
export type RequestName = NameOfKind<'call' | 'oneWay'>;
export type PushName = NameOfKind<'subscription'>;

export type PushedValue<Name extends PushName> = Operations[Name] extends Subscription<infer Value> ? Value : never;

/** Whatever its types say, a page can send anything: a handler has to parse what it is given. */
type Unchecked<Values extends unknown[]> = { [Index in keyof Values]: unknown };

type Handler<Row, Sender> =
  Row extends Call<infer Values, infer Reply>
    ? (sender: Sender, ...values: Unchecked<Values>) => Reply | Promise<Reply>
    : Row extends OneWay<infer Values>
      ? (sender: Sender, ...values: Unchecked<Values>) => void
      : never;

/** The handlers of the named requests, so that each area can own its rows. */
export type BridgeHandlers<Sender, Names extends RequestName = RequestName> = {
  [Name in Names]: Handler<Operations[Name], Sender>;
};

type Receiver<Sender> = (sender: Sender, ...values: unknown[]) => unknown;

interface Inbox<Sender> {
  on(channel: string, listener: Receiver<Sender>): void;
  handle(channel: string, handler: Receiver<Sender>): void;
}

/** Puts each of the given handlers on its operation's channel, for the life of the process. */
export function serveOperations<Sender>(
  inbox: Inbox<Sender>,
  handlers: Partial<BridgeHandlers<NoInfer<Sender>>>,
): void {
  const receivers: Record<string, Receiver<Sender> | undefined> = handlers;
  for (const [name, { kind, channel }] of Object.entries(operations)) {
    const receiver = receivers[name];
    if (!receiver) continue;
    if (kind === 'call') inbox.handle(channel, receiver);
    else inbox.on(channel, receiver);
  }
}

interface Page {
  send(channel: string, value: unknown): void;
}

export function pushToPage<Name extends PushName>(page: Page, name: Name, value: PushedValue<Name>): void {
  page.send(operations[name].channel, value);
}
