/*
 * Checks the order within each group and which finished sparks survive the fold, comparing ids
 * joined into one string.
 */
import type { AgentSummary } from '@common/sparks/agentsState';
import { sparkSummary } from '@dev/testing/samples/sparkSummary';
import { expect, test } from 'vitest';
import { foldFinished, groupSummaries } from './sparkGroups';

const idsOf = (summaries: AgentSummary[]) => summaries.map(({ id }) => id).join(' ');

test('the longest wait, the newest work and unseen results come first', () => {
  // The working pair has its times at odds on purpose: "working" was updated at 9 but created at
  // 1, so "queued", created at 2, must come first.
  const { needsYou, working, finished } = groupSummaries([
    { ...sparkSummary('askedLately', 'needs_you'), updatedAt: 9 },
    { ...sparkSummary('askedLongAgo', 'needs_you'), updatedAt: 1 },
    { ...sparkSummary('working'), createdAt: 1, updatedAt: 9 },
    { ...sparkSummary('queued', 'queued'), createdAt: 2 },
    { ...sparkSummary('stopped', 'stopped'), updatedAt: 5 },
    { ...sparkSummary('done', 'done'), updatedAt: 9 },
    { ...sparkSummary('unseen', 'failed'), hasUnseenUpdate: true },
  ]);
  expect([needsYou, working, finished].map(idsOf)).toEqual([
    'askedLongAgo askedLately',
    'queued working',
    'unseen done stopped',
  ]);
});

test('past the first four, only an unseen or the selected spark stays in the list', () => {
  // The ids a to e are unseen. The first four stay by position, e because it is unseen and g
  // because it is selected, which leaves out f and h.
  const finished = [...'abcdefgh'].map((id) => ({ ...sparkSummary(id, 'done'), hasUnseenUpdate: id <= 'e' }));
  expect(idsOf(foldFinished(finished, 'g'))).toBe('a b c d e g');
});
