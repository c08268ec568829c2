/*
 * Checks title and body for a failed and a ready write-up when there is no summary, the case in
 * which the body needs a fixed sentence.
 */
import { expect, test } from 'vitest';
import { writeUpNotice } from './writeUpNotice';

test.each([
  ['failed', 'Interview: write-up failed', 'The whispers are kept.'],
  ['ready', 'Interview: write-up ready', 'Open Whisper to see it.'],
] as const)('a write-up without a summary that is %s says so', (status, title, body) => {
  const notice = writeUpNotice({ id: 'w_1', title: 'Interview', status, summary: null });
  expect(notice).toMatchObject({ title, body: expect.stringContaining(body) });
});
