/*
 * Drives a whole companion with a fake brain, fake audio and scripted key presses, to pin down
 * what happens between a pause in speech and the final words. A pause starts a turn early, while
 * the keys are still held; its voice and its tool calls are kept back until the final words
 * confirm it or another turn replaces it. Later tests cover turns that have already acted, stops
 * that overtake the final words, phrases answered without the brain, and presses that yield no
 * words. Order matters throughout: pause, let go, then final words.
 */
import { setImmediate } from 'node:timers/promises';
import { fault, toolCall } from '@dev/cloud/brain/replyParts';
import { plainImage } from '@dev/testing/fakes/fakeImages';
import { companionUnderTest, unfinishedAnswer } from '@dev/testing/underTest/companionUnderTest';
import { testMemoryStore } from '@dev/testing/underTest/testMemory';
import { fakeInspector } from '@dev/testing/underTest/toolkitUnderTest';
import { accountService } from '@main/shell/cloud/accountService';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { connectedAppsSource } from '../integrations/integrationsWiring';

const question = 'what is a heron';

describe('an early turn', () => {
  // Brings a turn to the state the tests below start from: the keys are down, the first answer is
  // already with the speaker but unfinished, and the audio is on hold. The second scripted reply
  // is there for a turn that replaces this one.
  async function answeringEarly() {
    const test = await companionUnderTest();
    test.brain.willReply(unfinishedAnswer('a tall bird.'), 'the second answer.');
    const keys = await test.press();
    keys.pauseAfter(question);
    await expect.poll(() => test.spoken()).toEqual(['a tall bird.']);
    // Keeps just the hold, release and stop commands, in the order they were sent, so the last
    // entry tells what the voice is doing now.
    const voiceControls = () =>
      test.audio.commands.map(({ type }) => type).filter((type) => /^(hold|release|stop)Speech/.test(type));
    expect(voiceControls().at(-1)).toBe('holdSpeech');
    return { ...test, keys, voiceControls };
  }

  // Empty final words confirm the early turn just as matching ones do. The brain has then been
  // asked once, which shows that the running turn was let out and not started afresh.
  it.each(['What is a heron?', ''])('is let out when the final words are "%s"', async (finalWords) => {
    const { keys, voiceControls, brain, companion } = await answeringEarly();
    keys.release(finalWords);
    expect(voiceControls().slice(-2)).toEqual(['holdSpeech', 'releaseSpeech']);
    expect(companion.turns.isRunning).toBe(true);
    expect(brain.asked).toHaveLength(1);
  });

  // The replaced turn still ends with a report of its own, so two reports arrive under one turn
  // id: first the stopped one, then the answered one.
  it('gives way, unheard, to other final words, which keep its id', async () => {
    const { keys, voiceControls, turnsEnded } = await answeringEarly();
    keys.release(`${question} eating`);
    const [dropped, answered] = await turnsEnded(2);
    expect(voiceControls()).not.toContain('releaseSpeech');
    expect(dropped?.outcome).toBe('stopped');
    expect(answered).toMatchObject({ turnId: dropped?.turnId, outcome: 'answered', pavuText: 'the second answer.' });
  });

  // One capture means the second turn reuses the picture taken for the press. Once the early turn
  // has acted, the screen may no longer look like that picture, so a second capture is needed.
  it.each([
    { hasActed: false, captureCount: 1 },
    { hasActed: true, captureCount: 2 },
  ])('passes the screenshot of the press on unless it has acted ($hasActed)', async ({ hasActed, captureCount }) => {
    const { companion, cloud, keys, turnsEnded } = await answeringEarly();
    companion.turns.setActing(hasActed);
    keys.release(`${question} eating`);
    await turnsEnded(2);
    expect(cloud.fake.displays.capture).toHaveBeenCalledTimes(captureCount);
  });

  // Both checks follow the event without waiting, so the early turn has to stop within the event
  // itself and not when the keys come up.
  it.each(['more words come', 'the microphone fails'])('is dropped when %s', async (what) => {
    const { keys, audio, voiceControls, companion } = await answeringEarly();
    if (what === 'more words come') keys.say(`${question} and`);
    else audio.emit({ type: 'microphoneError', message: 'unplugged' });
    expect(companion.turns.isRunning).toBe(false);
    expect(voiceControls().at(-1)).toBe('stopSpeech');
  });

  // These final words equal the early ones and would normally confirm the turn. As it was stopped
  // in between, they have to start a new turn, which receives the second reply.
  it('cannot be confirmed once something else has stopped it', async () => {
    const { companion, keys, turnsEnded } = await answeringEarly();
    companion.interruptions.stopEverything('new-question');
    keys.release(question);
    expect(await turnsEnded(2)).toMatchObject([{ outcome: 'stopped' }, { pavuText: 'the second answer.' }]);
  });

  // The early turn has ended before the keys come up, yet its text counts as neither the last
  // reply nor an episode until then. Other final words discard "a bird." and leave "fish." as the
  // one thing remembered.
  it.each([
    { finalWords: question, kept: ['a bird.'] },
    { finalWords: `${question} eating`, kept: ['fish.'] },
  ])('is remembered only when it was heard ("$finalWords")', async ({ finalWords, kept }) => {
    const { companion, brain, press, turnsEnded } = await companionUnderTest();
    const recordEpisode = vi.spyOn(companion.memory, 'recordEpisode').mockReturnValue();
    const remembered = () => recordEpisode.mock.calls.map(([{ pavuText }]) => pavuText);
    brain.willReply('a bird.', 'fish.');
    const keys = await press();
    keys.pauseAfter(question);
    await turnsEnded(1);
    expect(companion.turns.lastReplyText).toBe('');

    keys.release(finalWords);
    await expect.poll(remembered).toEqual(kept);
  });

  // A failed turn is over before the release, so the hold on the voice has to outlast the turn
  // itself. Otherwise the apology would sound while the user is still speaking.
  it('keeps its apology back until the keys are up, when the brain fails', async () => {
    const { audio, brain, press, turnsEnded } = await companionUnderTest();
    const lastControl = () => audio.commands.findLast(({ type }) => /^(hold|release|stop)Speech/.test(type))?.type;
    brain.willReply(fault.status(503));
    const keys = await press();
    keys.pauseAfter(question);
    expect(await turnsEnded(1)).toMatchObject([{ outcome: 'failed' }]);
    expect(lastControl()).toBe('holdSpeech');
    keys.release(question);
    expect(lastControl()).toBe('releaseSpeech');
  });

  // The first capture hangs on a promise, so the early turn is still waiting for its picture when
  // the lasso appears. Resolving it and releasing the keys happen in one go, so the early turn
  // resumes after the final words are in. Two turns end but one question reaches the brain, and
  // that one has to carry the lasso.
  it('leaves the lasso to the turn that replaces it, even when its own screenshot comes in between', async () => {
    const { companion, cloud, brain, press, turnsEnded } = await companionUnderTest();
    brain.answer(/heron/, 'that one.');
    const slowCapture = Promise.withResolvers<void>();
    cloud.fake.displays.capture.mockImplementationOnce(async () => {
      await slowCapture.promise;
      return [{ displayId: 1, image: plainImage({ width: 1440, height: 900 }) }];
    });
    const keys = await press();
    keys.pauseAfter(question);
    // The brain gets these bounds scaled by 8/9: 144,90 becomes 128,80 and 288×180 becomes
    // 256×160.
    const bounds = { x: 144, y: 90, width: 288, height: 180 };
    const displayBounds = cloud.fake.displays.primary().bounds;
    companion.lassoTracker.stop();
    // Each stub answers a single time, so a turn that took the lasso too early would leave none
    // for its successor.
    vi.spyOn(companion.lassoTracker, 'isTracking', 'get').mockReturnValueOnce(true);
    vi.spyOn(companion.lassoTracker, 'stop').mockReturnValueOnce({ points: [], bounds, displayBounds });
    slowCapture.resolve();
    keys.release(question);

    await turnsEnded(2);
    expect(brain.asked).toHaveLength(1);
    expect(brain.asked[0]?.context).toContain('circled this part of screen 1 while asking: 128,80 256×160');
  });
});

describe("an early turn's tools", () => {
  const halfRequest = 'remind me to call mum';

  /** The brain has looked, which ran, and has then asked for `call`. */
  async function waitingToCall(call = toolCall('add_task', { title: 'Call mum' })) {
    const test = await companionUnderTest();
    const { toolkit } = test.companion;
    const runTool = vi.spyOn(toolkit, 'runTool');
    // The integration call is replaced by a fixed result, while the spy on the built-in tools lets
    // them really run.
    const runIntegrationTool = vi.spyOn(toolkit, 'runIntegrationTool').mockResolvedValue({ text: 'Done.' });
    vi.spyOn(connectedAppsSource, 'isIntegrationTool').mockImplementation((name) => name === 'mail_archive');
    test.brain.willReply(toolCall('look_at_screen'), ['noted it.', call]);
    test.brain.answer(/mum/, 'okay.');
    const keys = await test.press();
    keys.say(halfRequest);
    keys.pauseAfter(halfRequest);
    // The second round is the one that brings the call, so from here on the turn has a tool call
    // pending.
    await expect.poll(() => test.companion.agent.lastTurnStats.rounds).toBe(2);
    // Built-in tools are listed before integration tools, whatever order they ran in.
    const ran = () => [
      ...runTool.mock.calls.map(([{ type }]) => type),
      ...runIntegrationTool.mock.calls.map(([n]) => n),
    ];
    return { ...test, keys, ran };
  }

  // The rows cover a task, a memory, a setting and an integration tool. Looking at the screen
  // changes nothing and so runs ahead of the final words, while these have to wait for them.
  it.each([
    ['add_task', { title: 'Call mum' }],
    ['remember', { statement: 'The user has a mum.', category: 'personal' }],
    ['set_language', { language: 'de' }],
    ['mail_archive', {}],
  ])('%s waits for the final words', async (name, input) => {
    const { keys, ran, turnsEnded } = await waitingToCall(toolCall(name, input));
    keys.letGo();
    // Gives pending callbacks a chance to run, so that a call which did not wait would show up in
    // the next check.
    await setImmediate();
    expect(ran()).toEqual(['look_at_screen']);
    keys.finish(halfRequest);
    await turnsEnded(1);
    expect(ran()).toEqual(['look_at_screen', name]);
  });

  // Sound after the pause hints at words that were never recognized. With four loud chunks the
  // half request is not taken as whole: the task is not added and the user hears that nothing was
  // caught. A single loud chunk is tolerated, and the call runs although recognition added
  // nothing.
  it.each([
    { end: 'fails', loudChunks: 4, isWhole: false },
    { end: 'gives no words', loudChunks: 4, isWhole: false },
    { end: 'fails', loudChunks: 1, isWhole: true },
    { end: 'gives no words', loudChunks: 1, isWhole: true },
  ])(
    'when recognition $end after $loudChunks more loud chunks, run: $isWhole',
    async ({ end, loudChunks, isWhole }) => {
      const { keys, audio, ran, spoken, turnsEnded } = await waitingToCall();
      audio.hear(0.2, loudChunks);
      keys.letGo();
      if (end === 'fails') keys.fail();
      else keys.finish('');
      await turnsEnded(1);
      expect(ran().includes('add_task')).toBe(isWhole);
      expect(spoken().join(' ').includes("i didn't catch that")).toBe(!isWhole);
    },
  );

  type Waiting = Awaited<ReturnType<typeof waitingToCall>>;
  // Each row is a different way for the pending call to lose its turn. The last two strike after
  // the keys are up, when the call is closest to running.
  it.each<[string, (test: Waiting) => void]>([
    ['more words', ({ keys }) => keys.say(`${halfRequest} in`)],
    ['Escape', ({ companion }) => companion.interruptions.handleEscape()],
    ['another question', ({ companion }) => companion.heard.handleFollowUp('who is mum')],
    ['a sign-out', () => accountService.signOut()],
    [
      'a stop right on the heels of the final words',
      ({ keys, companion }) => {
        // Both calls happen in the same tick, so the stop has to win even though the final words
        // have already confirmed the turn.
        keys.release(halfRequest);
        companion.interruptions.handleEscape();
      },
    ],
    [
      'a recording that is cancelled once the keys are up',
      ({ keys, companion }) => {
        keys.letGo();
        companion.zerirDictationManager.cancelCurrentDictation();
      },
    ],
  ])('never run after %s', async (_, interrupt) => {
    const test = await waitingToCall();
    interrupt(test);
    await expect.poll(() => test.companion.turnReporter.recentTurnReports[0]?.outcome).toBe('stopped');
    expect(test.ran()).toEqual(['look_at_screen']);
  });
});

// The early text reaches the speaker in every row, but it was audible just in the first. A further
// turn is run so that its request body shows what the brain is told of the conversation so far.
it.each([
  { early: 'a tall bird.', finalWords: question, isKnown: true },
  { early: 'a tall bird.', finalWords: `${question} eating`, isKnown: false },
  { early: unfinishedAnswer('a tall bird.'), finalWords: `${question} eating`, isKnown: false },
])('tells the brain later of an early answer only if it was heard (%#)', async ({ early, finalWords, isKnown }) => {
  const { companion, brain, press, spoken } = await companionUnderTest();
  brain.willReply(early);
  brain.answer(/./, 'fish.');
  const keys = await press();
  keys.pauseAfter(question);
  await expect.poll(() => spoken()).toContain('a tall bird.');
  keys.release(finalWords);
  await companion.turns.runUserTurn('and a pike', { kind: 'user', trigger: 'push_to_talk' });
  expect(JSON.stringify(brain.asked.at(-1)?.body).includes('a tall bird.')).toBe(isKnown);
});

// The stalled reply keeps the first turn running for as long as the test needs it, and marking it
// as acting makes it one that must not be dropped lightly.
it('lets a turn that has acted go on through a check-in, and stops it for anything else', async () => {
  const { companion, brain, press, spoken, turnsEnded } = await companionUnderTest();
  brain.willReply(fault.stall(), 'okay.');
  companion.pushToTalk.hearText(question);
  await expect.poll(() => brain.asked).toHaveLength(1);
  companion.turns.setActing(true);

  (await press()).release('Are you still there?');
  expect(spoken().join(' ')).toContain('still here, still on it.');
  expect(companion.getState().voiceState).toBe('acting');

  const keys = await press();
  keys.pauseAfter('what about the other file');
  // A pause alone does not start an early turn over one that has acted. The old turn stays in
  // place until the final words prove to be something other than a check-in.
  expect(companion.turns.hasActedThisTurn).toBe(true);
  keys.release('what about the other file');
  expect((await turnsEnded(2)).map(({ outcome }) => outcome)).toEqual(['stopped', 'answered']);
});

it('looks at the screen again when a task went on acting after the press', async () => {
  const { companion, cloud, brain, press, turnsEnded } = await companionUnderTest();
  brain.willReply(fault.stall(), 'okay.');
  companion.pushToTalk.hearText(question);
  await expect.poll(() => brain.asked).toHaveLength(1);
  companion.turns.setActing(true);

  const keys = await press();
  // Forgets the captures made up to the press, so the one counted below was taken after the
  // release.
  cloud.fake.displays.capture.mockClear();
  keys.release('no, the other file');
  await turnsEnded(2);
  expect(cloud.fake.displays.capture).toHaveBeenCalledOnce();
});

// The stop falls between key up and the final words. The late words must neither start a turn nor
// be kept as the last transcript.
it.each(['Escape', 'a sign-out'])('drops final words that come after %s', async (stop) => {
  const { companion, press } = await companionUnderTest();
  const keys = await press();
  keys.letGo();
  if (stop === 'Escape') companion.globalPushToTalkShortcutMonitor.emit('escapePressed');
  else accountService.signOut();
  keys.finish(question);
  expect(companion.getState()).toMatchObject({ voiceState: 'idle', lastTranscript: null });
});

// Memory and the front window are to be read while the user is still speaking, so that no read
// adds to the wait after key up. The counts taken at key up must therefore still hold when the
// turn has ended.
it('leaves no read for after the final words', async () => {
  const { companion, cloud, brain, press, turnsEnded } = await companionUnderTest();
  const memory = testMemoryStore();
  vi.spyOn(companion, 'memoryStore', 'get').mockReturnValue(memory);
  const recall = vi.spyOn(memory, 'recall');
  const getActiveFacts = vi.spyOn(memory, 'getActiveFacts');
  const inspector = fakeInspector();
  const frontWindow = vi.spyOn(inspector, 'frontWindow');
  cloud.fake.inspector = inspector;
  const readCounts = () => [recall, getActiveFacts, frontWindow].map(({ mock }) => mock.calls.length);
  const longQuestion = 'what is a heron doing in my garden';
  brain.willReply('fishing.');
  // Just the date is faked; real timers keep running, which the polling below depends on.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  await companion.turnMemory.nicknameFromMemory();
  // The press begins 59,900 ms after the nickname was read and the keys come up at 60,100 ms, so
  // anything kept for one minute would expire in the middle of the press.
  vi.advanceTimersByTime(59_900);

  const keys = await press();
  await expect.poll(() => frontWindow).toHaveBeenCalled();
  keys.say('what is a');
  keys.say(longQuestion);
  vi.advanceTimersByTime(200);
  keys.letGo();
  const countsAtKeyUp = readCounts();
  keys.finish(longQuestion);
  // The app name shows that the turn did use the front window read during the press, and did not
  // merely skip it.
  expect(await turnsEnded(1)).toMatchObject([{ appName: 'Mail' }]);
  expect(readCounts()).toEqual(countsAtKeyUp);
});

it('answers the wake word, a complaint and pacing words without the brain', async () => {
  const { companion, brain, spoken, turnsEnded } = await companionUnderTest();
  // Returns what was spoken before `hearText` came back. Replies from the brain arrive later and
  // are not part of it.
  const replyTo = (words: string) => {
    const before = spoken().length;
    companion.pushToTalk.hearText(words);
    return spoken().slice(before).join(' ');
  };
  // The replies take turns and begin again after the third, so the fourth call gets "yeah?" once
  // more.
  expect(['Pavu.', 'hey pablo', 'pavu?', 'pavu'].map(replyTo)).toEqual(['yeah?', "i'm here.", "what's up?", 'yeah?']);
  expect(replyTo('That was wrong.')).toContain('nothing recent to flag');
  expect(replyTo('say that again')).toBe("i haven't said anything yet.");

  brain.willReply('a bird.');
  replyTo(question);
  await turnsEnded(1);
  expect(replyTo('say that again')).toBe('a bird.');
  expect(replyTo('That’s not right!')).toBe('noted, sorry about that.');
  // The complaint is attached to the report of the turn it is about and opens no turn of its own,
  // which the single question to the brain confirms.
  expect(await turnsEnded(1)).toMatchObject([{ userText: question, userFlag: 'That’s not right!' }]);
  expect(brain.asked).toHaveLength(1);
});

// The secret passes through three routes: an early turn, the final words that replace it, and a
// follow-up. Reports and console output are searched together.
it('keeps a spoken secret out of the log and the report', async () => {
  const { brain, press, turnsEnded, companion } = await companionUnderTest();
  const log = vi.spyOn(console, 'log');
  brain.answer(/./, 'noted.');
  const keys = await press();
  keys.pauseAfter('my password is hunter2');
  keys.release('my password is hunter2 okay');
  await turnsEnded(2);
  companion.heard.handleFollowUp('my password is hunter2');

  const written = JSON.stringify([await turnsEnded(3), log.mock.calls]);
  // Proves that the words were logged at all, without which the check for the missing secret would
  // pass on an empty log.
  expect(written).toContain('Heard: my [redacted] okay');
  expect(written).not.toContain('hunter2');
});

describe('when no words come', () => {
  it.each([
    ['darwin', /^i can't hear anything. macos is blocking/],
    ['win32', /^i can't hear anything. check that/],
  ])('a silent microphone is explained as on %s', async (os, line) => {
    const { companion, cloud, spoken } = await companionUnderTest();
    Object.assign(cloud.fake, { os });
    companion.zerirDictationManager.emit('microphoneSilent');
    expect(spoken().join(' ')).toMatch(line);
  });

  // The microphone error would otherwise call for an explanation, but Escape has already ended the
  // press by the time the keys come up.
  it('Pavu says nothing of a press that was given up with Escape', async () => {
    const { companion, audio, press, spoken } = await companionUnderTest();
    const keys = await press();
    audio.emit({ type: 'microphoneError', message: 'unplugged' });
    companion.interruptions.handleEscape();
    keys.letGo();
    expect(spoken()).toEqual([]);
  });

  it('Pavu says so, but not in the place of an early answer', async () => {
    const { audio, brain, press, spoken, turnsEnded } = await companionUnderTest();
    brain.willReply('a bird.');
    const keys = await press();
    // This sound comes before the pause and so belongs to words that were recognized. The empty
    // final words then confirm the early answer, whereas the next press has the same sound and no
    // early answer, and is told that nothing was caught.
    audio.hear(0.2, 5);
    keys.pauseAfter(question);
    await turnsEnded(1);
    keys.release('');
    expect(spoken()).toEqual(['a bird.']);

    const next = await press();
    audio.hear(0.2, 5);
    next.release('');
    expect(spoken().join(' ')).toContain("i didn't catch that");
  });
});
