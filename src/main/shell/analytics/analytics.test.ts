/*
 * Tests analytics through the real PostHog client, with only fetch replaced, so the checks see the
 * events as they would be sent. Each test starts a fresh instance, tracks something and then
 * awaits shutdown, which flushes the queue; only after that is the list of sent events complete.
 */
import { gunzipSync } from 'node:zlib';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getSetting } from '../settingsStore';
import { Analytics } from './analytics';

interface SentEvent {
  event: string;
  distinct_id: string;
  properties: Record<string, unknown>;
}

function startAnalytics(projectKey = 'test-key') {
  const sent: SentEvent[] = [];
  const send = vi.fn(async (_url: string, { body }: RequestInit) => {
    // The client sends its batches gzipped, so the body is unpacked before its events are
    // collected.
    sent.push(...JSON.parse(gunzipSync(await new Response(body).bytes()).toString()).batch);
    return Response.json({});
  });
  vi.stubGlobal('fetch', send);
  vi.stubEnv('POSTHOG_API_KEY', projectKey);
  // Keeps the handlers off the real test process while still recording them for raise.
  const listen = vi.spyOn(process, 'on').mockReturnValue(process);
  const analytics = new Analytics();
  analytics.start();
  // The recorded calls are pairs of event name and handler, so a Map finds the handler by name,
  // the latest one if there are several.
  const raise = (name: string, thrown: unknown) => new Map(listen.mock.calls).get(name)?.(thrown);
  return { analytics, sent, send, raise };
}

beforeEach(() => {
  installFakeDesktop();
  // On a busy machine the shutdown's time limit would end it before all is sent.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});

afterEach(() => void vi.useRealTimers());

it('reports under the install id, except while a user is identified', async () => {
  const { analytics, sent } = startAnalytics();
  const installId = getSetting('analyticsDistinctId');
  analytics.trackAppOpened();
  analytics.identifyUser('u_1', 'a@example.com', null);
  // The repeated call must add nothing: a single signed_in is expected below.
  analytics.identifyUser('u_1', 'a@example.com', null);
  analytics.clearUser();
  analytics.trackOnboardingCompleted();
  await analytics.shutdown();

  // Sorted, so the check does not depend on the order of sending. The signed_out event still
  // belongs to the user, while the event after it is back under the install id.
  expect(
    sent.map(({ event, distinct_id, properties }) => [event, distinct_id, properties.is_signed_in]).sort(),
  ).toEqual([
    ['$create_alias', 'u_1', undefined],
    ['$identify', 'u_1', undefined],
    ['app_opened', installId, false],
    ['onboarding_completed', installId, false],
    ['signed_in', 'u_1', true],
    ['signed_out', 'u_1', true],
  ]);
});

it('reports what nothing caught, cut short, and at most 25 page errors', async () => {
  const { analytics, sent, raise } = startAnalytics();
  // 600 characters go in and 500 are expected out.
  raise('uncaughtException', new Error('x'.repeat(600)));
  // A thrown value that is neither an error nor text, which ends up as "Unknown error".
  raise('unhandledRejection', 1n);
  // Five more than the limit of 25, so the last five must be dropped.
  for (let count = 0; count < 30; count++) {
    analytics.trackRendererError({ window: 'overlay', source: 'error', name: 'Error', message: 'boom', stack: null });
  }
  await analytics.shutdown();

  const from = (source: string) => sent.map((event) => event.properties).filter((each) => each.source === source);
  expect(from('error')).toHaveLength(25);
  expect(from('uncaughtException')).toMatchObject([{ $exception_list: [{ value: 'x'.repeat(500) }] }]);
  expect(from('unhandledRejection')).toMatchObject([{ $exception_list: [{ value: 'Unknown error' }] }]);
});

it('sends nothing without a key, but still logs what nothing caught', async () => {
  const logError = vi.spyOn(console, 'error');
  const { analytics, send, raise } = startAnalytics('');
  analytics.trackAppOpened();
  raise('unhandledRejection', 'lost');
  await analytics.shutdown();
  expect(send).not.toHaveBeenCalled();
  expect(logError).toHaveBeenCalledWith('💥 Unhandled rejection in main:', 'lost');
});

it('keeps quiet about a service that refuses its events', async () => {
  const logError = vi.spyOn(console, 'error');
  const { analytics, send } = startAnalytics();
  // The refusal must stay inside the client and shutdown: nothing is thrown and nothing reaches
  // the error log.
  send.mockResolvedValue(new Response('unknown key', { status: 401 }));
  analytics.trackAppOpened();
  await analytics.shutdown();
  expect(send).toHaveBeenCalled();
  expect(logError).not.toHaveBeenCalled();
});
