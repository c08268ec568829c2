/*
 * Checks that words reach the voice early: before a tool runs, before a drawing's code is complete
 * and while an answer is still being written. A known nickname is set each time, and the spoken
 * lines are compared with what the brain wrote.
 */
import { draw, fault, toolCall } from '@dev/cloud/brain/replyParts';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { expect, it, vi } from 'vitest';

// The rows cover no words at all, which get a stock line, a number spelled out, a line without an
// end mark that closes on the nickname, and Chinese punctuation.
it.each([
  ['', 'on it.'],
  ['turning it up to 50.', 'turning it up to fifty.'],
  ['sure thing, sam', 'sure thing, sam'],
  ['发送前我会先问你。', '发送前我会先问你。'],
])('gives %j to the voice before the tool runs', async (words, line) => {
  const { companion, brain, spoken, turnsEnded } = await companionUnderTest();
  vi.spyOn(companion.turnMemory, 'nicknameForTurn').mockResolvedValue('Sam');
  // The fake tool returns what has been spoken at the moment it runs, so its result shows the
  // order of voice and tool.
  const runTool = vi.spyOn(companion.toolkit, 'runTool').mockImplementation(async () => ({ text: spoken().join('|') }));
  brain.willReply([words, toolCall('press_keys', { keys: ['up'] })], 'done.');
  companion.pushToTalk.hearText('press up');
  await turnsEnded(1);
  expect(await runTool.mock.results[0]?.value).toEqual({ text: line });
  expect(spoken()).toEqual([line, 'done.']);
});

it('gives each line of a drawing to the voice before its code has come, with a nickname known', async () => {
  const { companion, brain, spoken } = await companionUnderTest();
  vi.spyOn(companion.turnMemory, 'nicknameForTurn').mockResolvedValue('Sam');
  // The reply stalls after the second line, so neither line can have waited for the end of the
  // drawing.
  brain.willReply(['sure.', draw("say('first the sun.')\npaper()\nsay('then 2')\n"), fault.stall()]);
  companion.pushToTalk.hearText('draw the sky');
  await expect.poll(spoken).toEqual(['sure.', 'first the sun.', 'then two']);
});

it('starts on a Chinese answer while it is being written, with a nickname known', async () => {
  const { companion, brain, spoken } = await companionUnderTest();
  vi.spyOn(companion.turnMemory, 'nicknameForTurn').mockResolvedValue('Sam');
  // One finished sentence is followed by 56 characters with no end mark. Just the finished one may
  // be spoken.
  brain.willReply([`苍鹭是一种高大的水鸟。${'它站在浅水里等鱼'.repeat(7)}`, fault.stall()]);
  companion.pushToTalk.hearText('苍鹭是什么');
  await expect.poll(spoken).toEqual(['苍鹭是一种高大的水鸟。']);
});
