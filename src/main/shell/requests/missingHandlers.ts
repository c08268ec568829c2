import { operations } from '@bridge/operations';
import { dispatch, type Handlers } from '@common/handlers';
import { desktop } from '@platform/desktop';

/** These are served by the windows that they concern. */
const servedElsewhere = ['getOverlayInitInfo', 'sendAudioEvent'];

export function warnOfMissingHandler(name: string): void {
  console.warn(`⚠️ Nothing handles ${name} yet`);
}

export function dispatchOrWarn<Message extends { type: string }>(
  handlers: Partial<Handlers<Message>>,
  message: Message,
): void {
  if (message.type in handlers) dispatch(handlers as Handlers<Message>, message);
  else warnOfMissingHandler(message.type);
}

/** A call without a handler rejects by itself; a one-way request would vanish without this. */
export function warnOfUnservedRequests(served: object): void {
  for (const [name, { kind, channel }] of Object.entries(operations)) {
    if (kind !== 'oneWay' || name in served || servedElsewhere.includes(name)) continue;
    desktop().messaging.on(channel, () => warnOfMissingHandler(name));
  }
}
