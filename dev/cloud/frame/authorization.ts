/*
 * Decides whether a request may go on: it finds the access token, asks `Accounts` for its holder
 * and sets that user on the context for the handlers after it. A separate check admits only
 * loopback host names.
 */
import type { MiddlewareHandler } from 'hono';
import type { Accounts } from './accounts';
import { Refusal } from './replies';
import type { CloudContext, CloudEnvironment } from './routeGroup';

const bearerProtocolPrefix = 'pavu.bearer.';

export function offeredProtocols(context: CloudContext): string[] {
  // "a, b" gives two names; without the header the result is one empty string, which matches no
  // prefix.
  return (context.req.header('sec-websocket-protocol') ?? '').split(',').map((protocol) => protocol.trim());
}

export function accessTokenOf(context: CloudContext): string | undefined {
  // Browsers can't set an authorization header on a WebSocket, so an upgrade carries its token as
  // an offered protocol: "pavu.bearer.abc" yields "abc".
  if (!context.env.upgrade) return context.req.header('authorization')?.match(/^Bearer (.+)$/)?.[1];
  const protocol = offeredProtocols(context).find((offered) => offered.startsWith(bearerProtocolPrefix));
  return protocol?.slice(bearerProtocolPrefix.length);
}

export function requireUser(accounts: Accounts): MiddlewareHandler<CloudEnvironment> {
  return (context, next) => {
    const user = accounts.holderOf(accessTokenOf(context));
    if (!user) throw new Refusal(401, 'UNAUTHORIZED', 'The access token is missing or no longer valid');
    // Upgrades are exempt from the version header for the same reason.
    if (!context.env.upgrade && !context.req.header('x-pavu-version')) {
      throw new Refusal(400, 'VERSION_REQUIRED', 'The app version is missing');
    }
    context.set('user', user);
    return next();
  };
}

/** Keeps out a web page whose own host name has been pointed at the loopback address. */
export const requireLoopbackHost: MiddlewareHandler<CloudEnvironment> = (context, next) => {
  const { hostname } = new URL(context.req.url);
  if (hostname !== '127.0.0.1' && hostname !== 'localhost') throw new Refusal(403, 'FORBIDDEN', 'Unknown host');
  return next();
};
