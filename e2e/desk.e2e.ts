import { readFileSync } from 'node:fs';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { cloudDesk } from '@dev/cloud/desk/cloudDesk';
import { rowRect } from '@dev/cloud/desk/webPage';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import type { StandInCloud } from '@dev/cloud/standInCloud';
import { openControlCenter } from '@dev/harness/controlCenter';
import type { RunningPavu } from '@dev/harness/runningPavu';
import type { Page } from 'playwright-core';
import { expect, test } from './fixtures';

const notifications = async (pavu: RunningPavu) =>
  (await pavu.process.control('record')).notifications.map(({ title, body }) => `${title}: ${body}`);

const spoken = (cloud: StandInCloud) => JSON.stringify(cloud.stateOf(cloudVoice).spoken);

/** With the paste command that a Mac's menu makes of it, which no other system binds to these keys. */
async function pressCommandV(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const commandV = { key: 'v', code: 'KeyV', modifiers: 4 };
  await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...commandV, commands: ['paste'] });
}

/** The Desk is read every three seconds, and its news then waits for a pause. */
const unhurried = { timeout: 30_000 };

test.use({ pavuOptions: { desktop: { isReducedMotion: true } } });

test.beforeEach(({ cloud }) => {
  cloud.stateOf(cloudDesk).stepMs = 50;
  cloud.stateOf(cloudVoice).charactersPerSecond = 300;
});

test('a job given by voice is allowed, announced, saved and followed up', async ({ pavu, cloud }) => {
  await pavu.waitForState(({ desk }) => desk.isAvailable);
  expect(await pavu.ask('Reorder my usual coffee')).toMatchObject({ tools: ['give_to_desk'] });
  expect(cloud.stateOf(standInBrain).asked.at(-1)?.context).toContain('signed in as the user on: beanshop.example');

  const box = await openControlCenter(pavu, 'Desk');
  const button = (name: string | RegExp) => box.getByRole('button', { name });
  const takesPressAtOnce = await button(/^Order 1 kg of coffee/).evaluate(async (note: HTMLElement) => {
    note.click();
    // The sheet is drawn by now, and no timer has had its turn.
    await Promise.resolve();
    return [...document.querySelectorAll('aside footer button')].map((choice) => {
      const { x, y, width, height } = choice.getBoundingClientRect();
      return choice.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
  });
  expect(takesPressAtOnce).toEqual([false, false, false]);
  await expect(box.getByAltText("The Desk's screen when it asked")).toBeVisible();

  cloud.traffic.fail('POST /me/desk/approvals/*', 503, { message: 'Try again later', times: 1 });
  await button('Allow once').click();
  await expect(box.getByRole('alert')).toHaveText('Try again later');
  await button('Allow once').click();
  await expect.poll(() => spoken(cloud), unhurried).toContain('arrives on tuesday');
  expect(await notifications(pavu)).toEqual([expect.stringMatching(/^Your Desk finished: I ordered the coffee/)]);

  await button('Finished work').click();
  await button(/^Reorder my usual coffee/).click();
  const link = await pavu.linkOpenedBy(() => box.getByRole('link', { name: 'Track it' }).click());
  expect(link).toBe('https://beanshop.example/orders/4127');

  const path = pavu.profile.path('saved.md');
  await pavu.process.control('answerNextDialog', path);
  await button(/^receipt.md/).click();
  await button('Save to Mac').click();
  await expect(box.getByText(`Saved to ${path}`)).toBeVisible();
  expect(readFileSync(path, 'utf8')).toContain('# Order 4127');
  await button('Back to finished work').click();

  const rows = box.getByRole('listitem');
  await expect(rows).toHaveCount(20);
  await box.getByRole('heading').last().hover();
  await pavu.display().mouse.wheel(0, 5000);
  await expect(rows).toHaveCount(31);

  await box.getByPlaceholder(/^Search what you asked/).fill('usual coffee');
  await expect(rows).toHaveCount(1);
  await button('Follow up on this').click();
  await pavu.display().keyboard.type('Add filters\n');
  const { body } = await cloud.traffic.waitForRequest('POST /me/desk/tasks', 2);
  expect(body).toEqual({ text: 'Add filters', followUpOf: expect.stringMatching(/^dt_/) });
});

test('a take-over carries clicks, keys, a paste and a password, and survives a closed box and a dropped socket', async ({
  pavu,
  cloud,
}) => {
  const { relayed } = cloud.stateOf(cloudDesk);
  const { mouse, keyboard } = pavu.display();
  const box = await openControlCenter(pavu, 'Desk');
  await box.getByRole('button', { name: 'Signed in to 2 sites' }).click();
  await box.getByRole('textbox', { name: 'Site' }).fill('news.example');
  await keyboard.press('Enter');

  const panel = box.getByRole('region', { name: 'Take-over' });
  const surface = panel.getByRole('application', { name: "Your Desk's browser on news.example" });
  await expect(surface.locator('img')).toBeVisible();
  const picture = (await surface.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const email = rowRect(0);
  const [x, y] = [(email.x + 20) / 1280, (email.y + 20) / 800];
  await mouse.move(picture.x + x * picture.width, picture.y + y * picture.height);
  await mouse.down();
  await expect(panel.getByLabel('Email')).toBeVisible();
  await mouse.up();
  for (const kind of ['down', 'up']) {
    const atEmail = { kind, x: expect.closeTo(x, 2), y: expect.closeTo(y, 2), clicks: 1 };
    await expect.poll(() => relayed).toContainEqual(expect.objectContaining(atEmail));
  }

  await mouse.wheel(0, 120);
  await keyboard.press('Escape');
  await keyboard.type('sam\n');
  const password = panel.getByLabel('Password');
  await password.fill(' correct horse');
  await pavu.bridge('sendDeskLiveInput', { type: 'navigate', url: 'news.example/again' });
  await expect(panel.getByLabel('Address')).toHaveValue('https://news.example/again');
  await keyboard.type(' staple \n');
  await expect.poll(() => relayed).toContainEqual({ type: 'value', text: ' correct horse staple ', submit: true });
  expect(relayed).toContainEqual(expect.objectContaining({ kind: 'wheel', deltaY: 120 }));
  expect(relayed).toContainEqual(expect.objectContaining({ kind: 'down', key: 'Escape' }));
  await expect(surface).toBeFocused();

  await panel.getByLabel('Address').selectText();
  await keyboard.press('ControlOrMeta+c');
  await panel.getByRole('heading').click();
  await expect(surface).toBeFocused();
  await pressCommandV(pavu.display());
  await expect.poll(() => relayed).toContainEqual({ type: 'text', text: 'https://news.example/again' });

  await pavu.send({ type: 'closeSettingsBox' });
  await expect(box).toBeHidden();
  await pavu.bridge('sendDeskLiveInput', { type: 'navigate', url: 'news.example/meanwhile' });
  await openControlCenter(pavu, 'Desk');
  await expect(panel.getByLabel('Address')).toHaveValue('https://news.example/meanwhile');
  await expect(surface.locator('img')).toBeVisible();

  cloud.dropSockets();
  await expect(panel.getByRole('heading')).toHaveText("Couldn't open news.example");
  await expect(panel.getByRole('status')).toHaveText(/connection closed|relay/);
  await panel.getByRole('button', { name: 'Try again' }).click();
  await panel.getByRole('button', { name: 'I’m signed in' }).click();
  await expect(panel.getByRole('heading')).toHaveText('Signed in to news.example');
  await panel.getByRole('button', { name: 'Close' }).click();
  await expect(box.getByRole('button', { name: 'Signed in to 3 sites' })).toBeVisible();

  expect(JSON.stringify([pavu.log, await pavu.state(), cloud.traffic.received()])).not.toContain('correct horse');
});

test('a job waits for a guided sign-in, asks its questions, and is not announced when typed', async ({
  pavu,
  cloud,
}) => {
  const { keyboard } = pavu.display();
  const box = await openControlCenter(pavu, 'Desk');
  const button = (name: string | RegExp) => box.getByRole('button', { name }).last();
  await box.getByPlaceholder('Give your Desk something to do…').fill('Book a table for Friday');
  await keyboard.press('Enter');

  await button('Sign in to tables.example').click();
  await box.getByRole('listitem').filter({ hasText: 'Needs you signed in' }).getByRole('button').click();
  await expect(box.getByLabel('Email')).toBeFocused();
  await keyboard.type('sam@example.com\n');
  await expect(box.getByLabel('Password')).toBeFocused();
  await keyboard.type('hunter2\n');
  await expect(box.getByText('That went through.')).toBeVisible();
  await button('I’m signed in').click();
  await expect(box.getByRole('heading', { name: 'Signed in to tables.example' })).toBeVisible();
  await button('Close').click();

  await button(/^Two things before I book/).click();
  await box.getByRole('radio', { name: '20:30' }).click();
  await expect(button('Answer')).toBeDisabled();
  await box.getByPlaceholder('Or add your own').fill('A high chair');
  await keyboard.press('Enter');
  await expect(box.getByText('Awake, nothing to do')).toBeVisible();
  expect(cloud.stateOf(cloudDesk).tasks[0]?.summary).toMatch(/20:30.*A high chair/);
  expect(await notifications(pavu)).toEqual([]);
});

test('a site is forgotten only by a second press, and a press elsewhere calls that off', async ({ pavu, cloud }) => {
  const box = await openControlCenter(pavu, 'Desk');
  await box.getByRole('button', { name: 'Signed in to 2 sites' }).click();
  const shop = box.getByRole('listitem').filter({ hasText: 'beanshop.example' });
  const forgetShop = shop.getByRole('button', { name: 'Forget' });

  await forgetShop.click();
  await box.getByRole('button', { name: 'Forget all' }).click();
  await expect(shop.getByRole('button')).toHaveText(['Forget']);
  await box.getByRole('heading', { name: 'Signed in', exact: true }).click();
  await expect(box.getByRole('button', { name: 'Keep' })).toHaveCount(0);

  await forgetShop.click();
  await forgetShop.click();
  await expect(shop).toContainText('Forgetting…');
  expect(cloud.traffic.received('DELETE /me/desk/sites*')).toHaveLength(1);
});

test("a place's watch is checked on request, and its hit is announced", async ({ pavu, cloud }) => {
  cloud.stateOf(cloudDesk).stepMs = 1000;
  const box = await openControlCenter(pavu);
  await box.getByRole('button', { name: /^Lisbon trip/ }).click();
  await box.getByRole('button', { name: /Flight price/ }).click();
  await box.getByRole('button', { name: 'Check now' }).click();
  await expect(box.getByText('Your Desk is looking now…')).toBeVisible();

  // With its tab hidden, the Desk is read only every minute and a half.
  await pavu.bridge('setDeskVisible', true);
  await expect.poll(() => spoken(cloud), unhurried).toContain('it spotted a fare under');
  expect(await notifications(pavu)).toEqual(['Lisbon trip: Flight price: A sample result of the demo']);
  await expect(box.getByText(/^Spotted today/)).toBeVisible();
});
