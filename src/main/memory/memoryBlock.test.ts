/*
 * Checks the text block made from recalled memories, once with nothing in it and once with every
 * section filled. The values sit on the edges of the rules for dates and for cutting quotes.
 */
import { formatNowLine } from '@common/dates';
import { hourMs } from '@common/durations';
import { expect, it, onTestFinished, vi } from 'vitest';
import { formatMemoryContext } from './memoryBlock';

const nothing = { profile: '', facts: [], formerFacts: [], procedures: [], episodes: [] };

it('is empty when nothing was recalled', () => {
  expect(formatMemoryContext(nothing)).toBe('');
});

it('writes every section under the present moment', () => {
  const now = new Date(2026, 2, 5, 15, 7).getTime();
  // The block's first line reads the clock, so time is fixed here and given back even when the
  // test fails.
  vi.setSystemTime(now);
  onTestFinished(() => void vi.useRealTimers());
  // Valid from 12 hours before it was stored, which is not yet told as a date. The second fact
  // below is stored one millisecond later, passes that limit and gets its "since".
  const fact = {
    category: 'general',
    validFrom: now - 12 * hourMs,
    validTo: null,
    retiredReason: null,
    salience: 1,
    createdAt: now,
  };

  const block = formatMemoryContext({
    profile: 'Robin designs exhibitions.',
    facts: [
      { ...fact, id: 'f_1', statement: 'Likes tea.' },
      { ...fact, id: 'f_2', statement: 'Has a cold.', createdAt: now + 1 },
    ],
    formerFacts: [
      {
        ...fact,
        id: 'f_3',
        statement: 'Likes coffee.',
        validTo: new Date(2025, 0, 2).getTime(),
        retiredReason: 'duplicate',
      },
    ],
    procedures: [{ id: 'p_1', title: 'file a bill', steps: '1. open\n2. archive', appName: 'Mail', updatedAt: now }],
    episodes: [
      {
        id: 'e_1',
        occurredAt: now,
        appName: null,
        userText: 'x'.repeat(161),
        pavuText: `${'y'.repeat(159)}🙂`,
        toolsUsed: [],
      },
    ],
  });

  // The 161st "x" is cut off. The emoji takes two UTF-16 units, the 160th and 161st, so it is
  // dropped whole instead of being split in half.
  expect(block).toBe(`<memory>
${formatNowLine()}

about the user:
Robin designs exhibitions.

relevant facts:
- [f_1] Likes tea.
- [f_2] Has a cold. (since Mar 5)

no longer true (history):
- [f_3] previously: Likes coffee. (until Jan 2, 2025, duplicate)

procedures that worked before:
- file a bill (Mail):
1. open
2. archive

related past moments:
- Thu, Mar 5, 3:07 PM: user asked "${'x'.repeat(160)}"; pavu said "${'y'.repeat(159)}"
</memory>`);
});
