/*
 * Follows what the app remembers from the moment it is told to the cloud's store, the disk and the
 * memory window. The tests speak or ask, then look into the app's own folder and an export of the
 * cloud's store, and cut memory routes off to see what waits and what is reported. In the window
 * test the steps build on one another: what is forgotten or saved in one is looked for in the
 * export and the wipe.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { cloudMemory } from '@dev/cloud/memory/cloudMemory';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { expect, needs, test } from './fixtures';

/** Every byte of every file under the folder. */
function contentsOf(folder: string): string {
  // Files may vanish between the listing and the look at them, as the app is running; those give
  // undefined and are dropped. latin1 turns each byte into one character, so plain ASCII text can
  // be found within binary files as well.
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => join(folder, name))
    .filter((path) => statSync(path, { throwIfNoEntry: false })?.isFile())
    .map((path) => readFileSync(path, 'latin1'))
    .join();
}

test.beforeEach(({ cloud }) => {
  cloud.stateOf(cloudVoice).charactersPerSecond = 300;
});

test('a fact outlives a restart, and one told while the cloud is down reaches it afterwards', async ({
  pavu,
  cloud,
}) => {
  await pavu.ask('remember that my dog is called Biscuit');
  // The second fact is told during the outage, so it can't have reached the cloud yet; the check
  // on the store proves that before the restart ends the outage.
  const endOutage = cloud.traffic.cutOff('* /memory/*');
  await pavu.ask('remember that my boat is called Marzipan');
  const inCloud = async () => JSON.stringify((await cloud.stateOf(cloudMemory).store.exportAll()).facts);
  expect(await inCloud()).not.toContain('Marzipan');

  await pavu.restart(endOutage);
  await expect.poll(inCloud).toContain('Marzipan');

  // A turn goes without memory rather than wait for it, which on a busy machine it may.
  await expect(async () => {
    // Each try asks again and reads the context of the latest request. Without a memory block the
    // match is undefined, which fails and leads to the next try.
    await pavu.ask('what do you know about my dog and my boat');
    const block = /<memory>.*<\/memory>/s.exec(cloud.stateOf(standInBrain).asked.at(-1)?.context ?? '')?.[0];
    expect(block).toMatch(/- \[f_\w{8}\] My dog is called Biscuit/);
    expect(block).toMatch(/- \[f_\w{8}\] My boat is called Marzipan/);
  }).toPass({ timeout: 30_000 });
});

test('a demonstration becomes a procedure, and the password typed in it is nowhere', async ({ pavu, cloud }) => {
  needs('speech');
  const password = 'quokka77';
  const { keyboard } = pavu.display();
  // Waits until the app has caught up with the typed keys, so this input isn't in a race with the
  // read of the field; the second time the password is typed without that wait.
  const typeUnhurried = async (text: string) => {
    await keyboard.type(text);
    await pavu.process.control('catchUpWithInput');
  };
  await pavu.hear('watch this, this is how i send a locked reply');
  await pavu.waitForState(({ voiceState }) => voiceState === 'watching');

  await pavu.sampleApp.getByLabel('Message').click();
  await typeUnhurried('see you there');
  await keyboard.press('Tab');
  await typeUnhurried(password);
  // Once more, in a race with the read of the field.
  await keyboard.press('End');
  await keyboard.type(password);
  await keyboard.press('Tab');
  await pavu.sampleApp.getByRole('button', { name: 'Send' }).click();
  cloud.stateOf(recognizer).defaultLine = "That's it.";
  await pavu.speak("That's it.");
  await pavu.waitForLog('👀 Saved procedure "send a locked reply"');

  const exported = await cloud.stateOf(cloudMemory).store.exportAll();
  // One text, in which the dots may span lines, so it fixes the order: message, password, click.
  expect(exported.procedures.at(-1)?.steps).toMatch(
    /^taught by the user .*into the "Message" field.*typed a password into the "Password" field.*click on "Send \(button\)"/s,
  );
  const compilerRequest = cloud.stateOf(standInBrain).asked.at(-1);
  expect(compilerRequest?.context).toContain('(at the end, ');
  // The places where a typed password could end up: the request to the model, the cloud's store,
  // the log and the files on disk.
  const everything = [
    compilerRequest?.context,
    JSON.stringify(exported),
    pavu.log,
    contentsOf(pavu.profile.path('memory')),
  ];
  // Looks for 'quok' alone, so a password that was caught half typed fails too.
  expect(everything.join()).not.toContain(password.slice(0, 4));
});

test('the memory window shows, edits, reflects, exports and wipes', async ({ startPavu, cloud }) => {
  const inCloud = cloud.stateOf(cloudMemory).store;
  // Stored before the app starts, and more than one answer of the timeline holds, so showing all
  // 230 takes further requests.
  for (let number = 1; number <= 230; number++) {
    await inCloud.recordEpisode({ appName: null, userText: `question ${number}`, pavuText: 'answer', toolsUsed: [] });
  }
  const pavu = await startPavu();
  const endFirstOutage = cloud.traffic.cutOff('* /memory/*');
  await pavu.ask('remember that I sold my xylophone');
  await pavu.send({ type: 'openMemoryWindow' });
  const window = pavu.window('memory');
  const openTab = (name: string) => window.getByRole('tab', { name }).click();
  const button = (name: string) => window.getByRole('button', { name });

  await test.step('opened with the cloud down, it says so and offers no blank profile', async () => {
    await openTab('Profile');
    await expect(window.getByRole('alert')).toHaveText(/^Couldn't reach Pavu Cloud/);
    // An empty field here could be saved over the real profile.
    await expect(window.getByRole('textbox')).toHaveCount(0);
    // Without statistics nothing but the button makes the window load again.
    const stopFailingStats = cloud.traffic.fail('GET /memory/stats', 400);
    endFirstOutage();
    await button('Try again').click();
    await expect(window.getByRole('textbox')).toHaveValue(await inCloud.getProfile());
    stopFailingStats();
    await openTab('Facts');
  });

  await test.step('facts', async () => {
    await window.getByRole('switch', { name: 'History' }).click();
    // Blanks and capitals must not matter. History is on, so Porto, which has ended, is listed
    // beside Lisbon; the first Forget belongs to Lisbon.
    await window.getByRole('searchbox').fill(' LIVES ');
    await expect(window.getByRole('listitem')).toHaveText([
      /Lisbon.*since .* · learned /,
      /Porto.* until .* · moved house/,
    ]);
    await button('Forget').first().click();
    await expect(window.getByRole('listitem')).toHaveText([/Porto/]);
    // The search stays in place, so the fact that reflecting adds appears in the list without
    // further typing.
    await window.getByRole('searchbox').fill('questions');
    await expect(window.getByText('Nothing matches that search.')).toBeVisible();
    cloud.stateOf(standInBrain).willReply(JSON.stringify({ add_facts: [{ statement: 'Asks a lot of questions.' }] }));
    await button('Reflect now').click();
    await expect(window.getByRole('listitem')).toHaveText([/Asks a lot of questions/]);
  });

  await test.step('a timeline longer than one answer', async () => {
    await openTab('Timeline');
    await expect(window.getByRole('listitem').filter({ hasText: /question \d+/ })).toHaveCount(230);
  });

  await test.step('the profile, with memory paused and the cloud down', async () => {
    await window.getByRole('switch', { name: 'Remembering' }).click();
    await expect(button('Reflect now')).toBeDisabled();
    await openTab('Profile');
    await expect(button('Save profile')).toBeDisabled();
    await window.getByRole('textbox').fill('Plays the xylophone.');
    const endOutage = cloud.traffic.cutOff('* /memory/*');
    await button('Save profile').click();
    await expect(window.getByRole('alert')).toHaveText(/^Not saved\. Couldn't reach Pavu Cloud/);
    endOutage();
    // The text isn't typed again, so the failed save must have kept it.
    await button('Save profile').click();
    await expect.poll(() => inCloud.getProfile()).toBe('Plays the xylophone.');
    await expect(button('Save profile')).toBeDisabled();
  });

  await test.step('a forget with the cloud down', async () => {
    await openTab('Facts');
    const endOutage = cloud.traffic.cutOff('DELETE /memory/*');
    await button('Forget').click();
    await expect(window.getByRole('alert')).toHaveText(/^Not forgotten\. Couldn't reach Pavu Cloud/);
    endOutage();
  });

  await test.step('export', async () => {
    const path = join(pavu.profile.home, 'export.json');
    await openTab('Data');
    // Answers the save dialog ahead of time, so it has to come before the click that opens it.
    await pavu.process.control('answerNextDialog', path);
    await button('Export…').click();
    await expect(window.getByText(`Saved to ${path}`)).toBeVisible();
    expect(readFileSync(path, 'utf8')).toContain('\n  "profile": "Plays the xylophone.",\n');
    expect(readFileSync(path, 'utf8')).not.toContain('Lisbon');
  });

  await test.step('wipe', async () => {
    // Proves that the word is on disk, without which its absence after the wipe would mean
    // nothing.
    expect(contentsOf(pavu.profile.path('memory'))).toContain('xylophone');
    await button('Delete all memory…').click();
    await window.getByRole('textbox').fill('delete');
    await expect(button('Delete everything')).toBeDisabled();
    await window.getByRole('textbox').fill('DELETE');
    await window.getByRole('textbox').press('Enter');
    await expect(window.getByText('All memory deleted.')).toBeVisible();
    await expect(window.getByRole('tab', { name: 'Moments 0' })).toBeVisible();
    expect((await inCloud.exportAll()).events).toEqual([]);
    expect(contentsOf(pavu.profile.path('memory'))).not.toContain('xylophone');
  });
});
