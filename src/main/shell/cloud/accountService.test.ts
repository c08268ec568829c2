import { existsSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { signedOutAccountState } from '@common/shell/account';
import { approveSignIn } from '@dev/cloud/signIn/approveSignIn';
import { lacks } from '@dev/testing/machineNeeds';
import { signedInCloud, signIn, type TestCloud, testCloud } from '@dev/testing/signedInCloud';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { unseal } from '../sealedText';
import { userDataPath } from '../userData';
import { AccountService, accountService } from './accountService';

const tokenRoute = 'POST /desktop-auth/token';
const accountPath = () => userDataPath('account.json');

async function beginSignIn({ fake }: TestCloud) {
  const opened = Promise.withResolvers<string>();
  fake.links.openExternal.mockImplementationOnce(async (url) => opened.resolve(url));
  const ended = accountService.signIn();
  const pageURL = await opened.promise;
  const query = new URL(pageURL).searchParams;
  return { ended, pageURL, callback: String(query.get('redirect_uri')), state: query.get('state') };
}

async function restartedAccount(): Promise<AccountService> {
  const account = new AccountService();
  await account.load();
  return account;
}

afterEach(() => void vi.useRealTimers());

describe('signing in', () => {
  it('waits through stray requests for the right callback, and keeps the token sealed', async ({ skip }) => {
    const cloud = await testCloud();
    const signedIn = vi.fn();
    accountService.on('signedIn', signedIn);
    const { ended, pageURL, callback } = await beginSignIn(cloud);

    expect((await fetch(new URL('/favicon.ico', callback))).status).toBe(404);
    expect((await fetch(`${callback}?state=stale&code=stolen`)).status).toBe(400);
    expect(accountService.currentState.isSigningIn).toBe(true);
    await approveSignIn(pageURL);
    await ended;

    expect(accountService.currentState).toMatchObject({ isSignedIn: true, isSigningIn: false, userId: cloud.user.id });
    expect(signedIn).toHaveBeenCalledOnce();
    const stored = readFileSync(accountPath(), 'utf8');
    expect(stored).not.toContain(await unseal(JSON.parse(stored).encryptedRefreshToken));
    await expect(fetch(callback)).rejects.toThrow();
    skip(...lacks('fileModes'));
    expect(statSync(accountPath()).mode & 0o777).toBe(0o600);
  });

  it.each([
    ['', 'Sign-in was cancelled in the browser.'],
    ['&code=forged', "Couldn't finish signing in. Please try again."],
  ])('ends a callback of "%s" with "%s"', async (code, signInError) => {
    const { ended, callback, state } = await beginSignIn(await testCloud());
    await fetch(`${callback}?state=${state}${code}`);
    await ended;
    expect(accountService.currentState).toEqual({ ...signedOutAccountState, signInError });
  });

  it('says so when no browser opens', async () => {
    const { fake } = await testCloud();
    fake.links.openExternal.mockRejectedValue(new Error('No application knows how to open this'));
    await accountService.signIn();
    expect(accountService.currentState).toMatchObject({ isSigningIn: false, signInError: expect.any(String) });
  });

  it('closes the first port when started again, and gives up quietly after ten minutes', async () => {
    const cloud = await testCloud();
    const first = await beginSignIn(cloud);
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    const second = await beginSignIn(cloud);
    await first.ended;
    expect(accountService.currentState.isSigningIn).toBe(true);

    vi.advanceTimersByTime(10 * 60_000);
    vi.useRealTimers();
    await second.ended;
    expect(accountService.currentState).toEqual(signedOutAccountState);
    await expect(fetch(first.callback)).rejects.toThrow();
  });

  it('drops an exchange that ends after a sign-out', async () => {
    const cloud = await testCloud();
    const release = cloud.traffic.hold(tokenRoute);
    const { ended, pageURL } = await beginSignIn(cloud);
    await approveSignIn(pageURL);
    accountService.signOut();
    release();
    await ended;
    expect(accountService.currentState).toEqual(signedOutAccountState);
  });

  it('announces no sign-in that was given up while its token was being encrypted', async () => {
    const cloud = await testCloud();
    const signedIn = vi.fn();
    accountService.on('signedIn', signedIn);
    cloud.fake.secrets.encrypt.mockImplementationOnce(async () => {
      accountService.signOut();
      return Buffer.from('late');
    });
    await signIn(cloud);
    expect(signedIn).not.toHaveBeenCalled();
  });

  it('lasts for the run only when nothing can be encrypted', async () => {
    const cloud = await testCloud();
    cloud.fake.secrets.isAvailable.mockResolvedValue(false);
    const { ended, pageURL } = await beginSignIn(cloud);
    await Promise.all([approveSignIn(pageURL), ended]);
    expect([accountService.currentState.isSignedIn, existsSync(accountPath())]).toEqual([true, false]);
  });
});

describe('restoring', () => {
  it('follows the rotating refresh token from one run to the next', async () => {
    await signedInCloud();
    for (let run = 0; run < 2; run++) expect(await (await restartedAccount()).getAccessToken()).not.toBeNull();
  });

  it.each(['{"encryptedRef', '{"encryptedRefreshToken":"AAAA","userId":"u"}'])('removes %s', async (damaged) => {
    await testCloud();
    writeFileSync(accountPath(), damaged);
    expect((await restartedAccount()).currentState).toEqual(signedOutAccountState);
    expect(existsSync(accountPath())).toBe(false);
  });
});

describe('refreshing', () => {
  it('keeps a token until its last minute, then shares one refresh among all callers', async () => {
    const cloud = await signedInCloud();
    const first = await accountService.getAccessToken();
    vi.setSystemTime(Date.now() + (3600 - 90) * 1000);
    expect(await accountService.getAccessToken()).toBe(first);

    vi.setSystemTime(Date.now() + 31_000);
    const asked = [false, false, true].map((forceRefresh) => accountService.getAccessToken({ forceRefresh }));
    const tokens = new Set(await Promise.all(asked));
    expect([tokens.size, tokens.has(first), tokens.has(null)]).toEqual([1, false, false]);
    expect(cloud.traffic.received(tokenRoute)).toHaveLength(2);
  });

  it.each([
    [500, true],
    [401, false],
    [400, false],
  ])('after a %i, staying signed in is %s', async (status, isSignedIn) => {
    const cloud = await signedInCloud();
    const sessionEnded = vi.fn();
    accountService.on('sessionEnded', sessionEnded);
    cloud.traffic.fail(tokenRoute, status);

    expect(await accountService.getAccessToken({ forceRefresh: true })).toBeNull();
    expect([accountService.currentState.isSignedIn, existsSync(accountPath())]).toEqual([isSignedIn, isSignedIn]);
    expect(sessionEnded).toHaveBeenCalledTimes(isSignedIn ? 0 : 1);
  });

  it.each(['on its way', 'being encrypted'])('does not undo a sign-out while the token is %s', async (moment) => {
    const { fake, traffic } = await signedInCloud();
    if (moment === 'on its way') {
      traffic.fail('POST /desktop-auth/logout', 503);
      traffic.intercept(tokenRoute, (_, proceed) => proceed().finally(() => accountService.signOut()));
    } else {
      fake.secrets.encrypt.mockImplementationOnce(async () => {
        accountService.signOut();
        return Buffer.from('late');
      });
    }
    expect(await accountService.getAccessToken({ forceRefresh: true })).toBeNull();
    expect([accountService.currentState.isSignedIn, existsSync(accountPath())]).toEqual([false, false]);
  });
});

it('signs out at once, and then gives the refresh token up', async () => {
  const { traffic } = await signedInCloud();
  const accessToken = await accountService.getAccessToken();
  accountService.signOut();

  expect(accountService.currentState).toEqual(signedOutAccountState);
  expect(await traffic.waitForRequest('POST /desktop-auth/logout')).toMatchObject({
    headers: { authorization: `Bearer ${accessToken}` },
    body: { refreshToken: expect.stringMatching(/^refresh_/) },
  });
});
