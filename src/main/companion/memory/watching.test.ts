/*
 * Tests a demonstration from "watch this" to the saved procedure, with a scripted brain and a fake
 * input hook. A test starts by voice or through the brain's tool, scrolls so that there is
 * something to save, and ends with a closing phrase. Promises hold back the brain's reply, so that
 * things can happen while the procedure is being written down. What counts is what was said, what
 * the brain was asked, and what memory holds afterwards.
 */
import { fault, toolCall, waitFor } from '@dev/cloud/brain/replyParts';
import { eventually } from '@dev/testing/eventually';
import { signIn } from '@dev/testing/signedInCloud';
import { companionUnderTest, unfinishedAnswer } from '@dev/testing/underTest/companionUnderTest';
import { accountService } from '@main/shell/cloud/accountService';
import { expect, it, vi } from 'vitest';
import { memoryActions } from './memoryActions';

async function setUp() {
  const test = await companionUnderTest();
  const { companion, cloud, spoken } = test;
  return {
    ...test,
    hear: (text: string) => companion.pushToTalk.hearText(text),
    // Any input would do as a step; without one, a demonstration ends with nothing to save.
    scroll: () => cloud.fake.inputHook.events.emit('wheel', { direction: 'vertical', rotation: 1 }),
    hasSaid: (words: string) => eventually(() => expect(spoken().join(' ')).toContain(words)),
    // Goes through the real action, which also cancels watching, and not straight to memory.
    setMemoryEnabled: (enabled: boolean) =>
      memoryActions(companion).setMemoryEnabled({ type: 'setMemoryEnabled', enabled }),
  };
}

it('takes all that is said for narration, and writes the procedure down', async () => {
  const { companion, brain, press, hear, scroll, hasSaid, finishSpeaking } = await setUp();
  // Watched to the end of the test, to make sure that the spoken password reaches no log.
  const log = vi.spyOn(console, 'log');
  const setPaused = vi.spyOn(companion.narrationListener, 'setPaused');
  const brainIsDone = Promise.withResolvers<void>();
  brain.willReply([
    waitFor(brainIsDone.promise),
    JSON.stringify({ title: 'read on', app: 'Books', steps: '1. scroll down' }),
  ]);

  hear('watch this, this is how i read on');
  await hasSaid('show me read on');
  // The listener is paused while the companion itself speaks, or its own voice would be taken for
  // narration. It resumes when the speech ends.
  expect(setPaused).toHaveBeenLastCalledWith(true);
  finishSpeaking();
  expect(setPaused).toHaveBeenLastCalledWith(false);
  await expect
    .poll(() => companion.getState())
    .toMatchObject({ voiceState: 'watching', captionText: expect.stringContaining('watching ·') });

  // Holding the key takes the microphone over from the listener, and what is said then counts as
  // narration too: the question about a password is not answered as a question.
  const pressed = await press();
  expect(companion.narrationListener.isListening).toBe(false);
  pressed.release('what is my password? the password is hunter2');
  await expect.poll(() => companion.narrationListener.isListening).toBe(true);
  scroll();
  // The closing phrase comes through the listener this time, so both ways of speaking are covered.
  companion.narrationListener.emit('utterance', "that's it");
  expect(companion.getState()).toMatchObject({ voiceState: 'processing', captionText: 'writing it down…' });
  // Asked for while the first demonstration is still being written down. The single question
  // expected below shows that this starts no second one.
  hear('watch this');
  brainIsDone.resolve();
  await hasSaid("i'll call that read on");

  // The words around the password are kept and only the part that gives it away is replaced,
  // before the brain is asked.
  expect(brain.asked).toMatchObject([
    { tier: 'smart', context: expect.stringContaining('the user said: "what is my password? the [redacted]"') },
  ]);
  expect(JSON.stringify(log.mock.calls)).not.toContain('hunter2');
  // The saved steps carry a first line that marks them as taught by the user, followed by what the
  // brain wrote.
  expect(await companion.memory.activeMemoryStore.getOverview()).toMatchObject({
    procedures: [
      { title: 'read on', appName: 'Books', steps: expect.stringMatching(/^taught by the user.*\n1\. scroll down$/) },
    ],
  });
  // The confirmation does not wait for the moment.
  await expect
    .poll(async () => (await companion.memory.activeMemoryStore.getOverview()).episodes)
    .toMatchObject([{ userText: 'watch this: read on', toolsUsed: ['start_watching'] }]);
  expect(companion.narrationListener.isListening).toBe(false);
});

it('answers a question while it writes down, and slips the confirmation into that answer', async () => {
  const { companion, brain, press, hear, scroll, hasSaid } = await setUp();
  const brainIsDone = Promise.withResolvers<void>();
  const procedure = JSON.stringify({ title: 'read on', steps: '1. scroll down' });
  // The second reply is left unfinished, so the answer is still being spoken when the confirmation
  // is ready.
  brain.willReply([waitFor(brainIsDone.promise), procedure], unfinishedAnswer('it is noon.'));
  hear('watch this');
  scroll();
  hear("that's it");
  // The brain must have been asked for the procedure first, since the replies are handed out in
  // order and the question would otherwise take the wrong one.
  await expect.poll(() => brain.asked).toHaveLength(1);

  (await press()).release('what time is it');
  await hasSaid('it is noon.');
  brainIsDone.resolve();
  await hasSaid("i'll call that read on");
  // Both stand in one text, with the answer first, so the confirmation has not cut it off.
  expect(companion.speaker.lastSaid).toMatch(/^it is noon\..*read on/);
});

it('says so when nothing was done, when it was told to forget, and when the brain fails', async () => {
  const { brain, hear, scroll, hasSaid } = await setUp();
  // Talk without a single input gives nothing to write down.
  hear('watch this, i only talk');
  hear('all done');
  await hasSaid('nothing to save');

  hear('watch this');
  scroll();
  hear('never mind');
  await hasSaid('okay, forgotten.');
  // Neither of the first two attempts has cost a question to the brain.
  expect(brain.asked).toEqual([]);

  brain.willReply(fault.status(400, 'invalid_request_error', 'No'));
  hear('watch this');
  scroll();
  hear('all done');
  await hasSaid("couldn't write it down");
});

it("lets the brain's tool start it, and ends without a word when memory is paused or the user signs out", async () => {
  const { companion, cloud, brain, hear, hasSaid, spoken, turnsEnded, setMemoryEnabled } = await setUp();
  // The wheel listener on the input hook is there only while a demonstration is recorded, so it
  // serves as the sign of one.
  const isRecordingKeys = () => cloud.fake.inputHook.events.listenerCount('wheel') > 0;
  brain.answer(/learn/, ['ready when you are.', toolCall('start_watching', { title: 'expenses' })]);
  hear('learn my expenses');
  await turnsEnded(1);
  expect(isRecordingKeys()).toBe(true);
  // A second start is refused with an error that the brain can read, and the running demonstration
  // goes on.
  expect(companion.watching.startWatching(null)).toMatchObject({
    isError: true,
    text: expect.stringContaining('already watching'),
  });

  setMemoryEnabled(false);
  expect(isRecordingKeys()).toBe(false);
  // The spoken list still holds only the first answer, so pausing memory ended the demonstration
  // in silence.
  expect(spoken()).toEqual(['ready when you are.']);
  hear('watch this');
  await hasSaid('turn memory back on first');

  setMemoryEnabled(true);
  hear('watch this');
  expect(isRecordingKeys()).toBe(true);
  accountService.signOut();
  expect(isRecordingKeys()).toBe(false);
  expect(companion.narrationListener.isListening).toBe(false);
});

// The brain's reply is held back across the change of user, so it arrives when the active memory
// already belongs to someone else.
it("does not save one user's demonstration to the memory of the next", async () => {
  const { companion, cloud, brain, hear, scroll } = await setUp();
  const brainIsDone = Promise.withResolvers<void>();
  brain.willReply([waitFor(brainIsDone.promise), JSON.stringify({ title: 'read on', steps: '1. scroll down' })]);
  hear('watch this');
  scroll();
  hear('all done');
  await expect.poll(() => brain.asked).toHaveLength(1);

  accountService.signOut();
  await signIn(cloud, cloud.accounts.addUser('Sam').id);
  brainIsDone.resolve();

  // Waits until watching is done with the late reply; looking at the store sooner could pass
  // before a wrong save had happened.
  await expect.poll(() => companion.watching.watchingPhase).toBe('idle');
  expect(await companion.memory.activeMemoryStore.getProcedures(5)).not.toContainEqual(
    expect.objectContaining({ title: 'read on' }),
  );
});
