/*
 * Runs the memory tools on a test store and checks their exact answers. The first case follows two
 * facts from being remembered through retirement to being forgotten, so its steps depend on their
 * order. The others cover time ranges and refusals.
 */
import { formatLocalISODate } from '@common/dates';
import { testMemoryStore } from '@dev/testing/underTest/testMemory';
import { MemoryTools } from '@main/memory/memoryTools';
import { expect, it } from 'vitest';

function memoryUnderTest() {
  const memoryStore = testMemoryStore();
  return { memoryStore, tools: new MemoryTools({ memoryStore }) };
}

it('replaces a fact, recalls both without the profile, and retires and forgets them', async () => {
  const { memoryStore, tools } = memoryUnderTest();
  await memoryStore.setProfile('likes tea');
  // Valid from January 2019, so the later search from June 2019 overlaps it.
  const { id } = await memoryStore.remember({ statement: 'Lives in Porto', validFrom: new Date(2019, 0).getTime() });
  const { text } = await tools.remember({
    statement: 'Lives in Oslo',
    replaces_fact_ids: [id],
    true_since: '2020-03-05',
  });
  // Replacing has retired the Porto fact, so the one active fact is the new one.
  const [current] = await memoryStore.getActiveFacts(1);
  // The old fact ends on the day the new one begins, March 5, 2020.
  expect(text).toBe(
    `Remembered [${current?.id}] Lives in Oslo (true since Mar 5, 2020) (${id} kept as history, true until Mar 5, 2020)`,
  );

  const search = { query: 'lives', from: '2019-06-01' };
  const recalled = (await tools.recall(search)).text;
  // The pattern is anchored and leaves no room between the range and the facts, so a profile
  // printed there would fail it.
  expect(recalled).toMatch(
    /^now: .*\nrange: Jun 1, 2019 to now\n\nrelevant facts:\n.*Oslo.*\n\nno longer true \(history\):\n.*Porto/,
  );
  expect((await tools.recall({ ...search, include_history: false })).text).not.toContain('Porto');

  // The first of these is already history, which is why marking both reports one fact, and marking
  // them again is an error.
  const factIds = [id, current?.id ?? ''];
  expect(
    (await tools.markOutdated({ fact_ids: factIds, reason: 'moved', no_longer_true_since: '2021-01-02' })).text,
  ).toBe('Marked 1 fact(s) as no longer true since Jan 2, 2021 (moved). They stay in memory as history.');
  expect(await tools.markOutdated({ fact_ids: factIds, reason: 'moved' })).toMatchObject({ isError: true });
  // Forgetting removes history too, so the last recall finds neither fact.
  await tools.forget({ fact_ids: factIds }, { forgetFact: (factId) => memoryStore.forget('fact', factId) });
  expect(await tools.recall({ query: 'lives' })).toEqual({ text: 'Nothing in memory relevant.' });
});

it('reads a range without a query as a timeline that includes its whole last day', async () => {
  const { memoryStore, tools } = memoryUnderTest();
  await memoryStore.recordEpisode({ appName: null, userText: 'hello', pavuText: 'hi', toolsUsed: [] });
  // The episode was recorded moments ago, so it is found only if the range runs past the midnight
  // that starts today.
  expect((await tools.recall({ to: formatLocalISODate() })).text).toMatch(
    /\nrange: the beginning to \w+ \d+ \(moments oldest first\)\n\nrelated past moments:\n.*"hello"/,
  );
  // Equal dates are a valid range of one day and not a case of "from is after to".
  expect((await tools.recall({ from: '2020-01-01', to: '2020-01-01' })).text).toBe(
    'range: Jan 1, 2020 to Jan 1, 2020 (moments oldest first)\nNothing in memory for that time.',
  );
});

it('refuses times that make no sense, and everything while memory is paused', async () => {
  const { tools } = memoryUnderTest();
  const refusals = await Promise.all([
    tools.remember({ statement: 'Lives on Mars', true_since: '2999-01-01' }),
    tools.markOutdated({ fact_ids: ['f_1'], reason: 'moved', no_longer_true_since: '2999-01-01' }),
    tools.recall({}),
    tools.recall({ from: '2020-01-02', to: '2020-01-01' }),
  ]);
  // Compares the first sentence of each answer; one that is not an error would give something
  // other than its text and fail.
  expect(refusals.map(({ isError, text }) => isError && text.split('.')[0])).toEqual([
    'true_since is in the future',
    'no_longer_true_since is in the future',
    'Pass a query, or from/to for a time range',
    'from is after to',
  ]);
  // A null store means paused memory. The call rejects here, unlike the refusals above, which come
  // back as results.
  await expect(new MemoryTools({ memoryStore: null }).recall({ query: 'tea' })).rejects.toThrow('Memory is paused');
});
