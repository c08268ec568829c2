/*
 * Pins down the trail's summary line and its choice of rows, using timelines built from sample
 * steps and progress titles.
 */
import { progress, sparkTimeline, step } from '@dev/testing/samples/sparkTimeline';
import { expect, test } from 'vitest';
import { describeSteps, trailRows } from './trailItems';

test('steps are counted by kind, and a failed one twice', () => {
  // Memory and other both count as files, which gives "2 files"; the failed command appears under
  // "1 command" and again under "1 failed".
  const steps = sparkTimeline(
    step('command', 'error'),
    step('web_search'),
    step('web_fetch'),
    step('web_search'),
    step('memory'),
    step('other'),
  );
  expect(describeSteps(steps)).toBe('2 searches · 1 page read · 2 files · 1 command · 1 failed');
});

test('a title is a row only where it heads a step, and only the first can be hidden', () => {
  // "idle" is followed by another title and "last" by nothing, so neither heads a step.
  const items = sparkTimeline(progress('idle'), progress('read'), step(), progress('write'), step(), progress('last'));
  const titles = (isLeadingTitleShown: boolean) => trailRows(items, isLeadingTitleShown).map(({ title }) => title);
  expect(titles(true)).toEqual(['read', 'file', 'write', 'file']);
  expect(titles(false)).toEqual(['file', 'write', 'file']);
  expect(trailRows(items.slice(2), false)).toHaveLength(3);
});
