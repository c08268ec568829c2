/*
 * Checks when queued spark news is spoken, dropped or tried again, with fake timers and a host
 * made of mocks. The host starts out favourable: speaking is on, a pause is there and the user has
 * been quiet for a minute, so each test turns only the conditions it is about. Briefings live in a
 * map that the tests change after announcing, which is how news goes stale before it is told.
 */
import { minuteMs } from '@common/durations';
import { sparkBriefing } from '@dev/testing/samples/sparkBriefing';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { SparkBriefing } from '../manager/agentReader';
import { type SparkDeliverySchedulerHost as Host, SparkDeliveryScheduler } from './sparkDeliveryScheduler';

/**
 * The async variant also lets promises settle between timers, which the awaits inside a tick need
 * to get on.
 */
const pass = (durationMs: number) => vi.advanceTimersByTimeAsync(durationMs);

function setUp() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const briefings = new Map<string, SparkBriefing>();
  const host = {
    isSpeakingEnabled: vi.fn(() => true),
    isNaturalPause: vi.fn(async () => true),
    msSinceLastActivity: vi.fn(() => minuteMs),
    getBriefing: (agentId: string) => briefings.get(agentId) ?? null,
    playChime: vi.fn(),
    speak: vi.fn<Host['speak']>(async () => true),
    markHeard: vi.fn(),
    showResult: vi.fn(async () => true),
  } satisfies Host;
  const scheduler = new SparkDeliveryScheduler(host);
  const set = (id: string, fields: Partial<SparkBriefing>) => briefings.set(id, sparkBriefing(id, fields));
  return {
    host,
    scheduler,
    set,
    // The briefing is set before the announcement, because announcing reads the question from it.
    finish(id: string): void {
      set(id, { status: 'done', summary: 'Three fit.' });
      scheduler.announce(id, 'done');
    },
    ask(id: string): void {
      set(id, { status: 'needs_you', question: 'Which city?' });
      scheduler.announce(id, 'question');
    },
  };
}

test('news that comes together is told in one turn, results first, once the user is quiet', async () => {
  const { host, finish, ask } = setUp();
  ask('a_1');
  await pass(1000);
  finish('a_2');
  // At the 2100 ms tick a_1 is old enough, but a_2 is only 1100 ms old and inside the 1500 ms
  // window, so both wait.
  await pass(1400);
  host.msSinceLastActivity.mockReturnValue(1000);
  await pass(5000);
  expect(host.speak).not.toHaveBeenCalled();

  // Exactly the quiet time that is required: the scheduler holds back only below 1800.
  host.msSinceLastActivity.mockReturnValue(1800);
  await pass(minuteMs);
  expect(host.speak.mock.calls).toEqual([
    [
      expect.stringMatching(
        /^\(your spark.*\[a_2\], just finished: "Three fit\.".*"Which city\?".*on their screen.*reply_to_spark.*\)$/,
      ),
      'a_1',
    ],
  ]);
  expect(host.showResult.mock.calls).toEqual([['a_2']]);
  expect(host.markHeard.mock.calls).toEqual([[['a_2']]]);
  expect(host.playChime).toHaveBeenCalledOnce();
  // The tick after the delivery finds the queue empty and stops the timer.
  expect(vi.getTimerCount()).toBe(0);
});

test('what no longer matters is dropped unspoken', async () => {
  const { host, finish, ask, set } = setUp();
  host.isNaturalPause.mockResolvedValue(false);
  finish('expired');
  // One minute past the longest wait of 25, so the news is dropped though no pause ever came.
  await pass(26 * minuteMs);
  expect(vi.getTimerCount()).toBe(0);
  for (const id of ['heard', 'resumed']) finish(id);
  for (const id of ['answered', 'asks another']) ask(id);
  // These four changes each break one condition for still mattering: already heard, working again,
  // question answered, and a different question from the one announced.
  set('heard', { status: 'done', heardAt: 1 });
  set('resumed', { status: 'working' });
  set('answered', { status: 'working' });
  set('asks another', { status: 'needs_you', question: 'Which day?' });
  host.isNaturalPause.mockResolvedValue(true);
  await pass(minuteMs);

  host.isSpeakingEnabled.mockReturnValue(false);
  finish('muted');
  await pass(minuteMs);
  // Turning speech back on brings nothing, since the tick that found it off had cleared the queue.
  host.isSpeakingEnabled.mockReturnValue(true);
  await pass(minuteMs);
  expect(host.speak).not.toHaveBeenCalled();
});

test('a turn that says nothing is tried three times with one chime, and a failed card is not spoken of', async () => {
  const { host, finish } = setUp();
  // The first call rejects and the later ones give false; both count as a failed attempt.
  host.speak.mockResolvedValue(false).mockRejectedValueOnce(new Error('no brain'));
  host.showResult.mockRejectedValue(new Error('no screen'));
  finish('a_1');
  await pass(minuteMs);
  expect(host.speak).toHaveBeenCalledTimes(3);
  expect(host.playChime).toHaveBeenCalledOnce();
  expect(host.speak).toHaveBeenLastCalledWith(expect.stringContaining('next step'), 'a_1');
  expect(host.markHeard).not.toHaveBeenCalled();
});

test('a result that arrives while the previous one is told is told too', async () => {
  const { host, finish } = setUp();
  // The second announcement lands in the queue during the first telling, so that telling marks
  // nothing as heard and the next one marks a_1.
  host.speak.mockImplementationOnce(async () => {
    finish('a_1');
    return true;
  });
  finish('a_1');
  await pass(minuteMs);
  expect(host.markHeard.mock.calls).toEqual([[[]], [['a_1']]]);
});

test('nothing is said after a stop that comes while the card goes up', async () => {
  const { host, scheduler, finish } = setUp();
  host.showResult.mockImplementation(async () => {
    scheduler.stop();
    return true;
  });
  finish('a_1');
  await pass(minuteMs);
  expect(host.speak).not.toHaveBeenCalled();
});
