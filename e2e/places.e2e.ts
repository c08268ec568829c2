import { minuteMs } from '@common/durations';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { cloudDesk } from '@dev/cloud/desk/cloudDesk';
import { phone } from '@dev/cloud/phoneRelay';
import { cloudPlaces } from '@dev/cloud/places/cloudPlaces';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { openControlCenter } from '@dev/harness/controlCenter';
import { expect, test } from './fixtures';

test('a list filed by voice shows on the map, and is ticked off in the sheet', async ({ startPavu, cloud }) => {
  cloud.stateOf(cloudPlaces).places = [];
  cloud.stateOf(cloudVoice).charactersPerSecond = 300;
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });

  expect(await pavu.ask('Add milk and eggs to my shopping list')).toMatchObject({ tools: ['update_list'] });

  const box = await openControlCenter(pavu);
  await pavu.click(box.getByRole('button', { name: /^Groceries/ }));
  const sheet = box.getByRole('complementary', { name: 'Groceries' });
  await pavu.click(sheet.getByRole('button', { name: /Shopping.*2 of 2 left/ }));

  const milk = sheet.getByRole('checkbox', { name: 'milk' });
  const releaseTick = cloud.traffic.hold('POST /me/places/things/*');
  await pavu.click(milk);
  await expect(milk).toBeChecked();
  releaseTick();
  await expect(sheet.getByText('1 of 2 left')).toBeVisible();

  cloud.traffic.fail('POST /me/places/things/*', 503, { message: 'Try again later', times: 1 });
  await pavu.click(sheet.getByRole('button', { name: 'Remove eggs' }));
  await expect(sheet.getByText('Try again later')).toBeVisible();
  await expect(sheet.getByRole('checkbox', { name: 'eggs' })).toBeVisible();

  expect(await pavu.ask("What's on my shopping list?")).toMatchObject({
    pavuText: expect.stringMatching(/(^|\. )eggs\.$/),
  });
  expect(cloud.stateOf(standInBrain).asked.at(-1)?.context).toContain('things: list "Shopping" (1 of 2 left)');
});

test('a late answer about one place does not show in the sheet of the next', async ({ startPavu, cloud }) => {
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });
  const box = await openControlCenter(pavu);

  const releaseLisbon = cloud.traffic.hold('GET /me/places/pl_lisbontrip');
  await pavu.click(box.getByRole('button', { name: /^Lisbon trip/ }));
  await cloud.traffic.waitForRequest('GET /me/places/pl_lisbontrip');
  await pavu.click(box.getByRole('button', { name: /^Kitchen/ }));
  await expect(box.getByText('Trail · 0 recent')).toBeVisible();
  releaseLisbon();
  await pavu.bridge('getPlace', 'pl_lisbontrip');
  await expect(box.getByRole('complementary').getByRole('listitem')).toHaveText([/Quotes/, /Choose between/]);

  await pavu.click(box.getByRole('button', { name: 'Let it rest' }));
  await expect(box.getByRole('button', { name: 'Relight this place' })).toBeVisible();
  await pavu.click(box.getByRole('button', { name: 'Delete place' }));
  await expect(box.getByRole('alert')).toContainText('Delete Kitchen with its lists');
  await pavu.click(box.getByRole('button', { name: 'Delete place' }));
  await expect(box.getByText('Kitchen')).toHaveCount(0);
});

test('the sheet sends a spark to work in its place, and has the Desk look at a watch', async ({ startPavu, cloud }) => {
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });
  const box = await openControlCenter(pavu);
  await pavu.click(box.getByRole('button', { name: /^Lisbon trip/ }));
  const sheet = box.getByRole('complementary', { name: 'Lisbon trip' });

  const releaseSpark = cloud.traffic.hold('POST /brain/messages');
  const composer = sheet.getByRole('textbox', { name: 'Ask Pavu to work on Lisbon trip…' });
  await composer.fill('find a table for Friday');
  await composer.press('Enter');
  await expect(sheet.getByText('Sent. A spark is working on it here.')).toBeVisible();
  await expect(composer).toBeEmpty();
  await expect
    .poll(() => cloud.stateOf(phone).events.at(-1))
    .toMatchObject({ status: 'working', placeId: 'pl_lisbontrip' });

  // Any change brings a fresh list.
  await pavu.click(sheet.getByRole('button', { name: /^Stop holding Free cancellation/ }));
  await expect(sheet.getByText('Pavu is working here')).toBeVisible();
  releaseSpark();
  await expect
    .poll(() => cloud.stateOf(standInBrain).asked.find(({ purpose }) => purpose === 'agent')?.context)
    .toContain('the user sent you from the place "Lisbon trip"');

  await sheet.getByRole('button', { name: /Flight price/ }).press('Enter');
  await expect(sheet.getByText(/^Your Desk checks every day · next/)).toBeVisible();
  cloud.stateOf(cloudDesk).stepMs = minuteMs;
  await sheet.getByRole('button', { name: 'Check now' }).press('Enter');
  await expect(sheet.getByRole('button', { name: 'Checking…' })).toBeDisabled();
});
