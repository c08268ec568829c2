import { readdirSync, readFileSync } from 'node:fs';
import type { Rect } from '@common/geometry/rect';
import { waitFor as heldUntil } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { cloudTasks } from '@dev/cloud/meetings/cloudTasks';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { controlCenter } from '@dev/harness/controlCenter';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { bitmapImages } from '@platform/node/bitmapImage';
import { expect, needs, test } from './fixtures';

/**
 * "Tangerine" and "marmalade" are markers. The write-up below avoids both, so finding either one
 * in a stored file or the log means that words of the call were kept.
 */
const theirQuestion = 'How did you handle the Tangerine migration?';
const myPromise = 'I will send the marmalade figures tomorrow.';
const writeUp = {
  title: 'Interview with the platform team',
  summary: 'They asked about a past project. You promised numbers.',
  questions_asked: ['How was the project handled?'],
  tasks: ['Send the figures'],
  coaching: 'Lead with the result.',
};

test.use({ pavuOptions: { desktop: { isReducedMotion: true } } });

const panelOf = (pavu: RunningPavu) => pavu.overlay.getByRole('dialog', { name: 'Whisper' });
const pressChord = (pavu: RunningPavu, key: string) => pavu.holdShortcut(() => pavu.display().keyboard.press(key));

test('a call is whispered through in silence, written up, and not kept', async ({ pavu, cloud }) => {
  needs('speech');
  const brain = cloud.stateOf(standInBrain);
  // Each promise holds a reply half-way. The test can then look at a partly streamed answer and
  // let the rest follow when it chooses.
  const restOfAnswer = Promise.withResolvers<void>();
  const restOfPushback = Promise.withResolvers<void>();
  brain.answer(/last thing they asked or raised/, '- I moved it in **three stages**');
  brain.answer(/salary/, ['Ask for their range, ', heldUntil(restOfAnswer.promise), 'then **pause**.']);
  brain.answer(/pushback/, ['I see it differently, ', heldUntil(restOfPushback.promise), 'and here is why.']);
  brain.answer(/on my screen/, 'Your draft says Friday.');
  brain.answer(({ userText }) => userText.includes('what pavu whispered'), JSON.stringify(writeUp));
  const panel = panelOf(pavu);
  const answer = panel.getByRole('region', { name: 'Answer' });

  await test.step('their question gets a suggested answer', async () => {
    await pressChord(pavu, 'w');
    await expect(panel.getByRole('heading', { name: 'Whispering' })).toBeVisible();
    await pavu.click(panel.getByRole('button', { name: 'Call Any call' }));
    await pavu.click(panel.getByRole('option', { name: 'Interview' }));

    // Lines are handed out in order, so the system audio has to be spoken first and the microphone
    // second.
    cloud.stateOf(recognizer).script.push(theirQuestion, myPromise);
    await pavu.speak('how did you handle it', 'system');
    await expect(answer).toContainText('Pavu suggests');
    await expect(answer.getByRole('listitem')).toHaveText('I moved it in three stages');
    expect(brain.asked.at(-1)?.context).toContain(`them: ${theirQuestion}`);

    await pavu.speak('I will send it tomorrow');
    await expect(panel.getByRole('button', { name: `You said ${myPromise}` })).toBeVisible();
  });

  await test.step('a typed ask streams on when Escape leaves the field, and one that is too long stays in the field', async () => {
    const field = panel.getByRole('textbox', { name: 'Ask Pavu quietly' });
    const { keyboard } = pavu.display();
    await pavu.click(field);
    await expect(field).toBeFocused();
    // One over the limit of 2,000, hence "1 character too long" in the alert.
    await keyboard.insertText('x'.repeat(2001));
    await keyboard.press('Enter');
    await expect(panel.getByRole('alert')).toContainText('1 character too long');
    await expect(field).toHaveValue(/^x{2001}$/);

    await field.fill('what about salary');
    await keyboard.press('Enter');
    await expect(answer).toContainText('Ask for their range,');
    // The answer is still held back here. Escape may take the focus from the field but must not
    // stop the stream, which the text completed after `resolve` shows.
    await keyboard.press('Escape');
    await expect(field).not.toBeFocused();
    restOfAnswer.resolve();
    await expect(answer).toContainText('Ask for their range, then pause.');
  });

  await test.step('a nudge streams', async () => {
    await pavu.click(panel.getByRole('button', { name: 'Push back' }));
    await expect(answer).toContainText('I see it differently,');
    restOfPushback.resolve();
    await expect(answer).toContainText('I see it differently, and here is why.');
  });

  await test.step('a nudge about the screen sends a capture without the panel', async () => {
    await pavu.click(panel.getByRole('button', { name: 'About my screen' }));
    await expect(answer).toContainText('Your draft says Friday.');
    // Fourth of four: the suggestion, the salary ask, the push back and this one. The same number
    // of articles is expected in the control center later.
    await expect(answer).toContainText('4/4');
    const [, jpeg = ''] = /"data":"([^"]+)"/.exec(JSON.stringify(brain.asked.at(-1)?.body)) ?? [];
    // The panel's header is dark. If the panel were in the capture, this area would average low;
    // above 128 means that the brighter screen behind it was captured.
    const darkPart = await panel.locator('header').boundingBox();
    const displayWidth = await pavu.display().evaluate(() => innerWidth);
    expect(darkPart && brightnessOf(Buffer.from(jpeg, 'base64'), darkPart, displayWidth)).toBeGreaterThan(128);
  });

  await test.step('the end brings the write-up', async () => {
    await pavu.hear("The call's over.");
    await expect(panel.getByRole('heading', { name: writeUp.title })).toBeVisible();
    await expect(panel.getByText('Send the figures')).toBeVisible();
    expect(brain.asked.at(-1)?.userText).toContain(`you: ${myPromise}`);
    expect((await pavu.process.control('record')).notifications).toMatchObject([
      { title: `${writeUp.title}: write-up ready`, body: 'They asked about a past project.' },
    ]);
    expect(cloud.stateOf(cloudTasks).tasks.filter(({ title }) => title === 'Send the figures')).toHaveLength(1);
    // Covers the whole call: no reply, nudge or write-up may reach the cloud voice.
    expect(cloud.stateOf(cloudVoice).spoken).toEqual([]);

    await pavu.click(panel.getByRole('button', { name: 'Open in Whisper' }));
    await expect(controlCenter(pavu).getByRole('article')).toHaveCount(4);
    await expect(controlCenter(pavu).getByText('View transcript')).toHaveCount(0);
  });

  // Quits before reading the folder, so that anything written on the way out is searched as well.
  await pavu.quit();
  const folder = pavu.profile.path('whisper');
  const stored = readdirSync(folder).map((name) => readFileSync(`${folder}/${name}`, 'latin1'));
  // Makes sure that the session was stored at all, or the search for the markers could pass on
  // nothing.
  expect(stored.join()).toContain(writeUp.title);
  expect([pavu.log, ...stored].join()).not.toMatch(/tangerine|marmalade/i);
  expect(pavu.log).not.toContain('three stages');
});

test('with a long answer and the notes open the panel stays on screen, and it comes back where it was dragged', async ({
  pavu,
  cloud,
}) => {
  const brain = cloud.stateOf(standInBrain);
  brain.answer(/everything/, `${'- one more point\n'.repeat(30)}- the last point`);
  const panel = panelOf(pavu);
  const { mouse, keyboard } = pavu.display();
  await pavu.send({ type: 'startWhisper' });
  await expect(panel.getByRole('heading', { name: 'Whispering' })).toBeVisible();
  await pavu.send({ type: 'whisperAsk', text: 'tell me everything' });
  await expect(panel).toContainText('the last point');

  await pavu.click(panel.getByRole('button', { name: 'Prep' }));
  const notes = panel.getByRole('textbox', { name: 'Prep notes' });
  await expect(notes).toBeFocused();
  await expect(notes).toBeInViewport({ ratio: 1 });
  await keyboard.insertText('They make kites.');
  await pavu.click(panel.getByRole('button', { name: 'Prep' }));
  await pavu.waitForState(({ whisper }) => whisper.prep === 'They make kites.');

  const leftEdge = async () => (await panel.boundingBox())?.x;
  await pavu.pointAt(panel.getByRole('heading', { name: 'Whispering' }));
  await mouse.down();
  // The pointer goes to the screen's left edge while holding the heading, which would push the
  // panel partly off screen. It has to stop 16 pixels from the edge.
  await mouse.move(0, 300, { steps: 4 });
  await mouse.up();
  await expect.poll(leftEdge).toBe(16);
  await pavu.send({ type: 'stopWhisper' });
  // Stopping leaves an end card in the panel, which has to be dismissed before the panel is gone.
  await pavu.send({ type: 'dismissWhisperEndCard' });
  await expect(panel).toHaveCount(0);
  await pavu.send({ type: 'startWhisper' });
  await expect.poll(leftEdge).toBe(16);
});

test('a kept transcript outlives a failed write-up, until the session is deleted', async ({ pavu, cloud }) => {
  needs('speech');
  // Plain prose where the first test replies with JSON, so the write-up fails.
  cloud.stateOf(standInBrain).answer(({ userText }) => userText.includes('what pavu whispered'), 'It went well.');
  cloud.stateOf(recognizer).script.push(theirQuestion);
  await pavu.send({ type: 'setWhisperSettings', changes: { keepTranscripts: true } });
  await pavu.send({ type: 'startWhisper' });
  await pavu.waitForState(({ whisper }) => whisper.phase === 'on');
  await pavu.speak('how did you handle it', 'system');
  // Stopping before a segment exists would leave no transcript to keep.
  await pavu.waitForState(({ whisper }) => whisper.listening.recentSegments.length > 0);
  await pavu.send({ type: 'stopWhisper' });
  await expect(panelOf(pavu).getByRole('alert')).toContainText("Couldn't write this one up");
  const { notifications } = await pavu.process.control('record');
  expect(notifications).toMatchObject([{ title: expect.stringMatching(/: write-up failed$/) }]);

  const tab = controlCenter(pavu);
  await pavu.click(panelOf(pavu).getByRole('button', { name: 'Open in Whisper' }));
  await pavu.click(tab.getByRole('button', { name: 'View transcript' }));
  await expect(tab).toContainText(`Them: ${theirQuestion}`);
  await tab.getByRole('button', { name: 'Delete', exact: true }).dblclick();
  await expect(tab).toContainText('No sessions yet.');
});

test('a call in front is offered, the panel stays up although the orb is turned off, and it shields the orb from clicks', async ({
  pavu,
}) => {
  // Makes the sample window count as a call app, which brings up the offer clicked next.
  await pavu.sampleApp.evaluate((app) => app.setAttribute('data-app', 'Zoom'));
  await pavu.click(pavu.overlay.getByRole('button', { name: 'Whisper', exact: true }));
  await expect(panelOf(pavu).getByRole('heading', { name: 'Whispering' })).toBeVisible();
  await pavu.click(panelOf(pavu).getByRole('button', { name: 'Stop whispering' }));
  await expect(panelOf(pavu)).toHaveCount(0);

  await pavu.send({ type: 'setOrbEnabled', enabled: false });
  await pavu.waitForState(({ isOverlayVisible }) => !isOverlayVisible);
  await pavu.hear('start whisper');
  await expect(panelOf(pavu).getByRole('heading', { name: 'Whispering' })).toBeVisible();

  // The panel lies over the orb here. The click must go to the panel, and the control center
  // staying hidden at the end shows that the orb did not get it.
  await pavu.clickOrb();
  await pavu.click(panelOf(pavu).getByRole('button', { name: 'Collapse the Whisper panel' }));
  await expect(panelOf(pavu).getByRole('button', { name: 'Expand the Whisper panel' })).toBeVisible();
  await expect(controlCenter(pavu)).toBeHidden();
});

/** The mean, from 0 to 255, of a part of the display in a screenshot. */
function brightnessOf(screenshot: Buffer, part: Rect, displayWidth: number): number | undefined {
  const image = bitmapImages.fromBuffer(screenshot);
  if (!image) return undefined;
  // Converts display lengths to image pixels. With an image 2,560 wide and a display 1,280 wide,
  // 100 becomes 200. One factor serves both directions.
  const scaled = (length: number) => Math.round((length * image.width) / displayWidth);
  // Every fourth byte is left out: it holds opacity, and 255 for each opaque pixel would lift the
  // mean.
  const pixels = image
    .crop({ x: scaled(part.x), y: scaled(part.y), width: scaled(part.width), height: scaled(part.height) })
    .toBitmap()
    .filter((_, index) => index % 4 !== 3);
  // An empty crop gives 0 / 0, which is NaN and fails the caller's comparison.
  return pixels.reduce((total, channel) => total + channel, 0) / pixels.length;
}
