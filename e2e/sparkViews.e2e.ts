import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { toolCall, waitFor } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { openControlCenter } from '@dev/harness/controlCenter';
import { expect, needs, test } from './fixtures';

test('a spark made in the composer asks, is answered in its chat, and leaves files to preview', async ({
  startPavu,
}) => {
  needs('bubblewrap');
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });
  const { keyboard } = pavu.display();
  const box = await openControlCenter(pavu, 'Sparks');
  const chat = box.getByRole('main');

  await expect(chat.getByRole('textbox', { name: 'What should Pavu work on?' })).toBeFocused();
  await keyboard.insertText('Compare standing desks');
  await keyboard.press('Enter');
  await keyboard.press('Enter');

  await expect(box.getByRole('region', { name: 'Needs you' })).toContainText('a low price or a large top?');
  await expect(chat.getByRole('textbox', { name: 'Type your answer…' })).toBeFocused();
  await chat.getByRole('button', { name: /2 steps · 1 file · 1 command/ }).click();
  await chat.getByRole('button', { name: /exit 0/ }).click();
  await expect(chat.locator('pre')).toContainText('Tern Compact,$319');

  // A press on a row of the panel must reach its checkbox, although the bar that it hangs from drags the box.
  await chat.getByRole('button', { name: 'More actions' }).click();
  await chat.getByRole('button', { name: 'Permissions…' }).click();
  await chat.getByText('Save to memory').click();
  await expect(chat.getByRole('checkbox', { name: 'Save to memory' })).toBeChecked();
  await chat.getByRole('button', { name: 'Done' }).click();

  await chat.getByRole('textbox').fill('A large top');
  await keyboard.press('Enter');
  await expect(chat.getByText(/The Halden Pro has the largest top/).first()).toBeVisible();
  await expect(chat).toContainText('4 rows · 4 columns');
  await expect
    .poll(async () => (await pavu.state()).agents.summaries)
    .toMatchObject([{ status: 'done', hasUnseenUpdate: false }]);

  const folder = pavu.profile.path('copies');
  mkdirSync(folder);
  await pavu.process.control('answerNextDialog', folder);
  await chat.getByText('Copy to…').click();
  await expect(chat.getByRole('status')).toHaveText(`Copied to ${join(folder, 'desks.csv')}`);
  expect(readFileSync(join(folder, 'desks.csv'), 'utf8')).toContain('Halden Pro');

  await chat.getByRole('button', { name: 'See all 4 rows' }).click();
  await expect(chat.getByRole('region', { name: 'Preview of desks.csv' }).getByRole('row')).toHaveCount(5);
  await chat.getByRole('button', { name: 'Close preview' }).click();
  await chat.getByRole('button', { name: 'report.md' }).first().click();
  await expect(chat.getByRole('region', { name: 'Preview of report.md' })).toContainText('# Standing desks');

  await chat.getByRole('button', { name: 'More actions' }).click();
  await chat.getByRole('button', { name: 'Delete chat' }).click();
  await chat.getByRole('button', { name: 'Click again to delete' }).click();
  await expect(chat.getByRole('heading', { name: 'Hand Pavu something to work on' })).toBeVisible();
});

test('what is being written to a spark is kept when it asks a question', async ({ startPavu, cloud }) => {
  const question = Promise.withResolvers<void>();
  const asking = [waitFor(question.promise), toolCall('ask_user', { question: 'Which city?' })];
  cloud.stateOf(standInBrain).answer(({ purpose }) => purpose === 'agent', asking);
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });
  const chat = (await openControlCenter(pavu, 'Sparks')).getByRole('main');
  await chat.getByRole('button', { name: /Find creators/ }).click();

  await chat.getByPlaceholder(/^Tell your/).fill('Only those');
  question.resolve();
  const answer = chat.getByPlaceholder('Type your answer…');
  await expect(answer).toBeFocused();
  await pavu.display().keyboard.insertText(' in Leeds');
  await expect(answer).toHaveValue('Only those in Leeds');
});
