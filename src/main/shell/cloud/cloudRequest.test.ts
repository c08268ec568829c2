/*
 * Drives cloud requests against a test cloud whose routes can be answered, held, cut off or
 * failed, and checks both what the caller gets and how many requests arrived. Reads go through
 * `readConfig`, writes through `cloudWrite`. The received requests add up within a test, so a
 * later count includes the earlier calls. The table at the end needs no cloud: it hands ready-made
 * responses straight to the reader of error bodies.
 */
import { strangeAnswers } from '@dev/hostile/hostileAnswers';
import { signedInCloud, signIn, testCloud } from '@dev/testing/signedInCloud';
import { describe, expect, it } from 'vitest';
import { z } from 'zod';
import { accountService } from './accountService';
import { isNetworkError, readCloudApiError } from './cloudErrors';
import { type CloudRequestOptions, cloudJSONRequest, cloudWrite } from './cloudRequest';

const configRoute = 'GET /desktop/config';
const readConfig = (options?: CloudRequestOptions) =>
  cloudJSONRequest('/desktop/config', z.object({ announcement: z.string() }), options);
/**
 * Turns the expected rejection into a value, so that a test can start the work, change the world
 * around it and look at the error later. Both handlers sit in one `then`, so what
 * `expect.unreachable` throws is not caught by the second and fails the test.
 */
const failureOf = (work: Promise<unknown>) =>
  work.then(
    () => expect.unreachable(),
    (error: Error) => error,
  );

describe('a cloud request', () => {
  it('carries the version and the query, and answers the parsed data', async () => {
    const cloud = await signedInCloud();
    cloud.configure({ announcement: 'hello' });

    expect(await readConfig({ query: { q: 'a&b', before: undefined } })).toEqual({ announcement: 'hello' });
    const [request] = cloud.traffic.received(configRoute);
    expect(request).toMatchObject({ userId: cloud.user.id, headers: { 'x-pavu-version': '1.0.0' } });
    expect(request?.query).toEqual({ q: 'a&b' });
  });

  it('never leaves the computer while signed out', async () => {
    const { traffic } = await testCloud();
    await expect(readConfig()).rejects.toMatchObject({ name: 'CloudApiError', status: 401, code: 'SIGNED_OUT' });
    expect(traffic.received(configRoute)).toEqual([]);
  });

  it('is repeated once with a fresh token, and never twice', async () => {
    const { accounts, traffic } = await signedInCloud();
    accounts.expireAccessTokens();
    await readConfig();
    expect(traffic.received(configRoute)).toHaveLength(2);

    traffic.fail(configRoute, 401, { code: 'NOT_YOU' });
    await expect(readConfig()).rejects.toMatchObject({ code: 'NOT_YOU' });
    // The repeat is refused as well, which gives two requests on top of the two from before. A
    // third attempt would make it 5.
    expect(traffic.received(configRoute)).toHaveLength(4);

    // With the sessions ended no fresh token can be had, so the caller hears of the sign-out and
    // not the code of the refusal.
    accounts.endSessions();
    await expect(readConfig()).rejects.toMatchObject({ code: 'SIGNED_OUT' });
  });

  it("is not repeated with the next user's token", async () => {
    const cloud = await signedInCloud();
    const release = cloud.traffic.hold(configRoute);
    cloud.accounts.expireAccessTokens();
    const failure = failureOf(readConfig());
    // The request must have reached the cloud under the first user before the sign-out. Otherwise
    // this would only test a request made while signed out.
    await cloud.traffic.waitForRequest(configRoute);
    accountService.signOut();
    await signIn(cloud, cloud.accounts.addUser('Somebody Else').id);

    release();
    expect(await failure).toMatchObject({ code: 'SIGNED_OUT' });
    // A second request here would have carried the token of the user who signed in meanwhile.
    expect(cloud.traffic.received(configRoute)).toHaveLength(1);
  });

  it('tells an unreachable cloud from a refusal and from a cancellation', async () => {
    const { accounts, traffic } = await signedInCloud();
    expect(isNetworkError(await failureOf(cloudWrite('/me/turns', { method: 'POST', body: {} })))).toBe(false);

    // The connection may also break when part of the answer is through, here after 5 bytes, and
    // that must count as a network error just the same.
    for (const afterBytes of [undefined, 5]) {
      traffic.cutOff(configRoute, { times: 1, afterBytes });
      expect(isNetworkError(await failureOf(readConfig()))).toBe(true);
    }

    const release = traffic.hold(configRoute);
    // The held route cannot answer within 20 ms. Running out of time counts as a network error,
    // while the caller's own abort in the next line does not.
    expect(isNetworkError(await failureOf(readConfig({ timeoutMs: 20 })))).toBe(true);
    expect(isNetworkError(await failureOf(readConfig({ signal: AbortSignal.abort() })))).toBe(false);
    release();

    accounts.expireAccessTokens();
    // It is the renewal of the token that fails here. A 503 says nothing about the account, so the
    // error must not read as a sign-out.
    traffic.fail('POST /desktop-auth/token', 503);
    await expect(readConfig()).rejects.toThrow('Pavu Cloud is unreachable');
  });

  it('fails in plain words on an answer of another shape', async () => {
    const { traffic } = await signedInCloud();
    traffic.answer(configRoute, { announcement: 7 });
    await expect(readConfig()).rejects.toThrow("this version can't read");
  });

  it("does not take a proxy's page for a write that worked", async () => {
    const { traffic } = await signedInCloud();
    // `cloudWrite` parses any answer that is not empty, so a page that is no JSON makes it fail
    // even when its status is good.
    traffic.intercept('DELETE /memory', strangeAnswers['a web page']);
    expect(isNetworkError(await failureOf(cloudWrite('/memory', { method: 'DELETE' })))).toBe(true);
  });
});

/**
 * One more than the expected message shows: p4 is left out.
 */
const details = [1, 2, 3, 4].map((number) => ({ path: `p${number}`, message: `m${number}` }));

// Without a `code` in the body, the status gives one: 422 becomes HTTP_422. Details only add to a
// message and do not replace a missing one, as the second row shows. A body that is no JSON
// becomes the message itself, cut from 500 to 200 characters, and an empty one gets the general
// text.
it.each([
  [JSON.stringify({ message: ['a', 'b'], details }), 'HTTP_422', 'a, b (p1: m1; p2: m2; p3: m3)'],
  [JSON.stringify({ code: 'BAD', details }), 'BAD', 'Pavu Cloud error (422)'],
  ['x'.repeat(500), 'HTTP_422', 'x'.repeat(200)],
  ['', 'HTTP_422', 'Pavu Cloud error (422)'],
])('reads error body %#', async (body, code, message) => {
  expect(await readCloudApiError(new Response(body, { status: 422 }))).toMatchObject({ status: 422, code, message });
});
