import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { operations } from '@bridge/operations';
import { approveSignIn } from '@dev/cloud/signIn/approveSignIn';
import { FakeWindow } from '@dev/testing/fakes/fakeWindow';
import { testCloud } from '@dev/testing/signedInCloud';
import { afterEach, expect, it, vi } from 'vitest';

/** A run of the app with fresh single instances, whose pages load at once. */
async function prepareApp() {
  const cloud = await testCloud();
  const { fake } = cloud;
  vi.resetModules();
  (await import('@platform/desktop')).installDesktop(fake);
  const { startApp } = await import('./startApp');
  const { accountService } = await import('@main/shell/cloud/accountService');

  vi.stubGlobal('console', { ...console });
  vi.spyOn(process, 'on').mockReturnValue(process);
  vi.spyOn(FakeWindow.prototype, 'load').mockImplementation(function (this: FakeWindow, source) {
    this.source = source;
    setImmediate(() => this.finishLoading());
  });
  fake.links.openExternal.mockImplementation((url) =>
    url.includes('/sign-in') ? approveSignIn(url) : Promise.resolve(),
  );

  const windowOf = (page: string) => fake.windows.created.findLast(({ source }) => source?.page === page);
  const sender = new FakeWindow({ width: 1, height: 1 }).webContents;
  const send = (action: unknown) => fake.messaging.send(sender, operations.sendAction.channel, action);
  const requestQuit = () => {
    const preventDefault = vi.fn();
    fake.app.events.emit('beforeQuit', { preventDefault });
    return preventDefault.mock.calls.length > 0 ? 'held back' : 'let through';
  };
  stopApp = requestQuit;
  return { cloud, fake, startApp, accountService, windowOf, send, requestQuit };
}

let stopApp = (): unknown => null;
afterEach(() => void stopApp());

it('starts nothing in a second copy of a profile', async () => {
  const { fake, startApp } = await prepareApp();
  vi.stubEnv('PAVU_PROFILE', undefined);
  writeFileSync(join(fake.app.folder('userData'), '.env'), 'PAVU_PROFILE=work');
  fake.app.requestSingleInstanceLock.mockResolvedValue(false);
  await startApp();

  expect(fake.app.folder('userData')).toBe(join(fake.app.folder('appData'), 'Pavu-work'));
  expect(fake.app.quit).toHaveBeenCalledOnce();
  expect(fake.windows.created).toEqual([]);
});

it.each([
  ['darwin', false, [['MacCatapLoopbackAudioForScreenShare']]],
  ['darwin', true, []],
  ['win32', false, []],
] as const)('on %s, packaged %s, switches off %j before it is ready', async (os, isPackaged, features) => {
  const { fake, startApp } = await prepareApp();
  Object.assign(fake, { os });
  Object.assign(fake.app, { isPackaged });
  fake.app.requestSingleInstanceLock.mockResolvedValue(false);
  await startApp();

  expect(fake.app.disableFeature.mock.calls).toEqual(features);
});

it('quits when it cannot start, so that the next copy can', async () => {
  const { fake, startApp } = await prepareApp();
  vi.spyOn(fake.messaging, 'handle').mockImplementation(() => {
    throw new Error('No messaging');
  });
  await startApp();

  expect(fake.app.quit).toHaveBeenCalledOnce();
});

it('greets a new user with onboarding, whose page follows the account and its configuration', async () => {
  const { cloud, startApp, windowOf, send } = await prepareApp();
  const shownState = () => windowOf('onboarding')?.sentOn(operations.onCompanionState.channel).at(-1);
  cloud.configure({ announcement: 'hello' });
  await startApp();

  send({ type: 'signIn' });
  await expect.poll(shownState).toMatchObject({ account: { isSignedIn: true }, cloud: { announcement: 'hello' } });
  send({ type: 'signOut' });
  expect(shownState()).toMatchObject({ account: { isSignedIn: false }, cloud: { hasConfig: false } });
});

it('signs out for good even when the cached configuration cannot be removed', async () => {
  const { cloud, fake, startApp, accountService, send } = await prepareApp();
  const fileNamed = (name: string) => join(fake.app.folder('userData'), name);
  mkdirSync(fileNamed('desktop-config.json'));
  await startApp();
  await accountService.signIn();

  send({ type: 'signOut' });
  expect(existsSync(fileNamed('account.json'))).toBe(false);
  await cloud.traffic.waitForRequest('POST /desktop-auth/logout');
});

it('grants pages the microphone, the audio page also the display, and nothing else', async () => {
  const { fake, startApp, windowOf } = await prepareApp();
  await startApp();
  const [isAllowed] = fake.windows.setPagePermissionRule.mock.lastCall ?? expect.unreachable();
  const grantedTo = (page: string) =>
    ['media', 'display-capture', 'geolocation'].filter((name) => isAllowed(name, windowOf(page)?.webContents ?? null));
  expect([grantedTo('onboarding'), grantedTo('audio')]).toEqual([['media'], ['media', 'display-capture']]);
});

it('opens only web addresses, and drops what is no action', async () => {
  const { cloud, fake, startApp, send } = await prepareApp();
  await startApp();
  for (const url of ['file:///etc/passwd', 'mailto:a@example.com', 'nonsense', 7, 'HTTPS://Example.com']) {
    send({ type: 'openLink', url });
  }
  for (const page of ['constructor', 'download']) send({ type: 'openWebPage', page });
  send(null);
  expect(fake.links.openExternal.mock.calls).toEqual([['https://example.com/'], [`${cloud.webBaseURL}/#download`]]);
});

it('holds a quit back until a token refresh has been stored, then lets it through', async () => {
  const { cloud, fake, startApp, accountService, windowOf, requestQuit } = await prepareApp();
  await startApp();
  await accountService.signIn();
  const release = cloud.traffic.hold('POST /desktop-auth/token');
  void accountService.getAccessToken({ forceRefresh: true });

  expect([requestQuit(), requestQuit()]).toEqual(['held back', 'held back']);
  expect(windowOf('audio')?.isDestroyed()).toBe(true);
  await cloud.traffic.waitForRequest('POST /desktop-auth/token', 2);
  expect(fake.app.quit).not.toHaveBeenCalled();

  release();
  await expect.poll(() => fake.app.quit).toHaveBeenCalledOnce();
  expect(requestQuit()).toBe('let through');
});

it('shows nothing when asked to quit while it starts', async () => {
  const { startApp, windowOf, requestQuit } = await prepareApp();
  vi.mocked(FakeWindow.prototype.load).mockImplementationOnce(() => void setImmediate(requestQuit));
  await startApp();
  expect(windowOf('onboarding')).toBeUndefined();
});
