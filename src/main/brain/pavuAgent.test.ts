/*
 * Runs whole turns against a scripted brain and checks what is spoken, what each request carried,
 * which tools ran and what the next turn remembers. Replies given to `willReply` are used up one
 * per request, so a single turn may take several. The first group repeats its cases for each brain
 * id; later ones use the helper's default brain unless they name one.
 */
import { brainIds } from '@common/brain/brainState';
import { minuteMs } from '@common/durations';
import { draw, fault, stopWith, thinking, toolCall } from '@dev/cloud/brain/replyParts';
import { until } from '@dev/testing/eventually';
import { agentUnderTest, sampleScreen } from '@dev/testing/underTest/agentUnderTest';
import { describe, expect, it, vi } from 'vitest';
import { spokenMessageFor } from './brainErrors';
import type { ToolResult } from './tools/toolResult';
import { initialTierFor } from './turn/initialTier';

const click = toolCall('click', { ref: '#1' });
const look = toolCall('look_at_screen');
const spark = toolCall('start_background_agent', { title: 'hotels', task: 'find hotels' });
const imageCountOf = (body: unknown) => JSON.stringify(body).split('image/jpeg').length - 1;

// The word "open" does not decide by itself: as a command or a request it needs the smart tier, as
// a description of the screen or in "opening hours" the fast one.
it.each([
  ['open the calendar', 'smart'],
  ['what is open on my screen', 'fast'],
  ['what can you open for me', 'smart'],
  ['how does a jet engine work', 'smart'],
  ['the opening hours, please', 'fast'],
])('%j starts on the %s tier', (text, tier) => {
  expect(initialTierFor(text, false)).toBe(tier);
});

describe.each(brainIds)('with the %s brain', (brainId) => {
  it('acts in rounds, sending only the newest screenshot and none into the next turn', async () => {
    const { brain, agent, say, lastConversation } = await agentUnderTest(brainId);
    brain.willReply(['opening it.', click, look], look, "it's open.", 'sure.');
    expect(await say('open settings', { memoryContext: '<memory/>' })).toBe("opening it. it's open.");
    expect(agent.lastTurnStats).toMatchObject({ rounds: 3, tools: ['click', 'look_at_screen'], leadInWords: 2 });

    await say('thanks', { screenCaptures: [] });
    // The first request carries the user's own capture. The next two carry one image each although
    // each look adds another, because older ones are taken out. The last turn brings no capture,
    // and nothing is left over from the turn before.
    expect(brain.asked.map(({ body }) => imageCountOf(body))).toEqual([1, 1, 1, 0]);
    expect(lastConversation()).toEqual(['open settings', 'opening it.', "it's open.", 'thanks']);
    expect(JSON.stringify(brain.asked.at(-1)?.body)).not.toContain('<memory/>');
  });

  it('says one line for a refusal that has no words of its own', async () => {
    const { brain, say } = await agentUnderTest(brainId);
    brain.willReply(stopWith('refusal'), ['on it.', click], stopWith('refusal'), ['no.', stopWith('refusal')]);
    expect(await say('open it')).toBe("sorry, i can't help with that one.");
    expect(await say('open it')).toBe("on it. sorry, i can't help with that one.");
    expect(await say('open it')).toBe('no.');
    brain.willReply([click, stopWith('refusal')], 'hello.');
    expect(await say('open it')).toBe("sorry, i can't help with that one.");
    expect(await say('hi')).toBe('hello.');
  });

  it('takes back what it promised before a call that a refusal cut off', async () => {
    const { brain, toolkit, say } = await agentUnderTest(brainId);
    const refused = ["i'll click it.", click, stopWith('refusal')];
    brain.willReply(refused, ['let me see.', toolCall('look_at_screen')], refused);
    expect(await say('open it')).toBe("i'll click it. sorry, i can't help with that one.");
    expect(await say('open it')).toBe("let me see. i'll click it. sorry, i can't help with that one.");
    // The one call is the look of the second turn. Both clicks came in replies that ended in a
    // refusal, so neither was run.
    expect(toolkit.runTool).toHaveBeenCalledOnce();
  });

  const unreachable = /^sorry, i couldn't reach/;
  const busy = /busy right now/;
  // These replies come in the second round, after a click. For 401 and 429 the line depends on the
  // brain: the cloud one speaks of signing in or being busy, the others of the key or its rate
  // limit.
  it.each([
    ['a dropped connection', ['half a', fault.cutOff()], unreachable],
    ['a stall', ['half a', fault.stall()], unreachable],
    ['a malformed stream', [fault.malformed(), fault.endEarly()], unreachable],
    ['401', fault.status(401), brainId === 'cloud' ? /^please sign in again/ : /key was rejected/],
    ['429', fault.status(429), brainId === 'cloud' ? busy : /rate limited/],
    ['500', fault.status(500), busy],
    ['529', fault.status(529), busy],
  ])('has a line for %s, and a valid conversation after it', async (failure, reply, line) => {
    const { brain, toolkit, say, lastConversation } = await agentUnderTest(brainId);
    brain.answer(/open it/, ['on my way.', click], reply);
    if (failure === 'a stall') {
      // The next timeout that is asked for gets this signal, so the stall ends 200 ms after the
      // tool ran. The real signal has to be made before the spy takes `timeout` over. Doing this
      // inside the tool leaves the first request alone.
      toolkit.runTool.mockImplementationOnce(() => {
        const soon = AbortSignal.timeout(200);
        vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(soon);
        return { text: 'Clicked.' };
      });
    }
    expect(await say('open it').catch(spokenMessageFor)).toMatch(line);

    brain.willReply('here.');
    expect(await say('still there?')).toBe('here.');
    // The words "half a" are missing since text after a tool is held until its round ends, and
    // this round never did. The failed turn still leaves a question and an answer, so the next one
    // follows a complete pair.
    expect(lastConversation()).toEqual(['open it', 'on my way. [interrupted]', 'still there?']);
  });
});

describe('requests', () => {
  it('opens with the screen, then the context, then the words', async () => {
    const { brain, say } = await agentUnderTest();
    await say('hello', {
      screenCaptures: [sampleScreen, { ...sampleScreen, screenNumber: 3 }],
      lasso: { text: '<lasso/>' },
      deskContext: '<desk/>',
    });
    expect(brain.asked[0]?.messages[0]?.texts).toEqual([
      'screen 1: main (image dimensions: 1280x800 pixels)',
      expect.stringMatching(/^also connected but not shown: screen 3 \(1440x900\)\. call look_at_screen/),
      '<lasso/>',
      expect.stringMatching(/^now: /),
      '<desk/>',
      'hello',
    ]);
  });

  it.each([
    ['load_tools', toolCall('load_tools', { for: 'drawing' })],
    ['draw', ['sure.', draw("say('too soon')")]],
  ])('goes from lean to full when a question calls %s', async (name, reply) => {
    const { brain, agent, toolkit, say } = await agentUnderTest();
    brain.willReply(reply, draw("say('like this.')"));
    expect(await say('why is the sky blue')).toMatch(/^(sure\. )?like this\.$/);

    const offered = brain.asked.map(({ tier, toolNames }) => [
      tier,
      toolNames.includes('draw'),
      toolNames.includes('load_tools'),
    ]);
    // The first request lacks `draw`. Calling it anyway, or asking for it, brings a second request
    // on the smart tier with the full set, which no longer needs `load_tools`.
    expect(offered).toEqual([
      ['fast', false, true],
      ['smart', true, false],
    ]);
    expect(brain.asked[1]?.toolResults[0]?.text).toMatch(/one draw call, its say lines and all\.$/);
    expect(agent.lastTurnStats.tools).toContain(name);
    // Only the draw of the second reply gets this far. The first reply's call is answered with the
    // advice checked above, and its line "too soon" is not spoken.
    expect(toolkit.runTool).toHaveBeenCalledOnce();
  });

  it.each([
    ['as a rule', '1', {}, 'fast', ['load_tools']],
    ['with lean questions off', '0', {}, 'fast', ['draw', 'zoom', 'wait']],
    ['for a taught procedure', '1', { forcedTier: 'smart' }, 'smart', ['draw', 'zoom', 'wait']],
    ['in a whisper without screen', '1', { isLeanWhisper: true }, 'fast', []],
  ] as const)('a question starts with the right tier and tools %s', async (_, leanQuestions, options, tier, tools) => {
    // Must be set before the agent is built, which reads the variable once, in a field
    // initialiser.
    vi.stubEnv('PAVU_LEAN_QUESTIONS', leanQuestions);
    const { brain, say } = await agentUnderTest();
    await say('why is the sky blue', {}, options);
    expect(brain.asked[0]?.tier).toBe(tier);
    // Other tools may be offered too, but these four tell the sets apart: `load_tools` alone marks
    // the lean one, the other three the full one.
    expect(brain.asked[0]?.toolNames.filter((name) => /^(draw|zoom|wait|load_tools)$/.test(name))).toEqual(tools);
  });

  it("offers and runs a connected app's tool whatever is switched off", async () => {
    const { brain, toolkit, say } = await agentUnderTest('cloud', {
      connectedIntegrationNames: () => ['Gmail'],
      integrationsPromptAddendum: (names) => `\n\napps: ${names.join()}`,
      buildIntegrationToolSchemas: () => [
        { name: 'GMAIL_LIST', description: 'Mail', input_schema: { type: 'object' } },
      ],
      isIntegrationTool: (name) => name === 'GMAIL_LIST',
    });
    brain.willReply(toolCall('GMAIL_LIST', { unread: true }), 'two.');
    await say('any mail?', {}, { isComputerUseEnabled: false, areSparksEnabled: false });
    expect(toolkit.runIntegrationTool).toHaveBeenCalledWith('GMAIL_LIST', { unread: true });
    expect(brain.asked[1]?.toolNames.slice(-2)).toEqual(['GMAIL_LIST', 'load_tools']);
    expect(brain.asked[1]?.system).toMatch(/apps: Gmail$/);
  });

  it('leaves a turn with thinking unedited until it is over', async () => {
    const { brain, say } = await agentUnderTest();
    brain.willReply([thinking('hm'), look], [thinking('ah'), look], 'there.', 'yes.');
    await say('open it');
    await say('sure?');
    // Within the turn the images pile up, 1, 2 and 3, where a turn without thinking would keep
    // one. The next turn carries only its own capture.
    expect(brain.asked.map(({ body }) => imageCountOf(body))).toEqual([1, 2, 3, 1]);
  });

  it.each([
    ['under the lean instructions', [thinking('hm'), toolCall('load_tools', { for: 'drawing' })]],
    ['that ran out of room', [thinking('hm'), stopWith('max_tokens')]],
  ])('does not send back thinking %s', async (_, reply) => {
    const { brain, say } = await agentUnderTest('anthropic-key');
    brain.willReply(reply, 'it scatters.');
    expect(await say('why is the sky blue')).toBe('it scatters.');
  });
});

describe('how a turn ends', () => {
  it('stops after an announced hand-off, unless it failed', async () => {
    const { brain, toolkit, say } = await agentUnderTest();
    brain.answer(/hotels/, ['sending a spark.', spark], "that didn't work.");
    expect(await say('find hotels')).toBe('sending a spark.');
    toolkit.runTool.mockReturnValue({ text: 'No room.', isError: true });
    expect(await say('more hotels')).toBe("sending a spark. that didn't work.");
  });

  it('asks once for a shorter reply, then draws what it got', async () => {
    const { brain, toolkit, say } = await agentUnderTest();
    const cutOff = [toolCall('draw', '{"program":"paper()'), stopWith('max_tokens')];
    // The JSON breaks off inside the string both times. The first cut brings a new request, the
    // second does not, and what there is of the program becomes the one beat that is drawn.
    brain.willReply(cutOff, cutOff);
    await say('draw it');
    expect(brain.asked.map(({ userText }) => userText)).toEqual([
      'draw it',
      expect.stringContaining('do it again shorter'),
    ]);
    expect(toolkit.drawing.runBeat.mock.calls.map(([{ beat }]) => beat.code)).toEqual(['paper()']);
  });

  const clear = toolCall('clear_drawings');
  const twoBeats = draw("say('a cat.'); paper(); say('its tail.'); paper();");
  // Beats are drawn while the program streams in, so a clear that ran after them would wipe the
  // new drawing even if it stood first in the reply. Hence it is skipped there, and runs only when
  // it follows the draw.
  it.each([
    ['before', [clear, twoBeats], ['draw']],
    ['after', [twoBeats, clear], ['draw', 'clear_drawings']],
  ])('wipes a new drawing only when told to, with the clear %s it', async (_, reply, toolsRun) => {
    const { brain, toolkit, say } = await agentUnderTest();
    brain.willReply(reply, 'there.');
    await say('draw a cat instead');
    expect(toolkit.runTool.mock.calls.map(([{ type }]) => type)).toEqual(toolsRun);
  });

  it('gives up after twenty rounds', async () => {
    const { brain, toolkit, say } = await agentUnderTest();
    // One reply more than the limit, so that a missing stop would show as a 21st tool call. The
    // clicks carry no words: "on it." is a lead-in of Pavu's own.
    brain.willReply(...Array.from({ length: 21 }, () => click));
    expect(await say('click on')).toBe("on it. i'll stop there for now. tell me if you want me to keep going.");
    expect(toolkit.runTool).toHaveBeenCalledTimes(20);
  });
});

describe('from turn to turn', () => {
  it('stays smart for a minute after acting, and forgets after half an hour', async () => {
    const { brain, say } = await agentUnderTest();
    let now = Date.now();
    vi.spyOn(Date, 'now').mockImplementation(() => now);
    brain.answer(/./, 'okay.');
    await say('open it');
    // Both limits are tried on each side. Just under a minute still follows an action, a full
    // minute does not; exactly thirty minutes keeps the history, one millisecond more empties it.
    // The clock stands still during a turn, so these are the exact idle times.
    for (const idleMs of [minuteMs - 1, minuteMs, 30 * minuteMs, 30 * minuteMs + 1]) {
      now += idleMs;
      await say('and now?');
    }
    expect(brain.asked.map(({ tier, messages }) => `${tier} ${messages.length}`)).toEqual([
      'smart 1',
      'smart 3',
      'fast 5',
      'fast 7',
      'fast 1',
    ]);
  });

  it('remembers twelve turns', async () => {
    const { brain, say, lastConversation } = await agentUnderTest();
    brain.answer(/./, toolCall('recall', { query: 'it' }), 'okay.');
    for (let turn = 1; turn <= 14; turn++) await say(`turn ${turn}`);
    // The fourteenth request holds the twelve turns before it, 2 to 13, and its own words. The
    // tool calls add messages to each turn without shortening that memory.
    expect(lastConversation()?.[0]).toBe('turn 2');
  });

  it('lets the nickname through every other turn', async () => {
    const { brain, say } = await agentUnderTest();
    brain.answer(/./, 'nice one, sam.');
    const ask = () => say('i passed', { memoryContext: 'goes by Sam' });
    // The second turn may not use the name because the first did, so it goes with its comma. That
    // turn then counts as one without the name, which frees the third.
    expect([await ask(), await ask(), await ask()]).toEqual(['nice one, sam.', 'nice one.', 'nice one, sam.']);
  });

  it.each([
    ['the next turn', false, ['open it', 'opening. [interrupted]', 'next', 'okay.', 'last']],
    ['a reset', true, ['next', 'okay.', 'last']],
  ])('an aborted turn that unwinds after %s changes nothing', async (_, isReset, conversation) => {
    const { brain, agent, toolkit, say, lastConversation } = await agentUnderTest();
    const slowTool = Promise.withResolvers<ToolResult>();
    const controller = new AbortController();
    toolkit.runTool.mockReturnValueOnce(slowTool.promise);
    brain.willReply(['opening.', click, click], 'okay.', 'okay.');
    const aborted = say('open it', { signal: controller.signal });
    await until(() => toolkit.runTool.mock.calls.length);

    controller.abort();
    if (isReset) agent.reset();
    else await say('next');
    // The tool ends only now, when its turn is no longer the open one, so closing it adds nothing.
    // The interrupted entry was written when the next turn began; after a reset there is none.
    slowTool.resolve({ text: 'Clicked.' });
    await expect(aborted).rejects.toMatchObject({ name: 'AbortError', message: 'Turn interrupted' });
    if (isReset) await say('next');
    await say('last');
    expect(lastConversation()).toEqual(conversation);
    expect(toolkit.runTool).toHaveBeenCalledOnce();
  });
});

it('records no text that went into a secure field, however harmless it looks', async () => {
  const { brain, agent, toolkit, say } = await agentUnderTest();
  const log = vi.spyOn(console, 'log');
  toolkit.runTool.mockReturnValueOnce({ text: 'Typed.', isInputSecret: true });
  brain.willReply(toolCall('type_text', { text: 'correct horse' }), toolCall('type_text', { text: 'hello' }), 'done.');
  await say('type it');
  expect(agent.lastTurnStats.toolCalls.map(({ input }) => input)).toEqual(['[redacted]', '{"text":"hello"}']);
  expect(JSON.stringify(log.mock.calls)).not.toContain('horse');
});

it('keeps secrets out of the log and the statistics', async () => {
  const { brain, agent, say } = await agentUnderTest();
  const log = vi.spyOn(console, 'log');
  const query = `${'x'.repeat(135)}\nsk-hunter2hunter2hunter2`;
  // The secret goes three ways: as a tool's argument, in a line spoken between steps and in the
  // final answer.
  brain.willReply(toolCall('recall', { query }), ['the pin is hunter2 now.', click], 'your password is hunter2');
  await say('open it');
  // Proves that all three kinds of log line were written, so that the next check cannot pass on an
  // empty log.
  expect(JSON.stringify(log.mock.calls)).toMatch(/🧰.*Milestone.*Pavu said/);
  expect(JSON.stringify([log.mock.calls, agent.lastTurnStats])).not.toContain('hunter');
});
