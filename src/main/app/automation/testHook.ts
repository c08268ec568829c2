import { createServer, type IncomingMessage, type Server } from 'node:http';
import { errorMessage } from '@common/errors';
import { environmentVariable } from '@main/shell/environment';
import { listenOnLoopback } from '@main/shell/loopback';
import { z } from 'zod';

const maximumBodyLength = 10_000;
const portNumber = z.coerce.number().int().min(1).max(65_535);

export interface AutomationReply {
  status: number;
  body: unknown;
}

type AutomationRoute = (readJson: () => Promise<unknown>) => AutomationReply | Promise<AutomationReply>;

/** By the method and the path exactly as sent. */
export type AutomationRoutes = Record<`${'GET' | 'POST'} /${string}`, AutomationRoute>;

export const answered = (body: unknown): AutomationReply => ({ status: 200, body });
export const accepted: AutomationReply = { status: 202, body: { accepted: true } };
export const refused = (status: number, error: string): AutomationReply => ({ status, body: { error } });

/** Lets a program on this computer drive and watch the running app. Without `PAVU_TEST_PORT` nothing listens. */
export async function startTestHook(routes: AutomationRoutes): Promise<Server | null> {
  const port = portNumber.safeParse(environmentVariable('PAVU_TEST_PORT')).data;
  if (!port) return null;
  const table = new Map(Object.entries<AutomationRoute>({ 'GET /health': () => answered({ ok: true }), ...routes }));
  const server = createServer(async (request, response) => {
    const { status, body } = await answer(request, table).catch((error) => refused(500, errorMessage(error)));
    response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));
  });
  try {
    await listenOnLoopback(server, port);
    console.log(`🧪 Test hook listening on 127.0.0.1:${port}`);
    return server;
  } catch (error) {
    console.warn('⚠️ Test hook could not listen:', errorMessage(error));
    return null;
  }
}

async function answer(request: IncomingMessage, routes: Map<string, AutomationRoute>): Promise<AutomationReply> {
  if (isFromWebPage(request)) return refused(403, 'web pages may not use this port');
  const route = routes.get(`${request.method} ${request.url}`);
  return route ? route(() => readJson(request)) : refused(404, 'not found');
}

/**
 * Any site open in a browser could otherwise speak for the user, or read what they said. Only browsers send an origin,
 * and a site that has pointed its own name at this computer sends none, but asks for that name.
 */
function isFromWebPage({ headers: { origin, host = 'localhost' } }: IncomingMessage): boolean {
  return origin !== undefined || !/^(127\.0\.0\.1|localhost)(:\d+)?$/i.test(host);
}

async function readJson(request: IncomingMessage): Promise<unknown> {
  let text = '';
  for await (const chunk of request.setEncoding('utf8').iterator({ destroyOnReturn: false })) {
    text += chunk;
    if (text.length > maximumBodyLength) throw new Error('body too long');
  }
  return JSON.parse(text);
}
