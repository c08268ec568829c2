/*
 * Builds the memory that the demo starts with: a profile, facts, one learned procedure and two
 * past exchanges, with times counted back from one given moment. Small helpers fill in the fields
 * that the samples share. The records agree with each other, so a change to one time may need a
 * change to another.
 */
import { formatShortDate } from '@common/dates';
import { dayMs, hourMs } from '@common/durations';
import type { MemoryEpisode, MemoryFact } from '@common/memory/memoryRecords';
import type { MemoryImportPayload } from '@main/memory/memoryStore';

/** What the demo's Robin is known for, dated back from `now`. */
export function sampleMemory(now: number): MemoryImportPayload {
  const daysAgo = (days: number) => now - days * dayMs;
  // more is spread last, so it can replace a default: the Lisbon fact holds from 40 days ago but
  // was created 9 days ago.
  const fact = (
    id: string,
    statement: string,
    category: string,
    days: number,
    more: Partial<MemoryFact> = {},
  ): MemoryFact => ({
    ...{ id, statement, category, validTo: null, retiredReason: null, salience: 0.6 },
    ...{ validFrom: daysAgo(days), createdAt: daysAgo(days), ...more },
  });
  const moment = (
    id: string,
    hours: number,
    userText: string,
    pavuText: string,
    toolsUsed: string[] = [],
  ): MemoryEpisode => ({
    ...{ id, userText, pavuText, toolsUsed },
    ...{ occurredAt: now - hours * hourMs, appName: 'Letters' },
  });

  // Porto stops being valid at the very moment Lisbon starts, 40 days ago. Likewise the lesson of
  // 48 hours ago falls at the same time as the procedure's update two days ago. No item carries a
  // vector.
  return {
    profile: 'Robin designs exhibitions, lives in Lisbon and likes short answers. (This is sample data for the demo.)',
    facts: [
      fact('f_5a3e0001', 'Robin lives in Lisbon.', 'personal', 40, { createdAt: daysAgo(9) }),
      fact('f_5a3e0002', 'Robin lives in Porto.', 'personal', 300, {
        validTo: daysAgo(40),
        retiredReason: 'moved house',
      }),
      fact('f_5a3e0003', 'Robin signs work mail with a first name only.', 'preference', 6),
      fact('f_5a3e0004', 'The lighthouse exhibition opens in spring.', 'project', 2),
    ],
    procedures: [
      {
        id: 'p_5a3e0001',
        title: 'file the energy bill',
        steps: [
          `taught by the user on ${formatShortDate(daysAgo(2))}: do it right away when they say "file the energy bill".`,
          '1. In Letters, click "Harbor Energy (button)".',
          '2. Click "Archive (button)".',
        ].join('\n'),
        appName: 'Letters',
        updatedAt: daysAgo(2),
      },
    ],
    episodes: [
      moment('e_5a3e0001', 48, 'watch this: file the energy bill', "got it. i'll open the bill and archive it.", [
        'start_watching',
      ]),
      moment('e_5a3e0002', 26, 'when is the lighthouse exhibition opening?', 'in spring. you told me that yourself.', [
        'recall',
      ]),
    ],
  };
}
