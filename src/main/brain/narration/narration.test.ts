/*
 * Plays scripted brain replies through a whole turn and compares everything spoken with one
 * expected string. The opening table is the exception: it calls `milestoneLineIn` directly. In the
 * other tables each outer entry is one brain reply, and a nested array is one reply made of
 * several parts, such as text followed by a tool call. The drawing and silence tests also look at
 * the toolkit's mocks, to see which beats ran and what had been said before them.
 */
import { draw, toolCall, waitFor } from '@dev/cloud/brain/replyParts';
import { agentUnderTest } from '@dev/testing/underTest/agentUnderTest';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { milestoneLineIn } from './narrationRules';

const click = toolCall('click', { ref: '#1' });
/**
 * `paper()` stands before the first say call, so the program opens with a beat that has no line.
 * That makes three beats: 0 is silent, 1 says "first line." and 2 says "second.".
 */
const program = "paper()\nsay('first line.')\nbox()\nsay('second.')\ncircle()";
const look = toolCall('look_at_screen');
const point = toolCall('point_at', { ref: '#1', label: 'due date' });
const addTask = toolCall('add_task', { title: 'pay it' });
const answer = "it seems to be due on march third, so i'll remind you on the second at nine.";
/**
 * Twelve sentences of five words, 60 words in all. The trim drops the last space, so that expected
 * strings can be joined to it exactly.
 */
const longText = 'it goes on and on. '.repeat(12).trim();

// Covers each way to lose a milestone: talk about the work, also with a curly apostrophe, and
// length, where thirteen words is one over the limit of twelve. Chinese and Hindi rows check that
// sentences are split and counted without relying on Latin full stops or spaces.
it.each([
  ['Opening your settings now. Then the rest.', 'Opening your settings now.'],
  [' found it ', 'found it.'],
  ['Let me click the gear icon.', null],
  ['Now I’ll click the gear icon.', null],
  ['Let’s see what changed.', null],
  ['Okay, so that worked.', null],
  ['one two three four five six seven eight nine ten eleven twelve thirteen.', null],
  ['找到了。接下来我再截一张图看看。', '找到了。'],
  ['मिल गया। अब आगे देखती हूँ।', 'मिल गया।'],
  ['我先截一张图看看设置窗口有没有打开然后再试着点一下右上角的齿轮图标。', null],
])('the milestone in %j is %j', (text, line) => {
  expect(milestoneLineIn(text)).toBe(line);
});

// Each row gives a name, the replies in order and the whole speech. Where text comes before a
// drawing that speaks, only a short reaction or piece of news survives, because the drawing brings
// its own lines. Without such a drawing, the same long reasoning is spoken in full.
it.each([
  ['a reaction before a drawing', [['sure, here goes.', draw(program)]], 'sure, here goes. first line. second.'],
  ['a preamble before a drawing', [['i will now draw you a picture.', draw(program)]], 'first line. second.'],
  ['long reasoning before a drawing', [[`let me check. ${longText}`, draw(program)]], 'first line. second.'],
  ['long reasoning alone', [`let me check. ${longText}`], `let me check. ${longText}`],
  [
    'talk between steps',
    [click, ['let me look again.', click], ['found it. more', click], 'done.'],
    'on it. found it. done.',
  ],
  [
    'an answer that comes with its filing',
    [
      toolCall('recall', { query: 'it' }),
      ['it seems to be in may. you booked it.', toolCall('file_in_place', { place: 'trip' })],
    ],
    'it seems to be in may. you booked it.',
  ],
  ['an answer that comes with a hand-off', [look, [answer, addTask]], `let me look. ${answer}`],
  [
    'an answer that comes with a hand-off and a note',
    [look, [answer, addTask, toolCall('file_in_place', { place: 'bills' })], ''],
    `let me look. ${answer}`,
  ],
  [
    'an answer that comes with pointing',
    [look, [`found it. ${answer}`, point], ''],
    `let me look. found it. ${answer}`,
  ],
  ['an answer that comes after pointing', [look, [answer, point], 'there.'], 'let me look. there.'],
  ['talk before a last click', [look, ['let me click it.', click], ''], 'let me look.'],
  ['an answer that comes with a wordless drawing', [look, [answer, draw('ring(1)')]], `let me look. ${answer}`],
  [
    'news and talk before a drawing that speaks',
    [look, ['found it. i will draw it for you now.', draw(program)]],
    'let me look. found it. first line. second.',
  ],
  ['a wordless hand-off', [addTask, "it's on your list."], "on it. it's on your list."],
  ['a wordless hand-off after a look', [['checking.', look], addTask, 'added.'], 'checking. added.'],
  ['a Chinese preamble before a drawing', [['我现在给你画一张图来说明这件事。', draw(program)]], 'first line. second.'],
  ['a quiet tool', [toolCall('recall', { query: 'it' }), 'in may.'], 'in may.'],
  ['a silent look', [look, 'there.'], 'let me look. there.'],
  ['one word before a drawing', [['sure.', draw(program)]], 'sure. first line. second.'],
])('%s', async (_, replies, spoken) => {
  const { brain, say } = await agentUnderTest();
  brain.answer(/./, ...replies);
  expect(await say('show me')).toBe(spoken);
  // The same agent takes a second turn, so its lead-in counter has moved from 0 to 1 and picks the
  // other line of the pair: "on it." becomes "sure, one sec.". Rows without a lead-in must sound
  // the same both times, and passing a nickname must change nothing.
  expect(await say('show me', { nickname: 'Sam' })).toBe(
    spoken.replace('on it.', 'sure, one sec.').replace('let me look.', 'one sec, looking.'),
  );
});

it('speaks a long answer before the response is over', async () => {
  const { brain, say } = await agentUnderTest();
  // The reply waits for this promise, which the first text delta resolves. If speech were held
  // back until the response ended, neither side could go on and the test would time out.
  const firstWords = Promise.withResolvers<string>();
  brain.willReply([longText, waitFor(firstWords.promise), ' the end.']);
  expect(await say('tell me', { onTextDelta: firstWords.resolve })).toBe(`${longText} the end.`);
});

describe('drawing', () => {
  it.each(['cloud', 'openai-key'] as const)('times each beat of %s to its line, call by call', async (brainId) => {
    const { brain, agent, toolkit, say } = await agentUnderTest(brainId);
    // Both draw calls come in a single reply, so the turn must take one round while each call
    // still begins a drawing under its own key.
    brain.willReply([draw(program), draw("say('third.')\nsay('last.')")]);
    const spoken = 'first line. second. third. last.';
    expect(await say('draw it')).toBe(spoken);
    expect(toolkit.beginDrawing.mock.calls.map(([{ callKey }]) => callKey)).toEqual(['q_1-0-0', 'q_1-0-1']);
    expect(agent.lastTurnStats.rounds).toBe(1);

    const runs = toolkit.drawing.runBeat.mock.calls.map(([run]) => run).filter(({ beat }) => beat.say);
    // Cutting the full speech at a beat's offset gives what had been heard when it ran. The
    // offsets here come to 0, 11, 19 and 26: each beat starts right after the line before it,
    // ahead of the joining space.
    const heardBefore = runs.map(({ atSpokenOffset }) => spoken.slice(0, atSpokenOffset));
    expect(heardBefore).toEqual(['', 'first line.', 'first line. second.', 'first line. second. third.']);
  });

  it('goes on speaking when a beat cannot be drawn', async () => {
    const { brain, toolkit, say } = await agentUnderTest();
    const fail = () => {
      throw new Error('No screen.');
    };
    toolkit.beginDrawing.mockImplementationOnce(fail);
    // Each mock fails once. The failed `beginDrawing` keeps beat 0 from reaching `runBeat`, beat 1
    // then fails inside it, and beat 2 runs. Both lines must be spoken all the same.
    toolkit.drawing.runBeat.mockImplementationOnce(fail);
    brain.willReply(draw(program));
    expect(await say('draw it')).toBe('first line. second.');
    expect(toolkit.drawing.runBeat.mock.calls.map(([{ beat }]) => beat.index)).toEqual([1, 2]);
  });
});

it.each([
  [false, 'on it. still on it. still going. done.'],
  [true, 'done.'],
])('fills long silences while acting, except over a consent card (silent: %s)', async (isSilent, spoken) => {
  const { brain, toolkit, say } = await agentUnderTest();
  // `Date` has to be faked together with the timers, because the silence is measured with
  // `Date.now()` on a repeating tick. `shouldAdvanceTime` keeps the fake clock moving with the
  // real one, so the rest of the turn doesn't stall.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearTimeout', 'setTimeout', 'Date'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  toolkit.runTool.mockImplementation(() => {
    toolkit.isWaitingForUser = true;
    // These 40 seconds pass with the user being asked, so they must add no line. In the 14 seconds
    // that follow, the first tick finds the silence already too long and speaks, and the second
    // line comes 12 seconds later. A third would need more time.
    vi.advanceTimersByTime(40_000);
    toolkit.isWaitingForUser = false;
    vi.advanceTimersByTime(14_000);
    return { text: 'Clicked.' };
  });
  brain.willReply(click, 'done.');
  expect(await say('click it', { isSilent })).toBe(spoken);
});
