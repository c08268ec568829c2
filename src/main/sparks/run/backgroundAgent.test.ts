/*
 * Runs whole sparks against a brain whose replies are scripted. `willReply` queues one reply for
 * each request, and the queue runs on through stops, resumes and follow-ups, so `brain.asked[n]`
 * is request n + 1 of the test, not of one run. `until` waits for a status and gives the detail,
 * whose timeline is then checked. Where a message must land in the middle of a request, the reply
 * is held by a promise: wait with `untilAsked`, send the message, then release the reply.
 */
import { existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { minuteMs } from '@common/durations';
import type { AgentDetail } from '@common/sparks/agentDetail';
import { defaultAgentPermissions } from '@common/sparks/agentSettings';
import { fault, type ReplyPart, stopWith, toolCall, waitFor } from '@dev/cloud/brain/replyParts';
import { lacks } from '@dev/testing/machineNeeds';
import { sparksUnderTest } from '@dev/testing/underTest/sparksUnderTest';
import { placeToolSchemas } from '@main/brain/tools/placeToolSchemas';
import { describe, expect, onTestFinished, test, vi } from 'vitest';

/**
 * Tests that call `finish()` without a summary look for this default text in the timeline, so the
 * two must change together.
 */
const finish = (summary = 'I found 3 desks.') => toolCall('finish', { summary });
const ask = (question = 'Which size?') => toolCall('ask_user', { question });
const block = (fields: Record<string, unknown>): ReplyPart => ({ type: 'block', block: fields });
const kindsOf = ({ timeline }: AgentDetail) => timeline.map(({ kind }) => kind);

test('a spark names itself, writes a file, asks, is answered and finishes', async () => {
  const { brain, spawn, until, manager, host } = await sparksUnderTest();
  // Three replies make three requests. The second holds three calls that run in order, and the
  // question keeps the run inside that step until the answer comes.
  brain.willReply(
    ['I will compare desks.', toolCall('report_progress', { step: 'Comparing desks', role: 'the Desk Scout' })],
    [
      toolCall('report_progress', { step: 'Writing', role: 'Other' }),
      toolCall('write_file', { path: 'a.md', content: 'hi' }),
      ask(),
    ],
    finish(),
  );
  const id = spawn();
  expect(await until(id, 'needs_you')).toMatchObject({
    pendingQuestion: 'Which size?',
    summary: { currentStep: 'Waiting for you' },
  });
  expect(manager.sendMessage(id, ' 120 cm ')).toBe(true);

  const detail = await until(id, 'done');
  // The first reported role is tidied and kept; the later 'Other' does not replace it. Settling
  // clears the current step and sets the unseen mark.
  expect(detail.summary).toMatchObject({ role: 'Desk scout', currentStep: null, hasUnseenUpdate: true });
  // A reply's text is added before its calls are run, so the assistant item comes ahead of the
  // progress that was reported in the same reply.
  expect(detail.timeline).toMatchObject([
    { kind: 'task' },
    { kind: 'assistant', text: 'I will compare desks.' },
    { kind: 'progress' },
    { kind: 'progress' },
    { kind: 'step', title: 'Wrote a.md', state: 'ok' },
    { kind: 'question', answer: '120 cm' },
    { kind: 'summary', text: 'I found 3 desks.' },
  ]);
  expect(detail).toMatchObject({ artifacts: [{ relativePath: 'a.md' }], usage: { requestCount: 3 } });
  expect(brain.asked[2]).toMatchObject({ tier: 'smart', purpose: 'agent', turnId: id });
  // Results are appended in the order of the calls, so the answer to the question, the last call
  // of the second reply, is the last result in the third request.
  expect(brain.asked[2]?.toolResults.at(-1)?.text).toBe('The user replied: 120 cm');
  expect(host.announceSpark.mock.calls).toEqual([
    [id, 'question'],
    [id, 'done'],
  ]);
});

test('one word of the user confirms one command, and only once the brain has read it', async ({ skip }) => {
  skip(...lacks('bubblewrap'));
  const { brain, spawn, until, manager } = await sparksUnderTest();
  // Each call claims the user's consent, so what sets them apart is only when they come in
  // relation to the answer.
  const remove = (name: string) => toolCall('run_command', { command: `rm ${name}`, user_confirmed: true });
  const harmless = toolCall('run_command', { command: 'true', user_confirmed: true });
  // 'unasked' comes before any answer, and 'unread' was written in the same reply as the question,
  // before the brain could see the yes. In the next reply the harmless command needs no yes and
  // leaves it unspent, 'agreed' uses it up, and 'extra' finds none left.
  brain.willReply(
    [remove('unasked'), ask(), remove('unread')],
    [harmless, remove('agreed'), remove('extra')],
    finish(),
  );
  const id = spawn();
  const { workspacePath } = await until(id, 'needs_you');
  const names = ['unasked', 'unread', 'agreed', 'extra'];
  // The files are made while the question is open, when the call for 'unasked' has already been
  // dealt with. That file would survive in any case, so the refusal is checked by its result text
  // below.
  for (const name of names) writeFileSync(join(workspacePath, name), '');

  manager.sendMessage(id, 'yes');
  await until(id, 'done');
  expect(names.filter((name) => !existsSync(join(workspacePath, name)))).toEqual(['agreed']);
  expect(brain.asked[1]?.toolResults[0]?.text).toMatch(/^Not run: this command deletes files\./);
});

describe('a command that needs a yes', () => {
  const remove = toolCall('run_command', { command: 'rm -r build', user_confirmed: true });
  // Gives one boolean for each command step and nothing for other items, so an expected `[false]`
  // also proves that the command was reached, and just once.
  const wasLetThrough = ({ timeline }: AgentDetail) =>
    timeline.flatMap((item) =>
      item.kind === 'step' && item.stepKind === 'command' ? !item.title.startsWith('Needs your yes') : [],
    );

  // Each row holds the replies, then the answers in order. In the second row the answer is read by
  // request 2, but the command comes only with request 3. In the last, the command was written
  // after 'oak' was read, yet 'no' is given before it gets its turn. No row scripts a finish, so
  // the run ends on the brain's unscripted reply.
  test.each<[string, ReplyPart[][], string[]]>([
    ['after a no', [[ask()], [remove]], ['No']],
    ['a step later than the answer', [[ask()], [toolCall('list_files')], [remove]], ['oak']],
    ['after a no among the answers', [[ask(), ask()], [remove]], ['No, keep them.', 'oak']],
    ['on the answer before the last', [[ask()], [ask(), remove]], ['oak', 'no']],
  ])('is not run %s', async (_, replies, answers) => {
    const { brain, spawn, until, manager } = await sparksUnderTest();
    brain.willReply(...replies);
    const id = spawn();
    for (const answer of answers) {
      await until(id, 'needs_you');
      manager.sendMessage(id, answer);
      // Lets the run move on from the answered question; otherwise the next `until` could match
      // the 'needs_you' that is already dealt with.
      await new Promise(setImmediate);
    }
    expect(wasLetThrough(await until(id, 'done'))).toEqual([false]);
  });

  test('is not run on steering, on a follow-up, or on a yes that was taken back', async () => {
    const { brain, spawn, until, untilAsked, manager } = await sparksUnderTest();
    const [first, second] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
    // Requests 1 to 3 belong to the first run, 4 and 5 to the follow-up. The command is tried in
    // requests 2, 4 and 5, which gives the three `false` values at the end.
    brain.willReply(
      [waitFor(first.promise), 'Hm.'],
      remove,
      finish(),
      [remove, ask()],
      [waitFor(second.promise), remove],
    );
    const id = spawn();
    await untilAsked(1);
    // No question is open here, so this yes is steering and confirms nothing. It also keeps 'Hm.'
    // from ending the run, which is how request 2 comes about.
    manager.sendMessage(id, 'yes, oak too');
    first.resolve();
    await until(id, 'done');

    manager.sendMessage(id, 'add prices in euros');
    await until(id, 'needs_you');
    manager.sendMessage(id, 'yes');
    await untilAsked(5);
    // Request 5 has already carried the yes to the brain, but its reply is still held, so this
    // message arrives before the command is tried and takes the yes back.
    manager.sendMessage(id, 'wait, not those');
    second.resolve();
    expect(wasLetThrough(await until(id, 'done'))).toEqual([false, false, false]);
  });

  test.each([
    ['Go ahead', true],
    ['no', false],
  ])('follows the answer %j that resumes the spark', async (answer, isRun) => {
    const sparks = await sparksUnderTest();
    sparks.brain.willReply(ask(), remove);
    const id = sparks.spawn();
    await sparks.until(id, 'needs_you');
    // The question outlives the restart, and its answer starts a new run instead of waking a
    // waiting one. It must count just as it would have in the old run.
    await sparks.restart();
    sparks.manager.sendMessage(id, answer);
    expect(wasLetThrough(await sparks.until(id, 'done'))).toEqual([isRun]);
  });
});

test('neither a call nor its command is logged with a secret', async () => {
  const { brain, spawn, until } = await sparksUnderTest();
  const log = vi.spyOn(console, 'log');
  brain.willReply(toolCall('run_command', { command: `sudo login sk-${'a'.repeat(30)}` }), finish());
  await until(spawn(), 'done');
  const lines = log.mock.calls.map(String).filter((line) => line.includes('sudo login'));
  // The exact list also fails if a third line mentions the command, so a new log line has to be
  // considered here.
  expect(lines).toEqual([expect.stringMatching(/^🧰.*\[redacted]/), expect.stringMatching(/^🛑.*\[redacted]/)]);
});

describe('steering', () => {
  // Both endings go through `finishTask`, which gives null while steering waits, so the run asks
  // once more.
  test.each([
    ['a final answer', 'That is all.'],
    ['a call of finish', finish()],
  ])('that arrives during %s is still read', async (_, lastStep) => {
    const { brain, spawn, until, untilAsked, manager } = await sparksUnderTest();
    const held = Promise.withResolvers<void>();
    brain.willReply([waitFor(held.promise), lastStep], finish('I added oak.'));
    const id = spawn();
    await untilAsked(1);
    manager.sendMessage(id, 'oak too');
    held.resolve();

    // Exactly one summary: the first attempt to finish returns before its summary is written.
    expect((await until(id, 'done')).timeline.filter(({ kind }) => kind === 'summary')).toMatchObject([
      { text: 'I added oak.' },
    ]);
    expect(brain.asked[1]?.messages.at(-1)?.texts).toEqual(['message from the user while you work: oak too']);
  });

  test('that a stop overtakes is read by the next run, and none is taken from then on', async () => {
    const { brain, spawn, until, untilAsked, manager } = await sparksUnderTest();
    // The stalled request stays open until the stop aborts it, so the steering cannot have been
    // read by this run.
    brain.willReply(fault.stall(), finish());
    const id = spawn();
    await untilAsked(1);
    manager.sendMessage(id, 'oak too');
    manager.stop(id);
    // The stop has aborted the signal, and from then on a message is turned down instead of being
    // lost with the ending run.
    expect(manager.sendMessage(id, 'too late')).toBe(false);
    expect((await until(id, 'stopped')).timeline.at(-1)).toMatchObject({ text: 'Stopped by you.', tone: 'warning' });

    manager.resume(id);
    await until(id, 'done');
    // The ending run saves unread steering into the conversation, which is why it stands before
    // the note about the stop.
    expect(brain.asked[1]?.messages.at(-1)?.texts.slice(-2)).toEqual([
      'message from the user while you work: oak too',
      '(you were stopped partway. pick up where you left off and finish the task.)',
    ]);
  });
});

test("the service's searches and fetches become steps, and a paused turn is sent again unchanged", async () => {
  const { brain, spawn, until } = await sparksUnderTest();
  const use = (id: string, name: string, input: object) => block({ type: 'server_tool_use', id, name, input });
  const hits = Array.from({ length: 12 }, (_, index) => ({ url: `https://a.example/${index}` }));
  brain.willReply(
    [
      use('s1', 'web_search', { query: 'desks' }),
      block({ type: 'web_search_tool_result', tool_use_id: 's1', content: hits }),
      use('s2', 'web_fetch', { url: 'https://www.a.example/1' }),
      block({ type: 'web_fetch_tool_result', tool_use_id: 's2', content: {} }),
      use('s3', 'web_search', { query: 'more' }),
      block({ type: 'web_search_tool_result', tool_use_id: 's3', content: { error_code: 'max_uses_exceeded' } }),
      stopWith('pause_turn'),
    ],
    [],
  );
  const { timeline } = await until(spawn(), 'done');
  // The title counts all 12 hits, while the detail ends at index 9, the tenth. The hits have no
  // title, hence 'Untitled'. The summary is 'Done.' because no reply held any text to fall back
  // on.
  expect(timeline.slice(1)).toMatchObject([
    { title: 'Searched "desks" · 12 results', detail: expect.stringMatching(/^Untitled\n.*\/9$/s) },
    { title: 'Read a.example', stepKind: 'web_fetch' },
    { title: 'Search failed (max uses exceeded)', detail: 'more', state: 'error' },
    { kind: 'summary', text: 'Done.' },
  ]);
  // After a pause nothing is added for the user, so the second request ends with the assistant's
  // own unfinished turn.
  expect(brain.asked[1]?.messages.map(({ role }) => role)).toEqual(['user', 'assistant']);
  expect(JSON.stringify(brain.asked[0]?.body)).toContain('web_search_20250305');
});

describe('a search that the service has not answered yet', () => {
  const search = block({ type: 'server_tool_use', id: 's1', name: 'web_search', input: { query: 'desks' } });
  const found = block({ type: 'web_search_tool_result', tool_use_id: 's1', content: [] });

  test('becomes a step only with its result, however late that comes', async () => {
    const { brain, spawn, until } = await sparksUnderTest();
    const fetch = block({ type: 'server_tool_use', id: 's2', name: 'web_fetch', input: { url: 'https://a.example' } });
    const failed = block({ type: 'web_fetch_tool_result', tool_use_id: 's2', content: { error_code: 'unavailable' } });
    // The fetch is answered one request late, and so is the search. The file listing therefore
    // comes before the search in the timeline, although it was called after it.
    brain.willReply([fetch, stopWith('pause_turn')], [failed, search, toolCall('list_files')], [found, 'None.']);
    const { timeline } = await until(spawn(), 'done');
    expect(timeline.filter(({ kind }) => kind === 'step')).toMatchObject([
      { title: 'Fetch failed (unavailable)', detail: 'https://a.example', state: 'error' },
      { title: 'Listed workspace files' },
      { title: 'Searched "desks" · 0 results', state: 'ok' },
    ]);
  });

  test('holds steering back until it is answered', async () => {
    const { brain, spawn, until, untilAsked, manager } = await sparksUnderTest();
    const held = Promise.withResolvers<void>();
    // An open search beside a tool call leaves the service in mid-turn, so request 2 carries only
    // the tool result. The steering goes out with request 3, once the search has its result.
    brain.willReply([waitFor(held.promise), search, toolCall('list_files')], [found, 'None.'], finish());
    const id = spawn();
    await untilAsked(1);
    manager.sendMessage(id, 'oak too');
    held.resolve();

    await until(id, 'done');
    expect(brain.asked.slice(1).map(({ messages }) => messages.at(-1)?.texts)).toEqual([
      [],
      ['message from the user while you work: oak too'],
    ]);
  });

  test.each([
    ['ran out of room', 'max_tokens'],
    ['paused and was then stopped', 'pause_turn'],
  ] as const)('is left out of a turn that %s', async (_, stopReason) => {
    const { brain, spawn, until, untilAsked, manager } = await sparksUnderTest();
    brain.willReply(['Looking.', search, stopWith(stopReason)], fault.stall(), finish());
    const id = spawn();
    await untilAsked(2);
    manager.stop(id);
    await until(id, 'stopped');
    manager.resume(id);

    await until(id, 'done');
    // Running out of room drops the open search at once, so request 2 is already without it. A
    // pause keeps it for request 2, and it is gone only after the stop and resume, in request 3.
    const hasSearch = brain.asked.map(({ body }) => JSON.stringify(body).includes('server_tool_use'));
    expect(hasSearch).toEqual([false, stopReason === 'pause_turn', false]);
  });
});

test('a response that ran out of room keeps its text and loses its calls', async () => {
  const { brain, spawn, until } = await sparksUnderTest();
  brain.willReply(['Half.', toolCall('write_file', { path: 'a', content: '' }), stopWith('max_tokens')], 'Whole.');
  // There is no step item, as the cut-off call to write a file is never run. 'Whole.' appears
  // twice: as the assistant's text and, without a call of `finish`, as the summary.
  expect(kindsOf(await until(spawn(), 'done'))).toEqual(['task', 'assistant', 'assistant', 'summary']);
  expect(brain.asked[1]?.userText).toBe('(you ran out of room in that message. continue, in smaller pieces.)');
});

test.each([
  [['No.', stopWith('refusal')], /^The brain declined/],
  [fault.status(500), /^The brain could not be reached\. Resume to try again\.$/],
])('a refusal or a failing brain is a failure, not a result (%#)', async (reply, detail) => {
  const { brain, spawn, until, host } = await sparksUnderTest();
  brain.willReply(reply);
  const { timeline } = await until(spawn(), 'failed');
  expect(timeline.at(-1)).toMatchObject({ kind: 'notice', tone: 'error', text: expect.stringMatching(detail) });
  expect(host.announceSpark).not.toHaveBeenCalled();
});

test('a response that breaks off for an unknown reason is a failure that can be resumed, unless it finished', async () => {
  const { brain, spawn, until, manager } = await sparksUnderTest();
  // The first reply has no calls, so its text stays but does not become a summary. The second
  // broke off in the same way, but counts as whole because it contains `finish`.
  brain.willReply(['The best desk is', stopWith('unknown')], [finish(), stopWith('unknown')]);
  const id = spawn();
  expect(kindsOf(await until(id, 'failed'))).toEqual(['task', 'assistant', 'notice']);

  manager.resume(id);
  expect((await until(id, 'done')).timeline.at(-1)).toMatchObject({ kind: 'summary', text: 'I found 3 desks.' });
});

test('a run ends after 80 steps', async () => {
  const { brain, spawn, until } = await sparksUnderTest();
  // One reply more than the limit, so that the run ends by its own count and not because the
  // script ran out.
  brain.willReply(...Array.from({ length: 81 }, () => toolCall('list_files')));
  expect((await until(spawn(), 'stopped')).summary.statusDetail).toBe(
    'Reached the limit of 80 steps. Resume to keep going.',
  );
  expect(brain.asked).toHaveLength(80);
});

test('waiting for the user costs no time, a step that overruns the limit is cut, and a resume has the whole limit', async () => {
  const { brain, spawn, until, untilAsked, manager } = await sparksUnderTest('anthropic-key');
  // Only the date is faked. Real timers keep the waiting helpers working, and the run's own long
  // timer is found through the spy and called by hand.
  vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const setTimer = vi.spyOn(globalThis, 'setTimeout');
  const pass = (minutes: number) => vi.setSystemTime(Date.now() + minutes * minuteMs);
  // The third reply is a function, so the clock jumps 31 minutes only once the resumed run has
  // sent its request.
  brain.willReply(ask(), fault.stall(), () => {
    pass(31);
    return toolCall('list_files');
  });

  const id = spawn();
  await until(id, 'needs_you');
  // Four times the limit passes while the question is open, and none of it may count as work.
  pass(120);
  // Forgets the timers set before the answer, so that the search below finds the one set when work
  // went on.
  setTimer.mockClear();
  manager.sendMessage(id, 'big');
  await untilAsked(2);
  const [onOverdue, delayMs = 0] = setTimer.mock.calls.find(([, delay = 0]) => delay > 29 * minuteMs) ?? [];
  // With 0 digits this accepts anything less than 0.5 away, so between 30 and 31 minutes: the
  // timer fires a little after the limit, not before it.
  expect(delayMs / minuteMs).toBeCloseTo(30.5, 0);
  onOverdue?.();
  const limit = 'Reached the 30 minute limit. Resume to give it more time.';
  expect((await until(id, 'stopped')).summary.statusDetail).toBe(limit);

  manager.resume(id);
  const { summary, workingMs } = await until(id, 'stopped');
  // The resumed run is past its limit after one step and ends before a fourth request. The 31
  // minutes worked leave out the 120 spent waiting.
  expect([summary.statusDetail, brain.asked.length, Math.floor(workingMs / minuteMs)]).toEqual([limit, 3, 31]);
});

test('a permission taken away holds from the next call on, while the request stays as it was', async () => {
  const { brain, spawn, until, manager } = await sparksUnderTest();
  brain.willReply([ask(), toolCall('list_files')], finish());
  const id = spawn();
  await until(id, 'needs_you');
  // The reply with both calls has already arrived, so this shows that the permission is looked up
  // when a call runs, not when it was requested.
  manager.setPermissions(id, { ...defaultAgentPermissions, workspaceFiles: false });
  manager.sendMessage(id, 'go on');

  expect((await until(id, 'done')).timeline[2]).toMatchObject({ title: 'Not allowed: list_files', state: 'error' });
  // The request is frozen once per run, so the prompt and the tool names stay the same even though
  // the permission is gone.
  expect(brain.asked[1]).toMatchObject({ system: brain.asked[0]?.system, toolNames: brain.asked[0]?.toolNames });
});

test('a spark that only reads places is given no tool that changes them, nor can it call one after a restart', async () => {
  const sparks = await sparksUnderTest();
  const { brain, spawn, until } = sparks;
  brain.willReply(ask(), [toolCall('change_place', { place: 'Home', merge_into: 'Work' })]);
  const id = spawn({ onlyReadsPlaces: true });
  await until(id, 'needs_you');
  await sparks.restart();
  sparks.manager.sendMessage(id, 'go on');

  await until(id, 'done');
  // This request comes from the run after the restart, which builds its list of tools anew, so the
  // restriction has to be kept with the spark.
  expect(brain.asked[1]?.toolNames.filter((name) => name in placeToolSchemas)).toEqual(['show_place']);
  expect(brain.asked[2]?.toolResults).toMatchObject([{ text: 'There is no tool called change_place.' }]);
});
