import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Context, Hono } from 'hono';
import type { WebSocket } from 'ws';
import type { Accounts, CloudUser } from './accounts';
import type { CloudStore, CloudWay } from './cloudStore';

export interface CloudEnvironment {
  Bindings: {
    incoming: IncomingMessage;
    outgoing?: ServerResponse;
    /** Present when the request asks for a socket. */
    upgrade?: (onOpen: (socket: WebSocket) => void) => void;
  };
  Variables: { user: CloudUser };
}

export type CloudRoutes = Hono<CloudEnvironment>;
export type CloudContext = Context<CloudEnvironment>;

/** What a group of routes is given to build on. */
export interface CloudFrame {
  way: CloudWay;
  store: CloudStore;
  accounts: Accounts;
  /** Routes under the API base. Their caller has shown a valid access token and is `context.var.user`. */
  api: CloudRoutes;
  /** Routes under the API base that take no access token. */
  openApi: CloudRoutes;
  /** Pages under the website base. */
  website: CloudRoutes;
  /** Aborts when the cloud closes: whatever runs on after its request ends with it. */
  closing: AbortSignal;
}

export type RouteGroup = (frame: CloudFrame) => void;
