import { roundPoint } from '@common/geometry/point';
import { rectCenter } from '@common/geometry/rect';
import { toolCall } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { twoDisplays } from '@dev/harness/startPavu';
import type { Locator } from '@playwright/test';
import { expect, test } from './fixtures';
import { boxOf, countChangedPixels } from './pixels';

const screenshotWidth = 1280;

/** Where the brain sees the element, worked out from the page and not by the code under test. */
async function pixelOf(target: Locator) {
  const scale = screenshotWidth / (await target.page().evaluate(() => innerWidth));
  const { x, y } = rectCenter(await boxOf(target));
  return roundPoint({ x: x * scale, y: y * scale });
}

function consentButton(pavu: RunningPavu, name: string): Locator {
  return pavu.window('consent').getByRole('button', { name, exact: true });
}

test('clicks and typing land on either of two unlike displays, and the clipboard is put back', async ({
  startPavu,
  cloud,
}) => {
  const pavu = await startPavu({ settings: { shouldAskBeforeActing: false }, desktop: { displays: twoDisplays } });
  const [first, second] = [pavu.display(0), pavu.display(1)];
  await first.mouse.move(20, 400);
  await first.evaluate(() => navigator.clipboard.writeText('copied earlier'));

  cloud
    .stateOf(standInBrain)
    .answer(
      /tidy up/,
      [
        toolCall('click', await pixelOf(first.getByRole('button', { name: 'Archive' }))),
        toolCall('click', { ...(await pixelOf(second.getByRole('button', { name: 'Forward' }))), screen: 2 }),
        toolCall('click', { ...(await pixelOf(second.getByLabel('Message'))), screen: 2 }),
        toolCall('type_text', { text: 'Até já, Tomás' }),
      ],
      'done.',
    );
  expect(await pavu.ask('tidy up my mail', 60_000)).toMatchObject({ outcome: 'answered' });

  await expect(first.locator('output')).toHaveText('Archived');
  await expect(second.locator('output')).toHaveText('Forwarded');
  await expect(second.getByLabel('Message')).toHaveValue('Até já, Tomás');
  await expect(first.getByLabel('Message')).toHaveValue('');
  expect(await pavu.process.control('clipboard')).toMatchObject({ text: 'copied earlier' });
});

test('nothing is clicked or typed before the answer, after a no, or after Escape', async ({ pavu, cloud }) => {
  const brain = cloud.stateOf(standInBrain);
  const message = pavu.sampleApp.getByLabel('Message');
  const status = pavu.sampleApp.locator('output');
  const archive = await pixelOf(pavu.sampleApp.getByRole('button', { name: 'Archive' }));
  const actions = [toolCall('type_text', { text: 'Approved.' }), toolCall('click', archive)];
  brain.answer(/approve/, actions, 'that is all.');
  await message.click();

  async function expectUntouched() {
    await expect(message).toHaveValue('');
    await expect(status).toBeEmpty();
  }

  const answerCard = (answer: () => Promise<void>) =>
    pavu.turnStartedBy(async () => {
      await pavu.hear('approve it and archive it');
      await expect(pavu.window('consent').getByText('Type "Approved."')).toBeVisible();
      await expectUntouched();
      await answer();
    });

  await answerCard(() => consentButton(pavu, 'Not now').click());
  expect(brain.asked.at(-1)?.toolResults).toMatchObject([
    { isError: true, text: expect.stringContaining('The user declined to let Pavu act') },
    { isError: true, text: expect.stringContaining('The user stopped Pavu') },
  ]);
  await expectUntouched();

  await answerCard(() => pavu.display().keyboard.press('Escape'));
  await expect(consentButton(pavu, 'Allow')).toBeHidden();
  await expectUntouched();

  // The text arrives once, in the field that had the focus before the card was clicked.
  await answerCard(() => consentButton(pavu, 'Allow').click());
  await expect(message).toHaveValue('Approved.');
  await expect(status).toHaveText('Archived');

  await test.step('Escape is heard in the middle of the typing', async () => {
    brain.answer(
      /count/,
      Array.from({ length: 30 }, (_, index) => toolCall('type_text', { text: `${index} ` })),
      'done.',
    );
    await message.click();
    const turn = await pavu.turnStartedBy(async () => {
      await pavu.hear('type and count to thirty');
      await consentButton(pavu, 'Allow').click();
      await expect(message).toHaveValue(/0 1 /);
      await pavu.display().keyboard.press('Escape');
    });
    expect(turn.outcome).toBe('stopped');
    await expect(message).not.toHaveValue(/29/);
  });
});

test('a send is asked about even when acting is not, and a password is told to nobody', async ({
  startPavu,
  cloud,
}) => {
  const pavu = await startPavu({ settings: { shouldAskBeforeActing: false } });
  const { sampleApp } = pavu;
  const brain = cloud.stateOf(standInBrain);
  const status = sampleApp.locator('output');
  const password = 'correct horse';
  const sendButton = await pixelOf(sampleApp.getByRole('button', { name: 'Send' }));
  const send = toolCall('click', { ...sendButton, sends_to: 'Maya' });
  const draft = [
    toolCall('type_text', { text: password }),
    toolCall('click', await pixelOf(sampleApp.getByLabel('Message'))),
    toolCall('type_text', { text: 'See you at six.' }),
  ];
  brain.answer(/reply/, [...draft, toolCall('press_keys', { keys: ['cmd', 'enter'] })], 'i left it as a draft.');
  const press = (key: string) => toolCall('press_keys', { keys: [key] });
  brain.answer(/by the keys/, [press('tab'), press('tab'), press('enter')], 'i left it.');
  brain.answer(/after all/, send, 'sent.');
  await sampleApp.getByLabel('Password').click();

  const card = pavu.window('consent').getByRole('alertdialog');
  const report = await pavu.turnStartedBy(async () => {
    await pavu.hear('lock my reply and send it');
    await expect(card).toContainText('Send (cmd+enter)');
    await consentButton(pavu, 'Not now').click();
  });
  expect(brain.asked.at(-1)?.toolResults.at(-1)?.text).toContain("The user didn't allow this");
  await expect(sampleApp.getByLabel('Password')).toHaveValue(password);
  expect(JSON.stringify([pavu.log, report])).not.toContain(password);

  await pavu.turnStartedBy(async () => {
    await pavu.hear('try it by the keys');
    await expect(card).toContainText('Letters · Send (enter)');
    await consentButton(pavu, 'Not now').click();
  });
  await sampleApp.getByLabel('Message').click();

  await pavu.hear('send it after all');
  await expect(card).toContainText(/Letters · Send.*To Maya.*See you at six\./);
  await expect(status).toBeEmpty();
  await consentButton(pavu, 'Allow this one').click();
  await expect(status).toHaveText('Sent: See you at six.');
});

test("Pavu's own windows are not in its screenshots, also with stealth mode off", async ({ startPavu, cloud }) => {
  const pavu = await startPavu({ settings: { isStealthModeEnabled: false } });
  const brain = cloud.stateOf(standInBrain);
  brain.answer(/look/, 'a mail from maya.');

  async function screenshotSeen(): Promise<Buffer> {
    await pavu.ask('look at my screen');
    const jpeg = [...JSON.stringify(brain.asked.at(-1)?.body).matchAll(/"(\/9j\/[^"]+)"/g)].at(-1)?.[1];
    if (!jpeg) throw new Error('The brain was sent no screenshot.');
    return Buffer.from(jpeg, 'base64');
  }

  const bareDesktop = await screenshotSeen();
  await pavu.send({ type: 'openMemoryWindow' });
  await expect(pavu.window('memory').getByRole('heading').first()).toBeVisible();
  expect(countChangedPixels(bareDesktop, await screenshotSeen())).toBe(0);

  await pavu.sampleApp.locator('output').evaluate((status) => status.replaceChildren('Something new'));
  expect(countChangedPixels(bareDesktop, await screenshotSeen())).toBeGreaterThan(0);
});
