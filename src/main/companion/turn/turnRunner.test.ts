/*
 * Runs whole turns through a companion whose brain, audio and cloud are scripted, and checks what
 * is spoken, what the brain was asked and how each turn is reported. Questions come in through
 * push-to-talk or straight through runUserTurn, and turnsEnded waits for the reports. The later
 * tests put a test store in place of the companion's memory, to count its reads and to see what
 * the turns make of them.
 */
import { fault, toolCall } from '@dev/cloud/brain/replyParts';
import { signIn } from '@dev/testing/signedInCloud';
import { companionUnderTest, unfinishedAnswer } from '@dev/testing/underTest/companionUnderTest';
import { testMemoryStore } from '@dev/testing/underTest/testMemory';
import { accountService } from '@main/shell/cloud/accountService';
import { setSetting } from '@main/shell/settingsStore';
import { expect, it, vi } from 'vitest';

/**
 * Leaves the companion in the middle of an answer. The poll returns only once the first sentence
 * has been spoken, so whatever a test does next interrupts real speech.
 */
async function midAnswer() {
  const test = await companionUnderTest();
  test.brain.willReply(unfinishedAnswer('a tall bird.'));
  test.companion.pushToTalk.hearText('what is a heron');
  await expect.poll(() => test.spoken()).toEqual(['a tall bird.']);
  return test;
}

it('stops a running turn for the next question, and reports each with its own words', async () => {
  const { companion, brain, spoken, turnsEnded } = await midAnswer();
  brain.willReply(unfinishedAnswer('a long fish.'));
  companion.pushToTalk.hearText('what is a pike');

  const [first] = await turnsEnded(1);
  // The stopped turn keeps its own text and its own first-word time, although the next turn has
  // already begun.
  expect(first).toMatchObject({ outcome: 'stopped', pavuText: expect.stringMatching(/^a tall bird\./) });
  expect(first?.firstWordMs).toBeDefined();
  await expect.poll(() => spoken().at(-1)).toBe('a long fish.');
  expect(companion.turns.isRunning).toBe(true);
});

it('lets no update interrupt an answer', async () => {
  const { companion, brain } = await midAnswer();
  // The update is turned down before a turn begins, so the brain has still been asked only once.
  expect(await companion.turns.runUserTurn('(a spark is done)', { kind: 'spark-update' })).toBe(false);
  expect(brain.asked).toHaveLength(1);
});

it('falls silent at Escape, and draws nothing that was waiting for its words', async () => {
  const { companion, audio, turnsEnded } = await midAnswer();
  const cue = vi.fn();
  // The cue is still waiting for its place in the speech when Escape comes, and must be dropped
  // together with the rest of the answer.
  companion.speaker.scheduleAtSpokenOffset(100, cue);
  companion.globalPushToTalkShortcutMonitor.emit('escapePressed');
  expect(audio.commands.at(-1)).toEqual({ type: 'stopSpeech' });
  expect(companion.getState()).toMatchObject({ voiceState: 'idle', captionText: '' });
  expect(cue).not.toHaveBeenCalled();
  expect(await turnsEnded(1)).toMatchObject([{ outcome: 'stopped' }]);
});

it('says what went wrong, counts nothing of the turn before, and answers the next question', async () => {
  const { companion, cloud, brain, spoken, turnsEnded } = await companionUnderTest();
  const ask = (text: string) => companion.turns.runUserTurn(text, { kind: 'user', trigger: 'push_to_talk' });
  // Three replies serve four questions. The turn about the crane fails at the screen capture,
  // before the brain is asked, so the 503 goes to the carp and the last reply to the pike.
  brain.willReply('a bird.', fault.status(503), 'a fish.');
  await ask('what is a heron');
  cloud.fake.displays.capture.mockRejectedValueOnce(new TypeError('no screen'));
  await ask('what is a crane');
  expect(spoken().join(' ')).toContain("sorry, i couldn't reach my brain just now.");
  await ask('what is a carp');
  await ask('what is a pike');
  // The second turn shows 0 rounds and not the 1 of the turn before it, because each turn starts
  // with empty figures.
  expect(await turnsEnded(4)).toMatchObject([
    { outcome: 'answered', rounds: 1 },
    { outcome: 'failed', failure: 'TypeError', rounds: 0 },
    { outcome: 'failed', failure: 'busy' },
    { outcome: 'answered', pavuText: 'a fish.' },
  ]);
});

const look = toolCall('look_at_screen');

// In each case the brain calls a tool and then says nothing more. Having only looked or searched
// counts as a failure, even after "let me check.", while a real answer or a deed is enough for the
// turn to count as answered.
it.each([
  { what: 'a wordless look', first: [look], outcome: 'failed' },
  { what: 'an announced look', first: ['let me check.', look], outcome: 'failed' },
  { what: 'a search', first: [toolCall('get_tasks', { range: 'today' })], outcome: 'failed' },
  { what: 'an answer', first: ['that is the gear icon, at the top right of the window.', look], outcome: 'answered' },
  { what: 'a deed', first: [look, toolCall('clear_drawings')], outcome: 'answered' },
])('a brain that falls silent after $what has $outcome', async ({ first, outcome }) => {
  const { companion, brain, spoken, turnsEnded } = await companionUnderTest();
  // The array is one reply, words and tool calls together; the empty string is what the brain says
  // once the tools have run.
  brain.willReply(first, '');
  companion.pushToTalk.hearText('click around and tell me what this is');
  expect(await turnsEnded(1)).toMatchObject([{ outcome }]);
  // The apology must be heard in the failed cases and in no other.
  expect(spoken().join(' ').includes('sorry')).toBe(outcome === 'failed');
});

it('tells the brain how the request came', async () => {
  const { companion, brain } = await companionUnderTest();
  const contextOf = async (trigger: 'follow_up' | 'phone', heardConfidence: number) => {
    brain.willReply('yes.');
    await companion.turns.runUserTurn('why is that', { kind: 'user', trigger, heardConfidence });
    return brain.asked.at(-1)?.context;
  };
  setSetting('speechPace', 'slower');
  // The s flag lets the dots run over line breaks, so one pattern checks that all three blocks are
  // there and in this order.
  expect(await contextOf('follow_up', 0.59)).toMatch(/<pace>.*<follow_up>.*<heard confidence="0.59">/s);
  const fromPhone = await contextOf('phone', 0.6);
  expect(fromPhone).toContain("sent from the user's phone");
  expect(fromPhone).not.toMatch(/<heard|<follow_up/);
});

it('recalls on the words so far, and does not wait for a memory that is slow', async () => {
  const { companion, brain, press, turnsEnded } = await companionUnderTest();
  const memory = testMemoryStore();
  await memory.remember({ statement: 'The favourite bird of the user is the heron' });
  vi.spyOn(companion, 'memoryStore', 'get').mockReturnValue(memory);
  const recall = vi.spyOn(memory, 'recall');
  brain.answer(/bird/, 'that one.');

  const keys = await press();
  // Two words are too few to start a recall, four start one, and the fifth starts no other.
  for (const words of ['what is', 'what is my favourite', 'what is my favourite bird']) keys.say(words);
  keys.release('What is my favourite bird?');
  await turnsEnded(1);
  // A single call shows that the recall on four words also served the finished question; otherwise
  // recallMemoryContext would have started a second one.
  expect(recall.mock.calls).toEqual([['what is my favourite']]);
  expect(brain.asked[0]?.context).toContain('is the heron');

  // This recall never settles, so the turn can end only because recallMemoryContext stops waiting.
  recall.mockReturnValue(new Promise(() => {}));
  companion.pushToTalk.hearText('which bird is that');
  await turnsEnded(2);
  expect(brain.asked[1]?.context).not.toContain('<memory>');
});

it('reads the nickname while the keys are held, once for a minute of turns, and again after a failure', async () => {
  const { companion, brain, press, turnsEnded } = await companionUnderTest();
  const memory = testMemoryStore();
  await memory.remember({ statement: 'The user likes to be called Captain' });
  vi.spyOn(companion, 'memoryStore', 'get').mockReturnValue(memory);
  // Only the first read fails; later ones reach the test store.
  const getActiveFacts = vi.spyOn(memory, 'getActiveFacts').mockRejectedValueOnce(new Error('locked'));
  brain.answer(/heron/, 'a bird.');
  expect(await companion.turnMemory.nicknameFromMemory()).toBeNull();

  for (const turnCount of [1, 2]) {
    const keys = await press();
    // One call is the failed read and the other was made by the first press, before any words were
    // released. The second press adds none, as the name is then in the cache.
    expect(getActiveFacts).toHaveBeenCalledTimes(2);
    keys.release('what is a heron');
    await turnsEnded(turnCount);
  }
  expect(getActiveFacts).toHaveBeenCalledTimes(2);
  expect(await companion.turnMemory.nicknameFromMemory()).toMatch(/captain/i);
});

it('passes nothing from one account to the next', async () => {
  const { companion, cloud, brain, spoken, turnsEnded } = await companionUnderTest();
  const robinsMemory = testMemoryStore();
  await robinsMemory.remember({ statement: 'The user likes to be called Captain' });
  const memoryStore = vi.spyOn(companion, 'memoryStore', 'get').mockReturnValue(robinsMemory);
  // Fills the nickname cache for the first user, so that the null further down proves it is not
  // handed on.
  expect(await companion.turnMemory.nicknameFromMemory()).toMatch(/captain/i);
  brain.willReply('a fish.');
  companion.pushToTalk.hearText('what is a pike');
  await turnsEnded(1);

  accountService.signOut();
  expect(companion.getState()).toMatchObject({ voiceState: 'idle', brain: { unavailableReason: 'signed-out' } });
  memoryStore.mockReturnValue(testMemoryStore());
  await signIn(cloud, cloud.accounts.addUser('Sam').id);

  expect(companion.turnReporter.recentTurnReports).toEqual([]);
  expect(await companion.turnMemory.nicknameFromMemory()).toBeNull();
  companion.pushToTalk.hearText('say that again');
  // Had the last reply outlived the sign-out, this would repeat "a fish." to the new user.
  expect(spoken().at(-1)).toBe("i haven't said anything yet.");
});
