/*
 * Tests the whole manager against a fake desktop, audio page, recognizer and brain, on fake
 * timers. The shared setup returns the manager with helpers that play the outside world: `start`
 * confirms the capture, `say` sends sound and then its words, `answer` fills the latest reply and
 * `finishWriteUp` releases the summary. Time moves when a test or helper passes it, so the exact
 * durations below are part of what is checked.
 */
import { mkdirSync } from 'node:fs';
import { minuteMs, secondMs } from '@common/durations';
import type { CallSource } from '@common/voice/audioProtocol';
import type { CalendarCallEvent } from '@common/whisper/whisperState';
import { installFakeAudioPage, soundChunks } from '@dev/testing/fakes/fakeAudioPage';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { fakeRecognizer } from '@dev/testing/fakes/fakeRecognizer';
import type { ModelClient } from '@main/brain/modelClient';
import { userDataPath } from '@main/shell/userData';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { WhisperManager, type WhisperManagerHost } from './whisperManager';

/**
 * The async variant lets pending promises run between timers, so even a pass of zero settles work
 * that is already due.
 */
const pass = (durationMs = 0) => vi.advanceTimersByTimeAsync(durationMs);
/**
 * Long enough for the watcher to notice that another app has come to the front.
 */
const callPollMs = 7 * secondMs;

// Vitest runs the returned function after each test, so fake time does not leak into the next one.
beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

function whisperUnderTest({ desktop = installFakeDesktop({ os: 'darwin' }) } = {}) {
  const audio = installFakeAudioPage();
  const recognizer = fakeRecognizer();
  const world = { frontApp: 'Notes', events: [] as CalendarCallEvent[], hasCalendar: true, isSignedIn: true };
  // Reads `world.frontApp` at each call, so a test switches apps by assigning it.
  desktop.processes.run.mockImplementation(async () => `"name"="${world.frontApp}"`);
  // The brain's answer hangs on this promise, which lets a test act while the write-up is still
  // pending.
  const writeUpText = Promise.withResolvers<string>();
  const brain: ModelClient = {
    brainId: 'cloud',
    label: 'Fake',
    streamMessage: async () => ({
      content: [{ type: 'text', text: await writeUpText.promise }],
      stopReason: 'end_turn',
    }),
  };
  const host = {
    transcriptionProvider: recognizer,
    calendar: { isConnected: () => world.hasCalendar, listUpcomingCallEvents: async () => world.events },
    isAvailable: () => world.isSignedIn,
    canStreamLive: () => false,
    preferredMicrophoneLabel: () => null,
    keyterms: () => [],
    modelClient: () => brain,
    runReplyTurn: vi.fn<WhisperManagerHost['runReplyTurn']>(),
    speak: vi.fn(),
    prefetchMemory: vi.fn(),
    addTask: vi.fn(async (_title: string) => {}),
  };
  const manager = new WhisperManager(host);
  onTestFinished(() => manager.shutdown());
  const confirmCapture = async () => {
    audio.emit({ type: 'callListeningStarted', isSystemAudioCaptured: true });
    await pass();
  };
  // `ask` returns no id, so it is taken from the last turn handed to the host.
  const lastReplyId = () => host.runReplyTurn.mock.lastCall?.[0].id ?? '';

  return {
    manager,
    host,
    audio,
    world,
    desktop,
    confirmCapture,
    lastReplyId,
    async start(lens?: 'interview') {
      // Not awaited, because the start waits for the confirmation sent on the next line; awaiting
      // it here would run into the start timeout.
      void manager.start({ source: 'panel', lens });
      await confirmCapture();
    },
    async say(source: CallSource, words: string) {
      // Sound comes first because the words need a recognizer session to arrive through. Each call
      // costs 3 seconds of fake time, which the tests on pauses and gaps count on.
      for (const pcm16Data of [...soundChunks(0.2, 6), ...soundChunks(0, 6)]) {
        audio.emit({ type: 'callAudioChunk', source, pcm16Data });
      }
      await pass(3 * secondMs);
      recognizer.sessions.at(-1)?.callbacks.onFinalTranscriptReady(words);
    },
    answer(text: string) {
      manager.appendReplyText(lastReplyId(), text);
      manager.finishReply(lastReplyId());
    },
    async finishWriteUp(text: string) {
      writeUpText.resolve(text);
      await pass();
    },
  };
}

describe('starting and stopping', () => {
  test('a stop during the start leaves no microphone open, and nothing stored', async () => {
    const { manager, audio, confirmCapture } = whisperUnderTest();
    const starting = manager.start({ source: 'panel' });
    // The first start is still waiting for the audio page here; the session set before that wait
    // is what makes the second one report success.
    expect(await manager.start({ source: 'tool' })).toEqual({ isStarted: true, message: "Whisper's already on." });
    manager.stop();
    // The confirmation arrives after the stop, and the pending start must not bring the session
    // back.
    await confirmCapture();

    expect((await starting).isStarted).toBe(false);
    expect(manager.state).toMatchObject({ phase: 'off', listening: { phase: 'idle' }, lastSession: null, history: [] });
    expect(audio.commands.map(({ type }) => type)).toEqual(['startCallListening', 'stopCallListening']);
    // A leftover timer would mean that the timeout or a poll outlived the session.
    expect(vi.getTimerCount()).toBe(0);
  });

  test('a start that the audio page never answers fails, and says why', async () => {
    const { manager } = whisperUnderTest();
    const starting = manager.start({ source: 'panel' });
    // Exactly the start timeout, as a timer due at the end of the pass still fires.
    await pass(20 * secondMs);
    const error = 'the audio engine did not answer';
    expect(await starting).toEqual({ isStarted: false, message: `I couldn't listen to the call: ${error}` });
    expect(manager.state).toMatchObject({ phase: 'off', listening: { error } });
  });

  test.each(['silence', 'the time limit', 'an audio failure', 'a crash of the audio page'])(
    '%s ends the session with what was heard',
    async (cause) => {
      const { manager, audio, start, say } = whisperUnderTest();
      manager.setSettings({ keepTranscripts: true });
      await start();
      // Each round takes 11 minutes and 3 seconds, short enough not to end as silence. Sixteen
      // rounds make 176 min 48 s with the session still on, and 4 more minutes take it past the
      // time limit at 180 min 48 s at the latest.
      for (let round = 0; round < (cause === 'the time limit' ? 16 : 1); round++) {
        await pass(11 * minuteMs);
        await say('them', 'Still here.');
      }
      expect(manager.isOn).toBe(true);
      if (cause === 'an audio failure') audio.emit({ type: 'callListeningError', message: 'Unplugged' });
      else if (cause === 'a crash of the audio page') audio.crash();
      else await pass((cause === 'silence' ? 12 : 4) * minuteMs);

      const { phase, lastSession, listening } = manager.state;
      expect(phase).toBe('off');
      // Both failure cases have "audio" in their names and must leave an error; silence and the
      // time limit are ordinary ends and leave none.
      expect(listening.error).toEqual(
        cause.includes('audio') ? expect.stringMatching(/^Unplugged$|audio engine/) : null,
      );
      expect(manager.history.getSession(lastSession?.id ?? '')?.transcript[0]?.text).toBe('Still here.');
    },
  );

  test('an aside is not heard and not counted, and the next session starts without it', async () => {
    const { manager, start, say } = whisperUnderTest();
    await start();
    await say('you', 'On the record.');
    manager.setPaused(true);
    await say('you', 'Between us.');
    manager.setPaused(false);
    // The pause lasted just the 3 seconds of one `say`, and the single `{}` demands exactly one
    // segment, the line from before the pause.
    expect(manager.state).toMatchObject({ pausedMs: 3 * secondMs, listening: { recentSegments: [{}] } });

    // Stopping while paused checks that neither the clock nor the listener carries the pause into
    // the next session.
    manager.setPaused(true);
    manager.stop();
    await start();
    await say('them', 'Hello again.');
    // The first session had a line and so got an end card; `lastSession` is null because the new
    // start dismissed it.
    expect(manager.state).toMatchObject({ isPaused: false, pausedMs: 0, lastSession: null });
    // The `s` flag lets the dot cross line breaks. The whisper block has to come before the call
    // block.
    expect(manager.contextBlock()).toMatch(/<\/whisper>\n<call>.*them: Hello again/s);
  });
});

describe('whispers', () => {
  // The zeros each fail on one condition: a lens that is not covered, three words where four are
  // needed, "Whatever" not matching "what" as a whole word, the user's own line, and suggestions
  // turned off.
  test.each([
    ['interview_sales', 'interview', 'them', 'Walk me through your day', 1],
    ['interview_sales', undefined, 'them', 'Walk me through your day', 0],
    ['always', undefined, 'them', 'You left, and then what?', 1],
    ['always', undefined, 'them', 'Are you there?', 0],
    ['always', undefined, 'them', 'Whatever you say is fine', 0],
    ['always', undefined, 'you', 'What does the team do?', 0],
    ['off', 'interview', 'them', 'Walk me through your day', 0],
  ] as const)('with %s and the lens %s, %s saying "%s" gets %i', async (autoSuggest, lens, speaker, line, count) => {
    const { manager, start, say } = whisperUnderTest();
    manager.setSettings({ autoSuggest });
    await start(lens);
    await say(speaker, line);
    // With a count of 0 this compares with an empty array, which matches just when there are no
    // replies at all.
    expect(manager.state.replies).toMatchObject(Array(count).fill({ about: line, isSuggested: true, nudge: 'answer' }));
  });

  test('a suggestion neither follows another closely nor cuts into an answer', async () => {
    const { manager, host, start, say, answer } = whisperUnderTest();
    await start('interview');
    await say('them', 'What did you build?');
    answer('A compiler.');
    // Comes 3 seconds after the first suggestion, inside the 10 second gap, so it gets none
    // although nothing is streaming.
    await say('them', 'Why did you build it?');
    manager.ask('help', 'typed');
    await pass(10 * secondMs);
    // Now 16 seconds have gone by since the suggestion, so the gap no longer blocks; the typed
    // question, still unanswered, does.
    await say('them', 'How did you test it?');
    expect(host.runReplyTurn.mock.calls.map(([{ source }]) => source)).toEqual(['auto', 'typed']);
  });

  test('a new ask takes over; the panel holds twelve, and the record all that have words', async () => {
    const { manager, host, start, answer, lastReplyId } = whisperUnderTest();
    await start();
    manager.nudge('push_back');
    // The panel's prompt has lost its ", as me" while the brain's prompt keeps it.
    expect(host.runReplyTurn.mock.lastCall).toMatchObject([
      { prompt: expect.stringMatching(/the reason\.$/) },
      expect.stringMatching(/, as me\.$/),
    ]);
    const supersededId = lastReplyId();
    for (let count = 1; count <= 13; count++) {
      manager.ask(`question ${count}`, 'typed');
      // The first question already closed this reply, so these words must be dropped, and it ends
      // the session with no text.
      manager.appendReplyText(supersededId, 'too late');
      answer(` answer ${count} `);
    }
    // Of 14 replies the panel shows the last twelve, answers 2 to 13. Dismissing takes away number
    // 13, which leaves the eleven from 2 to 12.
    manager.dismissReply();
    expect(manager.state.replies.map(({ text }) => text)).toEqual(
      Array.from({ length: 11 }, (_, n) => `answer ${n + 2}`),
    );
    manager.stop();
    // The 13 answered questions count, including the dismissed one and the one that slid off the
    // panel; the push-back without words does not.
    expect(manager.state.lastSession?.whisperCount).toBe(13);
  });

  test.each([
    ['them', 1],
    ['you', 0],
  ] as const)('a line from %s starts %i recalls ahead of the whisper', async (speaker, count) => {
    const { host, start, say } = whisperUnderTest();
    await start();
    await say(speaker, 'We looked at the billing system.');
    expect(host.prefetchMemory.mock.calls).toEqual(Array(count).fill(['We looked at the billing system.']));
  });

  test('prep notes are cut for keeping, and again for the brain', async () => {
    const { manager, start } = whisperUnderTest();
    // A character found nowhere else in the prompts, so that counting it below counts just the
    // notes.
    manager.setPrep('§'.repeat(25_000));
    // The context block is empty here because no session is on, however long the notes are.
    expect([manager.state.prep.length, manager.contextBlock()]).toEqual([20_000, '']);
    await start();
    expect(manager.contextBlock().match(/§/g)).toHaveLength(6000);
  });
});

describe('the write-up', () => {
  async function endedSession(options?: Parameters<typeof whisperUnderTest>[0]) {
    const whisper = whisperUnderTest(options);
    const ended = vi.fn();
    // Attached before the session starts, so no `ended` event can slip by.
    whisper.manager.history.on('ended', ended);
    await whisper.start('interview');
    await whisper.say('them', 'What did you build?');
    whisper.answer('A compiler.');
    whisper.manager.stop();
    // The id comes from the end card, which is up as soon as the stop returns, while the write-up
    // is still pending.
    return { ...whisper, ended, id: whisper.manager.state.lastSession?.id ?? '' };
  }

  test('is read out of prose and cut to size, and one task that fails does not stop the rest', async () => {
    const { manager, host, ended, id, finishWriteUp } = await endedSession();
    host.addTask.mockRejectedValueOnce(new Error('offline'));
    const tasks = Array.from({ length: 12 }, (_, index) => `Task ${index}`);
    // One answer with several flaws: prose around the JSON, a title of 120 characters, a blank
    // task, a number among the tasks, twelve real tasks, a string where a list belongs and no
    // summary.
    await finishWriteUp(
      `Here: ${JSON.stringify({ title: 'T'.repeat(120), tasks: [' ', 7, ...tasks], questions_asked: 'no' })}.`,
    );

    const writeUp = {
      title: 'T'.repeat(80),
      status: 'ready',
      tasks: tasks.slice(0, 10),
      questionsAsked: [],
      summary: null,
    };
    expect(manager.state).toMatchObject({ lastSession: writeUp, history: [writeUp] });
    // Ten calls, the rejected first one included, so a failure costs that one task and is not
    // retried.
    expect(host.addTask).toHaveBeenCalledTimes(10);
    expect(ended).toHaveBeenCalledOnce();
    // With the default settings no transcript is stored, and `about`, which held the other side's
    // question during the call, is stored as null.
    expect(manager.history.getSession(id)).toMatchObject({
      hasTranscript: false,
      transcript: [],
      replies: [{ text: 'A compiler.', about: null }],
    });
  });

  test('fails on an answer without JSON, and keeps the first title', async () => {
    const { ended, finishWriteUp } = await endedSession();
    await finishWriteUp('It went well.');
    // The title is the one `LiveSession.finish` gave, the lens label and the time of day, since
    // there was no JSON to take a better one from.
    expect(ended.mock.lastCall).toMatchObject([{ status: 'failed', title: expect.stringMatching(/^Interview · /) }]);
  });

  test('does not bring a deleted session back', async () => {
    const { manager, ended, id, finishWriteUp } = await endedSession();
    manager.history.deleteSession(id);
    // An empty object is a usable answer, so it is the deletion that keeps the session away and
    // not a failed write-up.
    await finishWriteUp('{}');
    expect(manager.state).toMatchObject({ lastSession: null, history: [] });
    expect(ended).not.toHaveBeenCalled();
  });

  test('that a quit cut off has failed at the next start', async () => {
    const { manager, desktop } = await endedSession();
    manager.shutdown();
    // Passing the same desktop gives the second manager the sessions that the first one stored,
    // among them the one still waiting for its write-up.
    expect(whisperUnderTest({ desktop }).manager.state.history).toMatchObject([{ status: 'failed', whisperCount: 1 }]);
  });

  test('still reaches the end card when the database cannot be opened', async () => {
    const desktop = installFakeDesktop();
    // A directory where the database file belongs makes opening it fail. The desktop is created
    // beforehand and passed on, so that the setup does not install another.
    mkdirSync(userDataPath('whisper', 'whisper.db'), { recursive: true });
    const { manager, finishWriteUp } = await endedSession({ desktop });
    await finishWriteUp('{"summary": "Short."}');
    expect(manager.state).toMatchObject({ lastSession: { summary: 'Short.' }, history: [] });
  });
});

describe('watching for calls', () => {
  // Negative minutes give an event that has already begun.
  const eventIn = (minutes: number, title: string): CalendarCallEvent => ({
    title,
    startsAt: new Date(Date.now() + minutes * minuteMs).toISOString(),
    link: 'https://meet.google.com/abc-defg-hij',
    attendees: ['Maya'],
  });

  test('a call is offered once, until it has been gone for two minutes', async () => {
    const { manager, world } = whisperUnderTest();
    manager.refresh();
    // Leaves the call for the given time, checks that the offer is gone, then returns and gives
    // the name of the app on offer, or undefined without one.
    const offerAfterAbsence = async (absenceMs: number) => {
      world.frontApp = 'Notes';
      await pass(absenceMs);
      expect(manager.state.offer).toBeNull();
      world.frontApp = 'zoom.us';
      await pass(callPollMs);
      return manager.state.offer?.appName;
    };
    expect(await offerAfterAbsence(0)).toBe('zoom.us');
    // 90 seconds away still counts as the same call; the 3 minutes below are past the limit and
    // make it a new one.
    expect(await offerAfterAbsence(90 * secondMs)).toBeUndefined();
    expect(await offerAfterAbsence(3 * minuteMs)).toBe('zoom.us');
  });

  test('a session that the user stopped does not start again on the same call', async () => {
    const { manager, world, start } = whisperUnderTest();
    manager.setSettings({ autoStartOnCall: true });
    manager.refresh();
    await start();
    world.frontApp = 'FaceTime';
    // The call is first seen while the session is on, so the manager lets it pass, and the later
    // polls do not report it again.
    await pass(callPollMs);
    manager.stop();
    await pass(3 * callPollMs);
    expect(manager.state).toMatchObject({ phase: 'off', offer: null });
  });

  test('an event is announced once, and a call then starts with its lens', async () => {
    const { manager, host, world, confirmCapture } = whisperUnderTest();
    // The event that began 25 minutes ago must not win over the one 2 minutes ahead.
    world.events = [eventIn(-25, 'Standup'), eventIn(2, 'Client catch-up')];
    // Two refreshes in a row, the first without a calendar: the later one has to count, and the
    // event may be spoken of just once.
    world.hasCalendar = false;
    manager.refresh();
    world.hasCalendar = true;
    manager.refresh();
    await pass(minuteMs);
    expect(host.speak.mock.calls).toEqual([["your Client catch-up is in 2 minutes. i'll whisper when it starts."]]);

    // `autoStartOnCall` is not set here; the armed event alone makes the call start a session,
    // with the lens taken from that event.
    world.frontApp = 'Microsoft Teams';
    await pass(callPollMs);
    await confirmCapture();
    expect(manager.state).toMatchObject({ phase: 'on', lens: 'client' });
    expect(manager.contextBlock()).toContain('this call is "Client catch-up" with Maya.\n</whisper>');
  });

  test('an event under way is armed in silence, and signing out forgets it', async () => {
    const { manager, host, world, start } = whisperUnderTest();
    world.events = [eventIn(-15, 'Review')];
    manager.refresh();
    await pass();
    expect([manager.state.armedEvent?.title, host.speak.mock.calls]).toEqual(['Review', []]);

    await start();
    world.isSignedIn = false;
    manager.refresh();
    // Checked without passing time, so signing out has to end the session and disarm the event
    // within `refresh` itself.
    expect(manager.state).toMatchObject({ phase: 'off', armedEvent: null });
    expect((await manager.start({ source: 'panel' })).isStarted).toBe(false);
    expect(vi.getTimerCount()).toBe(0);
  });
});
