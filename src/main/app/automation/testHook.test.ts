/*
 * Runs the real test hook on a loopback port, with the turn and whisper routes on top of fake
 * hosts, and talks to it over HTTP. A helper first finds a port and puts it into the environment,
 * where the hook looks for it. The cases cover when the hook stays closed, what each request gets
 * back, and which callers are turned away.
 */
import { once } from 'node:events';
import { createServer, get } from 'node:http';
import { defaultWhisperSettings } from '@common/whisper/whisperSettings';
import { emptyWhisperState } from '@common/whisper/whisperState';
import { eventually } from '@dev/testing/eventually';
import { listenOnLoopback } from '@main/shell/loopback';
import { expect, it, onTestFinished, vi } from 'vitest';
import { startTestHook } from './testHook';
import { turnRoutes } from './turnRoutes';
import { whisperRoutes } from './whisperRoutes';

/**
 * Leaves the server listening until the caller frees it, so a test can either take over the port
 * or find it occupied. The spaces around the number check that padding does no harm.
 */
async function occupyPort() {
  const server = createServer();
  const origin = await listenOnLoopback(server);
  vi.stubEnv('PAVU_TEST_PORT', ` ${new URL(origin).port} `);
  return { origin, free: () => server[Symbol.asyncDispose]() };
}

async function openHook() {
  const turns = { recentTurnReports: () => [], simulateWakeForTests: vi.fn(), handleHeard: vi.fn() };
  const whisper = {
    inspect: () => ({ state: emptyWhisperState(defaultWhisperSettings), block: '', upcoming: [] }),
    start: () => Promise.reject(new Error('no microphone')),
    stop: async () => 'whisper is off.',
    ask: vi.fn(),
    setLens: vi.fn(),
    nudge: vi.fn(),
  };
  // The port must be free again before the hook starts, or the hook could not listen and would
  // return null. The origin stays valid, as the hook takes the same port.
  const { origin, free } = await occupyPort();
  await free();
  const server = await startTestHook({ ...turnRoutes(turns), ...whisperRoutes(whisper) });
  onTestFinished(() => void server?.close());
  const ask = async (path: string, body?: string, headers = {}) => {
    const response = await fetch(origin + path, { method: body === undefined ? 'GET' : 'POST', body, headers });
    return [response.status, await response.json()];
  };
  return { ask, origin, turns };
}

// 0 and 65536 lie just outside the accepted range, and 80.5 is not a whole number.
it.each(['', 'abc', '0', '80.5', '65536'])('stays closed for the port "%s"', async (port) => {
  vi.stubEnv('PAVU_TEST_PORT', port);
  expect(await startTestHook({})).toBeNull();
});

it('lets the app run on when its port is taken', async () => {
  onTestFinished((await occupyPort()).free);
  expect(await startTestHook({})).toBeNull();
});

// Routes match the path exactly as sent, so a query string already gives 404. JSON of the wrong
// shape gives 400, while anything thrown, such as for a body one character over the limit, gives
// 500.
it.each([
  ['/health', undefined, 200, { ok: true }],
  ['/health?x', undefined, 404, { error: 'not found' }],
  ['/heard', '{"text":"  "}', 400, { error: 'text required' }],
  ['/heard', 'x'.repeat(10_001), 500, { error: 'body too long' }],
  ['/whisper', 'not json', 500, { error: expect.stringContaining('JSON') }],
  ['/whisper', '{"action":"start"}', 500, { error: 'no microphone' }],
  ['/whisper', '{"action":"stop"}', 200, { message: 'whisper is off.' }],
  ['/whisper', '{"action":"lens","text":"sales"}', 200, { lens: 'sales' }],
  ['/whisper', '{"action":"lens","text":"wedding"}', 400, { error: expect.stringContaining('action must be') }],
])('answers request %#, to %s', async (path, body, status, reply) => {
  const { ask } = await openHook();
  expect(await ask(path, body)).toEqual([status, reply]);
});

it('takes trimmed text as heard from a program, but not from a web page', async () => {
  const { ask, turns } = await openHook();
  expect(await ask('/heard', '{"text":"wire it all"}', { origin: 'https://example.com' })).toContain(403);
  expect(await ask('/heard', '{"text":" hello "}')).toEqual([202, { accepted: true }]);
  // The text is handed over only after the reply has gone out, hence the wait. The single call
  // also proves that the refused request never reached the host.
  await eventually(() => expect(turns.handleHeard.mock.calls).toEqual([['hello']]));
});

it('shows no turns to a site that has pointed its name at this computer', async () => {
  const { origin } = await openHook();
  // The request carries a foreign host name but no origin, so only the host check can refuse it.
  const [response] = await once(get(`${origin}/turns`, { headers: { host: 'example.com' }, agent: false }), 'response');
  expect(response.resume().statusCode).toBe(403);
});
