/*
 * Tests the day labels, the size labels, the cutting of inline Markdown and the paged list. The
 * paged list is driven by promises that the test resolves by hand, so that answers can arrive in
 * another order than the requests.
 */
import type { BridgeCallResult } from '@bridge/operationKinds';
import type { DeskHistoryPage, DeskHistoryQuery } from '@common/desk/deskTask';
import { expect, it } from 'vitest';
import { historyDayLabel, sizeLabel } from './historyLabels';
import { inlineRuns } from './inlineRuns';
import { PagedList } from './pagedList';

// Months count from 0, so 5 is June. Seven days before June 3 is May 27, written with its day;
// seven days before January 3 falls in the year before, so month and year are written.
it.each<[number, number, string | Intl.DateTimeFormatOptions]>([
  [5, -1, 'Today'],
  [5, 1, 'Yesterday'],
  [5, 6, { weekday: 'long' }],
  [5, 7, { day: 'numeric', month: 'long' }],
  [5, 60, { month: 'long', year: 'numeric' }],
  [0, 7, { month: 'long', year: 'numeric' }],
])('on the third of month %i, labels %i days back', (month, daysBack, form) => {
  // With 23:50 against 00:10, yesterday's item is only twenty minutes old, which shows that
  // calendar days are counted and not spans of 24 hours.
  const time = new Date(2026, month, 3 - daysBack, 23, 50);
  const label = historyDayLabel(time.toISOString(), new Date(2026, month, 3, 0, 10).getTime());
  expect(label).toBe(typeof form === 'string' ? form : time.toLocaleDateString([], form));
});

it('writes sizes', () => {
  expect([1023, 1536, 1_048_575, 5_242_880].map(sizeLabel)).toEqual(['1023 B', '2 KB', '1024 KB', '5.0 MB']);
});

it.each([
  ['See [the order](https://a.example/1), **now**', 'See <the order|https://a.example/1>, {now}'],
  [
    '(https://a.example/x). Or http://b.example.',
    '(<https://a.example/x|https://a.example/x>). Or <http://b.example|http://b.example>.',
  ],
  ['[run](javascript:alert(1)) ** alone', '[run](javascript:alert(1)) ** alone'],
  ['**https://a.example**', '{https://a.example}'],
])('cuts %j into runs', (text, shown) => {
  const runs = inlineRuns(text).map((run) =>
    run.href ? `<${run.text}|${run.href}>` : run.isBold ? `{${run.text}}` : run.text,
  );
  expect(runs.join('')).toBe(shown);
});

it('appends pages, drops overtaken answers, and pages on with the query that is listed', async () => {
  const asked: { query: DeskHistoryQuery; resolve(result: BridgeCallResult<DeskHistoryPage<string>>): void }[] = [];
  const list = new PagedList<string>((query) => new Promise((resolve) => asked.push({ query, resolve })));
  const answer = (index: number, item: string) =>
    asked[index]?.resolve({ ok: true, value: { items: [item], nextCursor: item } });

  // loadMore finds the list still loading and asks for nothing, so the next request has index 2.
  const loads = [list.loadFromStart({ q: 'old' }), list.loadFromStart({ q: 'tea' }), list.loadMore()];
  answer(1, 'green');
  answer(0, 'late');
  await Promise.all(loads);

  const failing = list.loadFromStart({ q: 'coffee' });
  asked[2]?.resolve({ ok: false, error: 'Busy' });
  await failing;
  expect(list.state.getState()).toMatchObject({ items: ['green'], problem: 'Busy' });

  const more = list.loadMore();
  answer(3, 'black');
  await more;
  // The failed "coffee" load left the list with "tea", so the next page is asked with that query
  // and its cursor.
  expect(asked[3]?.query).toEqual({ q: 'tea', before: 'green' });
  expect(list.state.getState()).toMatchObject({ items: ['green', 'black'], problem: null, isLoading: false });
});
