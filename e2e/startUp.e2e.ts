import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { listenOnLoopback } from '@main/shell/loopback';
import { expect, test } from './fixtures';

const quitLimitMs = 5000;
const tokenPattern = /\b(access|refresh)_[\w-]{16,}/;

function expectNoTokenInTheClear({ profile, log }: RunningPavu): void {
  const files = readdirSync(profile.userData, { withFileTypes: true }).filter((entry) => entry.isFile());
  // Requires both files by name first, since the loop below would pass on an empty folder.
  expect(files.map(({ name }) => name)).toEqual(expect.arrayContaining(['account.json', 'pavu.log']));
  // latin1 turns each byte into one character, so binary files can be searched for plain token
  // text too.
  for (const { name } of files) expect(readFileSync(profile.path(name), 'latin1'), name).not.toMatch(tokenPattern);
  expect(log).not.toMatch(tokenPattern);
}

test('a new user signs in on the website and is still signed in after a restart', async ({ startPavu, cloud }) => {
  cloud.configure({ announcement: 'Hello from the cloud' });
  const pavu = await startPavu({ isFresh: true });
  const onboarding = await pavu.frame('onboarding');
  // Left unawaited so that the listener is requested before the sign-in begins; the push it waits
  // for comes later.
  const announcementPushed = onboarding.evaluate(
    () =>
      new Promise((resolve) =>
        globalThis.pavu.onCompanionState(({ cloud }) => cloud.hasConfig && resolve(cloud.announcement)),
      ),
  );

  const website = await pavu.display().context().newPage();
  await website.goto(await pavu.linkOpenedBy(() => pavu.send({ type: 'signIn' })));
  await website.getByRole('button', { name: `Continue as ${cloud.user.name}` }).click();
  expect(await announcementPushed).toBe('Hello from the cloud');

  await pavu.restart();
  const { account } = await pavu.waitForState(({ cloud }) => cloud.hasConfig);
  expect(account).toMatchObject({ isSignedIn: true, email: cloud.user.email });
  // Shows that the tokens this cloud issues fit the pattern. Otherwise the search below could find
  // nothing for the wrong reason.
  expect(cloud.accounts.issueTokens(cloud.user).refreshToken).toMatch(tokenPattern);
  expectNoTokenInTheClear(pavu);
});

test('a second copy exits, and the first one comes forward', async ({ startPavu }) => {
  const pavu = await startPavu({ isFresh: true });
  const closeButton = pavu.display().getByRole('button', { name: 'Close Welcome to Pavu' });
  await closeButton.click();
  await expect(closeButton).toBeHidden();

  expect(await pavu.startSecondCopy().exited).toBe(0);
  await expect(closeButton).toBeVisible();
});

test('a quit does not wait for an analytics service that never answers', async ({ startPavu }) => {
  let requestCount = 0;
  // Counts requests and sends no response, so each one stays open. `unref` keeps the server from
  // holding the test process alive.
  const silentService = createServer(() => requestCount++).unref();
  const pavu = await startPavu({
    env: { POSTHOG_API_KEY: 'test', POSTHOG_HOST: await listenOnLoopback(silentService) },
  });

  const startedAt = Date.now();
  await pavu.send({ type: 'quit' });
  expect(await pavu.process.exited).toBe(0);
  expect(Date.now() - startedAt).toBeLessThan(quitLimitMs);
  // Without a request under way, a quick exit would prove nothing.
  expect(requestCount).toBeGreaterThan(0);
  silentService.close();
});

test('damaged files give a clean start', async ({ pavu }) => {
  await pavu.restart(() => {
    for (const name of ['settings.json', 'account.json', 'api-keys.json', 'desktop-config.json']) {
      writeFileSync(pavu.profile.path(name), '{"broken');
    }
  });

  expect(await pavu.state()).toMatchObject({ hasCompletedOnboarding: false, account: { isSignedIn: false } });
  await pavu.frame('onboarding');
  await pavu.signIn();
});
