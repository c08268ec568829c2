/*
 * Checks the text block of places line by line, then its upper limit and its two empty forms.
 */
import { listedPlace } from '@dev/testing/samples/listedPlace';
import { expect, test, vi } from 'vitest';
import { formatPlacesBlock } from './placesBlock';

test('a place is told with what it holds, and its due days are local', () => {
  // 15:00 UTC on the 13th is midnight on the 14th in Tokyo, so a due day cut from the UTC text
  // would fail here.
  vi.stubEnv('TZ', 'Asia/Tokyo');
  const trip = listedPlace('Trip', {
    isWorking: true,
    state: 'booked',
    next: 'pack',
    things: [{ id: 'th_1', kind: 'list', title: 'Packing', summary: '2 left' }],
    openLoops: [
      { id: 'lp_1', kind: 'due', text: 'visa', dueAt: '2026-11-13T15:00:00.000Z', status: 'open', createdAt: '' },
      { id: 'lp_2', kind: 'watch', text: 'fares', dueAt: null, status: 'open', createdAt: '' },
    ],
  });

  // Taxes goes in first but comes out last, because dark places follow the lit ones. Bare has no
  // details and so gets no label lines.
  expect(formatPlacesBlock([listedPlace('Taxes', { isDark: true }), trip, listedPlace('Bare')]).split('\n')).toEqual([
    '<places>',
    '- Trip [pl_Trip] today, a spark is working here',
    '  where we are: booked',
    '  next: pack',
    '  things: list "Packing" (2 left)',
    '  loops: due: visa (due 2026-11-14); watch: fares',
    '- Bare [pl_Bare] today',
    'dark (resting): Taxes',
    '</places>',
  ]);
});

test('the block stays small, and says when it is empty', () => {
  const block = formatPlacesBlock(Array.from({ length: 20 }, (_, index) => listedPlace(`p${index + 1}`)));
  // A dot doesn't match a line break, so p14 must be the last line before the closing tag.
  expect(block).toMatch(/- p14 .*\n<\/places>$/);
  expect(formatPlacesBlock([])).toBe('<places>\nno places yet.\n</places>');
  expect(formatPlacesBlock([], { hasEveryPlace: false })).toMatch(/^<places>\n.*can't be read.*\n<\/places>$/);
});
