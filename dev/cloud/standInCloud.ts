import { createServer } from 'node:http';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import { getRequestListener } from '@hono/node-server';
import { listenOnLoopback } from '@main/shell/loopback';
import { Hono } from 'hono';
import { configuration } from './configuration';
import { Accounts, type CloudUser } from './frame/accounts';
import { accessTokenOf, requireLoopbackHost, requireUser } from './frame/authorization';
import { CloudStore, type CloudWay, type UserState } from './frame/cloudStore';
import { notFound, Refusal } from './frame/replies';
import type { CloudFrame, CloudRoutes } from './frame/routeGroup';
import { acceptSockets } from './frame/sockets';
import { Traffic } from './frame/traffic';
import { routeGroups } from './routeGroups';

export interface StandInCloudOptions {
  way?: CloudWay;
  /** Where lasting state is kept; without one everything ends with the run. */
  folder?: string;
  port?: number;
  /** False closes each connection after one answer. */
  keepsConnections?: boolean;
}

export interface StandInCloud {
  apiBaseURL: string;
  webBaseURL: string;
  /** The one who signs in unless another is named. */
  user: CloudUser;
  accounts: Accounts;
  traffic: Traffic;
  /** What it serves under the API base, with `*` for each id: "PATCH /tasks/*". */
  apiRoutes: string[];
  /** A group's live state, to read, or to script by changing it. */
  stateOf<State extends object>(kind: UserState<State>, user?: CloudUser): State;
  /** Replaces whole sections of the configuration; the app sees them at its next fetch. */
  configure(sections: DesktopConfig, user?: CloudUser): void;
  /** Cuts every open socket off without a closing handshake. */
  dropSockets(): void;
  close(): Promise<void>;
}

const apiBasePath = '/api/v1';

export async function startStandInCloud(options: StandInCloudOptions = {}): Promise<StandInCloud> {
  const { way = 'demo', folder, port = 0, keepsConnections = true } = options;
  const closing = new AbortController();
  const store = new CloudStore(way, folder);
  const accounts = new Accounts(way, store);
  const traffic = new Traffic(closing.signal);

  const routes = buildRoutes({ way, store, accounts, closing: closing.signal }, traffic);
  const server = createServer(getRequestListener(routes.fetch, { overrideGlobalObjects: false }));
  if (!keepsConnections) server.maxRequestsPerSocket = 1;
  const sockets = acceptSockets(server, routes);
  const webBaseURL = await listenOnLoopback(server, port);

  const [user] = accounts.users;
  const dropSockets = () => {
    for (const socket of sockets.clients) socket.terminate();
  };
  return {
    apiBaseURL: webBaseURL + apiBasePath,
    webBaseURL,
    user,
    accounts,
    traffic,
    apiRoutes: apiRoutesOf(routes),
    stateOf: (kind, owner = user) => store.of(kind, owner.id),
    configure: (sections, owner = user) => void Object.assign(store.of(configuration, owner.id), sections),
    dropSockets,
    async close() {
      closing.abort();
      dropSockets();
      server.close();
      server.closeAllConnections();
      store.save();
    },
  };
}

function buildRoutes(shared: Omit<CloudFrame, 'api' | 'openApi' | 'website'>, traffic: Traffic): CloudRoutes {
  const frame: CloudFrame = { ...shared, api: new Hono(), openApi: new Hono(), website: new Hono() };
  frame.api.use(requireUser(frame.accounts));
  for (const addGroup of routeGroups) addGroup(frame);

  const routes: CloudRoutes = new Hono();
  routes.use(requireLoopbackHost);
  routes.use(`${apiBasePath}/*`, async (context, next) => {
    const proceed = async () => {
      await next();
      if (context.req.method !== 'GET') frame.store.save();
      return context.res;
    };
    const path = new URL(context.req.url).pathname.slice(apiBasePath.length);
    const userId = frame.accounts.holderOf(accessTokenOf(context))?.id ?? null;
    // Nobody reads what the personal cloud was sent, and its screenshots and recordings would pile up.
    const answer = await (frame.way === 'demo' ? traffic.pass(context, path, userId, proceed) : proceed());
    if (!context.finalized || answer !== context.res) context.res = answer;
  });
  routes.route(apiBasePath, frame.openApi).route(apiBasePath, frame.api).route('/', frame.website);
  routes.notFound(() => notFound('Route').toResponse());
  routes.onError((error) => {
    if (error instanceof Refusal) return error.toResponse();
    if (!frame.closing.aborted) console.error('💥 The stand-in cloud failed:', error);
    return new Refusal(500, 'INTERNAL', error.message).toResponse();
  });
  return routes;
}

function apiRoutesOf({ routes }: CloudRoutes): string[] {
  return routes
    .filter(({ method, path }) => method !== 'ALL' && path.startsWith(apiBasePath))
    .map(({ method, path }) => `${method} ${path.slice(apiBasePath.length).replace(/:[^/]+/g, '*')}`);
}
