import { connectedApps } from '@dev/cloud/integrations/connectedApps';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { openSettingsSection } from '@dev/harness/controlCenter';
import { expect, test } from './fixtures';

test('an app connected in the browser is read freely, and sends only with a yes', async ({ startPavu, cloud }) => {
  const apps = cloud.stateOf(connectedApps);
  apps.connectsAfterMs = null;
  cloud.stateOf(cloudVoice).charactersPerSecond = 300;
  const pavu = await startPavu({ desktop: { isReducedMotion: true }, settings: { shouldAskBeforeActing: true } });

  const box = await openSettingsSection(pavu, 'Integrations');
  const gmail = box.getByRole('listitem', { name: 'Gmail' });
  await pavu.click(gmail.getByRole('button', { name: 'Connect' }));
  await expect(gmail.getByRole('button', { name: 'Waiting for browser… Cancel' })).toBeVisible();
  await expect.poll(async () => (await pavu.process.control('record')).links.at(-1)).toMatch(/^https:.*\/gmail\//);
  for (const account of apps.accounts) account.status = 'connected';
  await expect(gmail.getByRole('button', { name: 'Disconnect sam@example.com' })).toBeVisible();
  await pavu.waitForState(({ morningBrief }) => morningBrief.hasSources);
  await pavu.send({ type: 'closeSettingsBox' });

  const read = await pavu.ask("What's in my inbox?");
  expect(read.pavuText).toContain('maya chen wrote: dinner on friday?');

  const card = pavu.window('consent');
  // Looked at as the card is drawn, before any timer has had its turn.
  const firstLook = await card.locator('body').evaluateHandle((body) => ({
    takesPress: new Promise<boolean>((resolve) => {
      new MutationObserver(() => {
        const allow = body.querySelector('button:last-child');
        if (allow) resolve(allow.closest('[inert]') === null);
      }).observe(body, { childList: true, subtree: true });
    }),
  }));
  const declined = pavu.ask('Email Maya that six works');
  expect(await firstLook.evaluate(({ takesPress }) => takesPress)).toBe(false);
  await expect(card.getByText(/Gmail · Send email — recipient email: maya@example.com/)).toBeVisible();
  await card.getByRole('button', { name: 'Not now' }).click();
  expect((await declined).pavuText).toContain("it didn't go out");
  expect(apps.sent).toEqual([]);

  const allowed = pavu.ask('Email Maya that seven is better');
  await card.getByRole('button', { name: 'Allow this one' }).click();
  await allowed;
  expect(apps.sent).toMatchObject([{ tool: 'GMAIL_SEND_EMAIL', arguments: { body: 'seven is better' } }]);
});
