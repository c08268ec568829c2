/*
 * Serves the connecting and disconnecting of a user's apps and the running of sample tools on
 * them. Connecting adds a pending account and answers with its id; asking for that connection
 * later is what turns it connected, once its wait is over. From then on the app's tools are listed
 * and can be executed. The handlers work on the caller's own `connectedApps` state and change it
 * in place.
 */
import { integrationIds, isIntegrationId } from '@common/integrations/integrationCatalog';
import { z } from 'zod';
import { configuration } from '../configuration';
import { notFound, Refusal, readBody, reply } from '../frame/replies';
import type { CloudContext, CloudFrame, RouteGroup } from '../frame/routeGroup';
import { type AppAccount, addAppAccount, connectedApps } from './connectedApps';
import { sampleToolsOf } from './sampleApps';

/** A reserved name: the app opens only https addresses, which a server on this computer can't offer. */
const signInBaseURL = 'https://connect.pavu.example';
const sampleLabels = ['sam@example.com', 'sam@work.example', 'sam@club.example'];

const execution = z.strictObject({
  tool: z.string(),
  arguments: z.looseObject({}),
  account: z.string().optional(),
});

export const integrationRoutes: RouteGroup = (frame) => {
  connectionRoutes(frame);
  toolRoutes(frame);
};

/**
 * `connected` reads `apps.accounts` at each call, so it also sees a list that `disconnect` has
 * replaced. Pending and failed accounts don't count.
 */
function appsOf({ store }: CloudFrame, context: CloudContext) {
  const apps = store.of(connectedApps, context.var.user.id);
  const connected = (id: string) =>
    apps.accounts.filter(({ integrationId, status }) => integrationId === id && status === 'connected');
  return { apps, connected };
}

function connectionRoutes(frame: CloudFrame): void {
  const { api, store } = frame;

  api.get('/integrations', (context) => {
    const { connected } = appsOf(frame, context);
    const items = integrationIds.map((id) => {
      const accounts = connected(id).map((account) => ({ id: account.id, label: account.label }));
      return { id, status: accounts.length > 0 ? 'connected' : 'disconnected', accounts };
    });
    return reply({ items });
  });

  api.post('/integrations/:app/connect', async (context) => {
    await readBody(context, z.strictObject({}));
    const app = context.req.param('app');
    // A user whose configuration names no integrations is offered none, so connecting any app
    // answers 404.
    const offered = store.of(configuration, context.var.user.id).integrations?.available ?? [];
    if (!isIntegrationId(app) || !offered.includes(app)) throw notFound('Integration');
    const { apps, connected } = appsOf(frame, context);
    const { id } = addAppAccount(apps, app, sampleLabels[connected(app).length], 'pending');
    return reply({ redirectUrl: `${signInBaseURL}/${app}/${id}`, connectedAccountId: id });
  });

  api.get('/integrations/connections/:id', (context) => {
    const { accounts, connectsAfterMs } = appsOf(frame, context).apps;
    const account = accounts.find(({ id }) => id === context.req.param('id'));
    if (!account) throw notFound('Connection');
    // With 3000 ms, a poll after 2999 ms still answers pending and one after 3000 ms connects.
    // Null never connects here, and a failed account stays failed.
    const hasWaited = connectsAfterMs !== null && Date.now() - account.startedAt >= connectsAfterMs;
    if (account.status === 'pending' && hasWaited) account.status = 'connected';
    return reply({ status: account.status });
  });

  // Pending and failed accounts are removed too. Finding nothing to remove is a 404, so repeating
  // a disconnect fails.
  function disconnect(context: CloudContext, isMeant: (account: AppAccount) => boolean): Response {
    const { apps } = appsOf(frame, context);
    const meant = apps.accounts.filter(
      (account) => account.integrationId === context.req.param('app') && isMeant(account),
    );
    if (meant.length === 0) throw notFound('Connection');
    apps.accounts = apps.accounts.filter((account) => !meant.includes(account));
    return reply();
  }
  api.delete('/integrations/:app', (context) => disconnect(context, () => true));
  api.delete('/integrations/:app/accounts/:id', (context) =>
    disconnect(context, ({ id }) => id === context.req.param('id')),
  );
}

function toolRoutes(frame: CloudFrame): void {
  // An app's tools count once it has a connected account, so executing a tool of an unconnected
  // app is a 404, just like an unknown slug.
  const usableTools = (context: CloudContext) =>
    integrationIds.filter((id) => appsOf(frame, context).connected(id).length > 0).flatMap(sampleToolsOf);

  frame.api.get('/integrations/tools', (context) => reply({ tools: usableTools(context).map(({ tool }) => tool) }));

  frame.api.post('/integrations/tools/execute', async (context) => {
    const call = await readBody(context, execution);
    const { apps, connected } = appsOf(frame, context);
    const sample = usableTools(context).find(({ tool }) => tool.slug === call.tool);
    if (!sample) throw notFound('Tool');
    // Without a named account each id is compared with itself and all are kept, so a sole account
    // is used and two are refused as unclear. A named one must be connected to this tool's app.
    const [account, another] = connected(sample.tool.integrationId).filter(({ id }) => id === (call.account ?? id));
    if (!account || another) throw new Refusal(400, 'ACCOUNT_UNCLEAR', 'Name one of the connected accounts');

    // Runs before the call is recorded because it validates the arguments: a refused call throws
    // and never lands in `sent`.
    const data = sample.run(apps, call.arguments);
    if (sample.tool.isOutward) apps.sent.push({ ...call, account: account.id });
    return reply({ successful: true, data });
  });
}
