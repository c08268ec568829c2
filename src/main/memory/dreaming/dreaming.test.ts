/*
 * Tests a consolidation pass by itself and then the scheduler that starts it, with a test store
 * and a fake brain whose answer is set beforehand. The scheduler tests run on a fake clock and
 * take the number of calls to the brain as the number of passes, so they check timing by moving
 * the clock and comparing that count.
 */
import { hourMs, minuteMs } from '@common/durations';
import { memoryHostUnderTest } from '@dev/testing/underTest/memoryHostUnderTest';
import { testMemoryStore } from '@dev/testing/underTest/testMemory';
import { textBlock, textOf } from '@main/brain/messages';
import type { ModelClient } from '@main/brain/modelClient';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import type { MemoryStore } from '../memoryStore';
import { dreamOnce } from './dreamOnce';
import { DreamScheduler } from './dreamScheduler';

function brainAnswering(answer: object | string) {
  // An object is wrapped in chatter and a code fence, so the parser has to find the JSON inside. A
  // string goes out as it is, to play an answer without any.
  const text = typeof answer === 'string' ? answer : `here you go:\n\`\`\`json\n${JSON.stringify(answer)}\n\`\`\``;
  const streamMessage = vi.fn<ModelClient['streamMessage']>(async () => ({
    content: [textBlock(text)],
    stopReason: 'end_turn',
  }));
  return { brainId: 'cloud', label: 'test', streamMessage } satisfies ModelClient;
}

function stopTheClock(): void {
  // Months count from zero, so this is 5 March 2026, 3:07 PM, which the expected input below
  // spells out. Timers other than intervals stay real.
  vi.useFakeTimers({ now: new Date(2026, 2, 5, 15, 7), toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
}

async function recordMoments(store: MemoryStore, count: number): Promise<void> {
  for (let index = 0; index < count; index++) {
    // Each moment gets a time of its own, one millisecond after the last, so that a mark can fall
    // between the 60th and the 61st.
    vi.setSystemTime(Date.now() + 1);
    await store.recordEpisode({
      appName: 'Mail',
      userText: 'i moved',
      pavuText: 'noted.',
      toolsUsed: ['recall', 'click'],
    });
  }
}

describe('a pass', () => {
  it('shows the brain what memory holds, and stores what it concludes', async () => {
    stopTheClock();
    const store = testMemoryStore();
    const validFrom = new Date(2025, 0, 1).getTime();
    const [porto, bike, boat] = await Promise.all(
      ['In Porto.', 'Has a bike.', 'Has a boat.'].map((statement) => store.remember({ statement, validFrom })),
    );
    await recordMoments(store, 1);
    // Mixes good entries with faulty ones. The numeric category, the plain string in `replaces`,
    // the future date, the object as a reason and the list as an app each have the wrong form and
    // must count as absent without losing their entry.
    const brain = brainAnswering({
      profile: 'Robin lives in Lisbon.',
      add_facts: [
        { statement: 'In Lisbon.', category: 'home', replaces: [porto?.id], true_since: '2026-03-01' },
        { statement: 'The pin is 1234' },
        { statement: 'Likes trams.', category: 7, replaces: 'f_1', true_since: '2030-01-01' },
        null,
      ],
      retire_facts: [{ id: bike?.id, reason: {}, until: '2026-02-01' }],
      retire_fact_ids: [boat?.id, bike?.id, 3],
      procedures: [{ title: 'book a tram', steps: '1. ask', app: ['Mail'] }, { title: 'no steps' }],
    });

    // Of four facts, the null is dropped in parsing and the pin is refused by the store, which
    // leaves 2. The bike is named twice but retired once, so with the boat that makes 2. Porto is
    // replaced, not retired, and is not counted.
    expect(await dreamOnce(store, brain)).toEqual({
      episodesReviewed: 1,
      factsAdded: 2,
      factsRetired: 2,
      proceduresSaved: 1,
      profileUpdated: true,
    });

    const input = textOf(brain.streamMessage.mock.calls[0]?.[0].messages[0]?.content ?? []);
    expect(input).toContain(`[${porto?.id}] (general, true since 2025-01-01) In Porto.\n\n# procedures\n(none)\n\n`);
    expect(input).toContain(
      '# recent moments\n2026-03-05 Thu 3:07 PM in Mail\nuser: i moved\npavu: noted.\npavu used: recall, click',
    );
    // Arrays have to match in length, so this also shows that Porto, the bike and the boat are no
    // longer active. The fact dated 2030 is valid from the stopped clock's present instead.
    expect(await store.getOverview()).toMatchObject({
      profile: 'Robin lives in Lisbon.',
      facts: [
        { category: 'general', validFrom: Date.now() },
        { category: 'home', validFrom: new Date(2026, 2, 1).getTime() },
      ],
      procedures: [{ title: 'book a tram', appName: null }],
    });
    // This is the bike: its own `until` is kept, while its unusable reason gives way to the
    // default.
    expect((await store.getRetiredFacts(5)).at(-1)).toMatchObject({
      validTo: new Date(2026, 1, 1).getTime(),
      retiredReason: 'outdated (noticed while reflecting)',
    });
  });

  it('takes sixty moments at a time, and the same ones again after a failure', async () => {
    stopTheClock();
    const store = testMemoryStore();
    await recordMoments(store, 75);
    // The answer fails in parsing, before any write or mark, so the next pass starts from the same
    // 60 moments.
    await expect(dreamOnce(store, brainAnswering('nothing to report'))).rejects.toThrow('without a JSON object');

    // A blank profile counts as none, and the stored one is left alone.
    const brain = brainAnswering({ profile: ' ' });
    expect(await dreamOnce(store, brain)).toMatchObject({ episodesReviewed: 60, profileUpdated: false });
    expect(await dreamOnce(store, brain)).toMatchObject({ episodesReviewed: 15 });
    expect(await dreamOnce(store, brain)).toBeNull();
    // Two calls for three passes: the last found no moments and returned before asking the brain.
    expect(brain.streamMessage).toHaveBeenCalledTimes(2);
  });

  it('writes nothing more once it is dropped, although a fact that fails does not end it', async () => {
    const store = testMemoryStore();
    await store.recordEpisode({ appName: null, userText: 'i moved', pavuText: 'noted.', toolsUsed: [] });
    const pass = new AbortController();
    // Aborts and fails in the same write. The error is swallowed for that fact alone, and the
    // check before the next fact ends the pass, so neither 'Rents.' nor the profile is written.
    vi.spyOn(store, 'remember').mockImplementationOnce(async () => {
      pass.abort();
      throw new Error('Not signed in');
    });
    const brain = brainAnswering({ profile: 'Robin', add_facts: [{ statement: 'Moved.' }, { statement: 'Rents.' }] });

    await expect(dreamOnce(store, brain, pass.signal)).rejects.toThrow('aborted');
    expect(await store.getOverview()).toMatchObject({ profile: '', facts: [], lastDreamAt: null });
  });

  it('leaves a taught procedure as it was taught', async () => {
    const store = testMemoryStore();
    const taught = await store.saveProcedure({
      title: 'File Expenses',
      steps: 'taught by the user on Mar 5',
      appName: null,
    });
    await store.recordEpisode({ appName: null, userText: 'file expenses', pavuText: 'done.', toolsUsed: [] });

    const summary = await dreamOnce(
      store,
      brainAnswering({ procedures: [{ title: ' file expenses', steps: '1. guess' }] }),
    );

    expect(summary?.proceduresSaved).toBe(0);
    expect(await store.getProcedures(5)).toEqual([taught]);
  });
});

describe('the scheduler', () => {
  async function setUp() {
    const { memory, state } = await memoryHostUnderTest();
    stopTheClock();
    const brain = brainAnswering({ add_facts: [{ statement: 'Has moved.' }] });
    // An object, so that a test can move the time after the scheduler has been built.
    const lastTurn = { finishedAt: Date.now() };
    state.updateState({ brain: { ...state.getState().brain, activeBrainId: 'cloud' } });
    const dreaming = new DreamScheduler(memory, {
      getState: () => state.getState(),
      updateState: (changes) => state.updateState(changes),
      buildActiveModelClient: () => brain,
      isTurnRunning: () => false,
      lastTurnFinishedAt: () => lastTurn.finishedAt,
    });
    dreaming.start();
    onTestFinished(() => dreaming.stop());
    // Gives the count of all passes so far, not just of those within the duration.
    const passesAfter = async (durationMs: number) => {
      await vi.advanceTimersByTimeAsync(durationMs);
      return brain.streamMessage.mock.calls.length;
    };
    return { memory, store: memory.activeMemoryStore, brain, dreaming, lastTurn, passesAfter };
  }

  it('waits for three moments, a quiet quarter of an hour, two hours since the last pass, and memory to be on', async () => {
    const { memory, store, lastTurn, passesAfter } = await setUp();
    await recordMoments(store, 2);
    expect(await passesAfter(hourMs)).toBe(0);

    // The third moment comes with a fresh turn. The checks 5 and 10 minutes later are too early,
    // and the one at 15 minutes starts the pass.
    lastTurn.finishedAt = Date.now();
    await recordMoments(store, 1);
    expect(await passesAfter(14 * minuteMs)).toBe(0);
    expect(await passesAfter(6 * minuteMs)).toBe(1);

    await recordMoments(store, 3);
    // The mark lies at the moment recorded an hour into the test. These 90 minutes end 110 minutes
    // after it, short of two hours; the next hour passes that point, but with memory off.
    expect(await passesAfter(90 * minuteMs)).toBe(1);
    memory.setMemoryEnabled(false);
    expect(await passesAfter(hourMs)).toBe(1);
    memory.setMemoryEnabled(true);
    expect(await passesAfter(5 * minuteMs)).toBe(2);
  });

  it('waits two hours after a pass that failed, unless it is asked', async () => {
    const { store, brain, dreaming, passesAfter } = await setUp();
    brain.streamMessage.mockResolvedValue({ content: [textBlock('no json')], stopReason: 'end_turn' });
    await recordMoments(store, 3);

    expect(await passesAfter(2 * hourMs)).toBe(1);
    // The first failure comes at 15 minutes. Later tries follow at 135, 255, 375, 495 and 615
    // minutes, which makes 6 within the 12 hours.
    expect(await passesAfter(10 * hourMs)).toBe(6);
    await dreaming.dreamNow();
    expect(await passesAfter(0)).toBe(7);
  });

  it('runs one pass at once when asked, during which nothing can be wiped, and drops it with its account', async () => {
    const { memory, store, dreaming, passesAfter } = await setUp();
    await recordMoments(store, 1);
    const passes = Promise.all([dreaming.dreamNow(), dreaming.dreamNow()]);
    const wipe = memory.clearAllMemory();
    // The fake brain ignores the signal and still answers, so its one call is counted although
    // nothing from it is stored.
    dreaming.dropRunningPass();
    await passes;
    expect((await wipe).isCleared).toBe(false);
    expect(await passesAfter(0)).toBe(1);
    expect(await store.getOverview()).toMatchObject({ facts: [], lastDreamAt: null });

    // The dropped pass left its moment unmarked, so asking again learns the fact.
    await dreaming.dreamNow();
    expect(await store.getActiveFacts(5)).toHaveLength(1);
  });
});
