import { distanceToRect } from '@common/geometry/rect';
import type { BrainAsk } from '@dev/cloud/brain/brainAsk';
import { findScreenItem } from '@dev/cloud/brain/demo/screenItems';
import { fault, toolCall } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { cloudTasks } from '@dev/cloud/meetings/cloudTasks';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import type { StandInCloud } from '@dev/cloud/standInCloud';
import { Loudspeaker } from '@dev/harness/loudspeaker';
import { drawPortal } from '@dev/harness/portalGesture';
import { replaceModels } from '@dev/harness/replaceModels';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { waitFor } from '@dev/harness/waitFor';
import { expect, needs, test } from './fixtures';

/** A minute of speech, and the brain has still not finished. */
const endlessAnswer = [`herons are tall wading birds. ${'they stand very still and wait. '.repeat(30)}`, fault.stall()];
const unreachableLine = "sorry, i couldn't reach my brain just now. try again in a moment.";

test.use({ pavuOptions: { settings: { areCaptionsEnabled: true } } });

/** Holds the shortcut, speaks into the microphone and lets go. `whileListening` comes before the words. */
async function say(pavu: RunningPavu, cloud: StandInCloud, words: string, whileListening?: () => Promise<unknown>) {
  cloud.stateOf(recognizer).defaultLine = words;
  await pavu.holdShortcut(async () => {
    await pavu.waitForState(({ voiceState }) => voiceState === 'listening');
    await whileListening?.();
    await pavu.speak(words);
  });
}

function askAloud(pavu: RunningPavu, cloud: StandInCloud, words: string) {
  return pavu.turnStartedBy(() => say(pavu, cloud, words));
}

/** All that the cloud's voice was given to say. */
function voicedText(cloud: StandInCloud): string {
  const { spoken } = cloud.stateOf(cloudVoice);
  return spoken.map(({ text }) => text.trim()).join(' ');
}

function clickOn(label: string) {
  // The ref is looked up when the brain is asked, because it belongs to the screen items of that
  // ask. An unknown label leaves it undefined.
  return (ask: BrainAsk) => toolCall('click', { ref: findScreenItem(ask, label)?.ref, target_description: label });
}

test('a spoken question is answered aloud, with captions, while the orb flies to the target', async ({
  pavu,
  cloud,
}) => {
  needs('speech');
  const question = 'Where is the send button?';
  const answer = 'send is right here.';
  const loudspeaker = await Loudspeaker.of(pavu);
  const orb = pavu.overlay.locator('[data-orb]');
  const sendButton = pavu.sampleApp.getByRole('button', { name: 'Send' });
  // A missing box gives NaN, which fails both `toBeGreaterThan` and `toBeLessThan`, so polling
  // goes on until the orb and the button can both be measured.
  const orbDistance = async () => {
    const [orbBox, buttonBox] = await Promise.all([orb.boundingBox(), sendButton.boundingBox()]);
    return orbBox && buttonBox ? distanceToRect(orbBox, buttonBox) : Number.NaN;
  };
  await expect.poll(orbDistance).toBeGreaterThan(200);

  const askedAt = Date.now();
  const turn = await askAloud(pavu, cloud, question);
  // These run side by side because the caption and the orb's stay at the button are passing
  // states: waiting for one after another could miss the later ones.
  await Promise.all([
    expect(pavu.overlay.getByText(answer)).toBeVisible(),
    expect.poll(orbDistance, { intervals: [100] }).toBeLessThan(30),
    loudspeaker.soundAfter(askedAt),
    pavu.waitForLog(/⏱️ turn: .* heard after \d+ms/),
  ]);

  expect(turn).toMatchObject({ outcome: 'answered', userText: question, pavuText: answer, tools: ['point_at'] });
  expect(cloud.stateOf(standInBrain).asked[0]?.context).toContain('<screen_map>');
  expect(voicedText(cloud)).toContain(answer);

  await pavu.waitForState(({ voiceState, captionText }) => voiceState === 'idle' && captionText === '');
  await expect.poll(orbDistance).toBeGreaterThan(200);
});

test('an action asks first: Escape refuses it, and a yes lets the click land', async ({ pavu, cloud }) => {
  needs('speech');
  cloud.stateOf(standInBrain).answer(/archive/i, clickOn('Archive'), "it's archived.");
  const card = pavu.window('consent').getByRole('alertdialog');
  const status = pavu.sampleApp.locator('output');

  // Not awaited here: the turn stays open until the consent card is answered, so awaiting it now
  // would block the Escape that ends it.
  const refused = askAloud(pavu, cloud, 'Click archive for me.');
  await expect(card).toContainText('Archive');
  await pavu.display().keyboard.press('Escape');
  expect(await refused).toMatchObject({ outcome: 'stopped' });
  await expect(card).toBeHidden();

  const allowed = askAloud(pavu, cloud, 'Click archive after all.');
  await expect(card).toBeVisible();
  await expect(status).not.toHaveText('Archived');
  await card.getByRole('button', { name: 'Allow' }).click();
  await expect(status).toHaveText('Archived');
  expect(await allowed).toMatchObject({ outcome: 'answered', tools: expect.arrayContaining(['click']) });
  await expect.poll(() => voicedText(cloud)).toContain("it's archived.");
});

test('a pause with the keys held starts the thinking, but nothing is done until they are up', async ({
  pavu,
  cloud,
}) => {
  needs('speech');
  const { received } = cloud.stateOf(recognizer);
  const brain = cloud.stateOf(standInBrain);
  const addTask = (title: string) => ["i'll remind you.", toolCall('add_task', { title })];
  const added = () => cloud.stateOf(cloudTasks).tasks.flatMap(({ title }) => (title.includes('mum') ? title : []));
  // The `$` ties this answer to the unfinished sentence. "Remind me to call mum" matches it; with
  // "in 30 minutes" added the text no longer ends in "mum" and the next pattern applies.
  brain.answer(/mum$/, addTask('Call mum'));
  brain.answer(/30 minutes/, addTask('Call mum at half past'));
  cloud.stateOf(recognizer).defaultLine = '';

  await pavu.holdShortcut(async () => {
    await pavu.speak('Remind me');
    const socket = await waitFor('the recognizer to listen', async () => received[0]?.socket);
    socket.say('Remind me to call mum');
    await pavu.waitForLog('add_task waits for the final words');
    socket.say('in 30 minutes');
    // `[\s\S]*` spans line breaks and the second message must follow "more words came", so the
    // wait logged for the first draft cannot satisfy this.
    await pavu.waitForLog(/more words came[\s\S]*add_task waits for the final words/);
    // Still inside the callback, so the keys are down: both drafts have asked for a task and
    // neither may have added it.
    expect(added()).toEqual([]);
  });
  await expect.poll(added).toEqual(['Call mum at half past']);
});

test('a second press cuts the answer short, and Escape stops everything', async ({ pavu, cloud }) => {
  needs('speech');
  const brain = cloud.stateOf(standInBrain);
  brain.answer(/heron|again/, endlessAnswer);
  brain.answer(/pike/, 'a long fish.');
  const loudspeaker = await Loudspeaker.of(pavu);
  // Waits for caption and sound, so that the interruption that follows lands in the middle of
  // speech.
  const beAnswering = async (question: string) => {
    await say(pavu, cloud, question);
    await expect(pavu.overlay.getByText('herons are tall')).toBeVisible();
    await expect.poll(() => loudspeaker.isSounding()).toBe(true);
  };

  await beAnswering('What is a heron?');
  // Silence is awaited while listening, before the new question is spoken. That ties it to the key
  // press and not to the arrival of the next answer.
  await say(pavu, cloud, 'What is a pike?', () => loudspeaker.silence());
  await expect(pavu.overlay.getByText('a long fish.')).toBeVisible();

  await beAnswering('And herons again?');
  await pavu.display().keyboard.press('Escape');
  await loudspeaker.silence();
  await pavu.waitForState(({ voiceState, captionText }) => voiceState === 'idle' && captionText === '');

  // `toMatchObject` on an array also compares its length, so there must be three turns in this
  // order, with the interrupted ones kept as stopped.
  await expect
    .poll(() => pavu.automation.turns())
    .toMatchObject([
      { outcome: 'stopped', pavuText: expect.stringMatching(/^herons are tall/) },
      { outcome: 'answered', pavuText: 'a long fish.' },
      { outcome: 'stopped' },
    ]);
  expect(await loudspeaker.isSounding()).toBe(false);
});

test('the portal opens a hands-free conversation, which ends when nobody speaks', async ({ pavu, cloud }) => {
  needs('speech');
  const { received, script } = cloud.stateOf(recognizer);
  // The turn carries this scripted line, not the longer sentence spoken below.
  script.push('What is a pike?');
  cloud.stateOf(standInBrain).answer(/pike/, 'a long fish.');
  await drawPortal(pavu);
  await expect.poll(() => voicedText(cloud)).toMatch(/i'm here\.|yes\?|i'm listening\./);

  // Pavu is deaf while it speaks and for a moment after, so a user who is too quick has to say it again.
  await pavu.waitForState(({ voiceState }) => voiceState === 'idle');
  // The callback speaks again on each retry until the recognizer has received something;
  // `turnStartedBy` surrounds the retries because any of them may start the turn.
  const turn = await pavu.turnStartedBy(() =>
    waitFor('Pavu to listen', async () => {
      await pavu.speak('Tell me, what is a pike?');
      return received.length > 0;
    }),
  );
  expect(turn).toMatchObject({ userText: 'What is a pike?', pavuText: 'a long fish.' });
  const answeredAt = Date.now();

  await pavu.waitForState(({ isInOpenConversation, portal }) => !isInOpenConversation && !portal, 60_000);
  // Together with the wait above this sets a window: the conversation must outlast the answer by
  // more than 20 seconds, yet close by itself within the 60 second limit.
  expect(Date.now() - answeredAt).toBeGreaterThan(20_000);
  expect(await pavu.automation.turns()).toHaveLength(1);
});

test('signed out, the shortcut offers the sign-in; after it, the same shortcut is answered', async ({
  startPavu,
  cloud,
}) => {
  needs('speech');
  const pavu = await startPavu({ isSignedIn: false, desktop: { isReducedMotion: true } });
  await pavu.holdShortcut(() => pavu.waitForState(({ captionText }) => captionText === 'Sign in to start using Pavu'));
  await expect(pavu.overlay.getByRole('button', { name: /sign in/i }).first()).toBeVisible();
  expect(cloud.stateOf(recognizer).received).toEqual([]);

  await pavu.signIn();
  expect(await askAloud(pavu, cloud, 'Thank you.')).toMatchObject({ outcome: 'answered', pavuText: 'any time.' });
});

test('a brain that is busy or breaks off is apologised for, and the next turn works', async ({ pavu, cloud }) => {
  needs('speech');
  // One failure comes before any words, the other after "it is a". In both cases `pavuText` must
  // equal the apology alone, so the broken beginning is not kept.
  const failures = [
    { reply: fault.status(503), line: 'my brain is a little busy right now. try again in a moment.' },
    { reply: ['it is a', fault.cutOff()], line: unreachableLine },
  ];
  for (const { reply, line } of failures) {
    // The second round registers the same pattern again and depends on the newer reply being the
    // one used.
    cloud.stateOf(standInBrain).answer(/pike/, reply);
    expect(await askAloud(pavu, cloud, 'What is a pike?')).toMatchObject({ outcome: 'failed', pavuText: line });
    await expect.poll(() => voicedText(cloud)).toContain(line);
  }
  expect(await askAloud(pavu, cloud, 'Thank you.')).toMatchObject({ outcome: 'answered' });
  await expect.poll(() => voicedText(cloud)).toContain('any time.');
});

test('offline, this machine hears the question and speaks the apology, until the network is back', async ({
  pavu,
  cloud,
}) => {
  needs('speech');
  const models = await replaceModels(pavu, { transcript: 'What is a pike?' });
  // Joined with spaces, because the apology has two sentences and may reach the local voice in
  // pieces.
  const spokenHere = async () => (await models.synthesized()).join(' ');
  const comeBackOnline = cloud.traffic.cutOff('* *');
  const turn = await askAloud(pavu, cloud, 'What is a pike?');
  expect(turn).toMatchObject({ userText: 'What is a pike?', outcome: 'failed', failure: 'unreachable' });
  await expect(pavu.overlay.getByText(unreachableLine)).toBeVisible();
  await expect.poll(spokenHere).toBe(unreachableLine);

  comeBackOnline();
  expect(await askAloud(pavu, cloud, 'Thank you.')).toMatchObject({ outcome: 'answered' });
  // The cloud's voice may still be resting after its failure.
  await expect.poll(async () => (await spokenHere()) + voicedText(cloud)).toContain('any time.');
});
