/*
 * Checks how TurnReporter batches, holds and separates reports, on a fake clock and with the cloud
 * request stubbed. Each test records numbered turns and then reads the turn ids back out of the
 * request bodies, one list for each send.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { emptyTurnStats } from '@main/brain/turn/turnStats';
import { accountService } from '@main/shell/cloud/accountService';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TurnReporter } from './turnReporter';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function robinsReporter() {
  installFakeDesktop();
  // Each call makes a new Response, since a response body can be read only once.
  const send = vi.spyOn(accountService, 'authorizedFetch').mockImplementation(async () => new Response('{}'));
  const reporter = new TurnReporter();
  reporter.followUser('robin');
  const { usedSmartModel: _smart, leadInWords: _leadIn, ...stats } = emptyTurnStats();
  const common = { ...stats, kind: 'question', brain: 'cloud', outcome: 'answered', totalMs: 1 } as const;
  return {
    reporter,
    send,
    // Numbers start again at 0 on each call, so ids such as robin-0 recur within a test.
    record(count: number, userId = 'robin') {
      for (let index = 0; index < count; index++) {
        reporter.record({ ...common, turnId: `${userId}-${index}`, userText: '', pavuText: '' }, userId);
      }
    },
    batches: () => send.mock.calls.map(([, init]) => String(init?.body).match(/(robin|sam)-\d+/g)),
  };
}

it('sends after twenty seconds, or at the tenth report', async () => {
  const { record, batches } = robinsReporter();
  record(9);
  await vi.advanceTimersByTimeAsync(19_999);
  expect(batches()).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  // The wait above let the first send finish. The tenth report now sends within the call itself,
  // without any timer.
  record(10);
  expect(batches().map((batch) => batch?.length)).toEqual([9, 10]);
});

it('holds two hundred reports while the cloud is away, and sends them fifty at a time', async () => {
  const { reporter, record, send, batches } = robinsReporter();
  send.mockRejectedValueOnce(new Error('offline'));
  record(250);
  await vi.advanceTimersByTimeAsync(200_000);
  // The tenth report starts a send of ten. The other 240 arrive while it is under way and are cut
  // to the newest 200. When it fails, its ten return to the front and the queue is cut to 200
  // again, which makes four batches of fifty.
  expect(batches().map((batch) => batch?.length)).toEqual([10, 50, 50, 50, 50]);
  expect(reporter.recentTurnReports).toHaveLength(50);
});

it("gives the next account none of the last one's reports, whether queued, under way or late", async () => {
  const { reporter, record, send, batches } = robinsReporter();
  const underWay = Promise.withResolvers<Response>();
  // Keeps the first send open across the change of account, so that it can fail afterwards.
  send.mockReturnValueOnce(underWay.promise);
  // Ten of these are under way and two are queued when the account changes.
  record(12);
  reporter.followUser(null);
  reporter.followUser('sam');
  underWay.reject(new Error('offline'));
  record(1, 'robin');
  expect(reporter.flagLastTurn('that was wrong')).toBe(false);

  record(1, 'sam');
  await vi.advanceTimersByTimeAsync(60_000);
  // The first batch was robin's ten. Nothing of robin's may follow, neither the failed ten, nor
  // the queued two, nor the late one.
  expect(batches().slice(1)).toEqual([['sam-0']]);
});
