import { expect, test } from 'vitest';
import { firstSentenceOf, notificationCopyFor } from './notificationCopy';
import { normalizeSparkRole, roleForRecord } from './sparkRole';
import { titleForTask } from './titleForTask';

test.each([
  ['the Influencer Scout', 'Influencer scout'],
  ['PDF Summarizer', 'PDF summarizer'],
  ['Chief Research Officer Bot', 'Chief research officer'],
  ['finder of Rome', 'Finder of Rome'],
  ['“Trip Planner!” ✈️', 'Trip planner'],
  ['my Deal-hunter', 'Deal-hunter'],
  ['International Procurement Specialist', 'International procurement'],
  ['Internationalization Administrator', null],
  ['✈️🎉!', null],
  ['a', null],
])('the role %j becomes %j', (given, role) => {
  expect(normalizeSparkRole(given)).toBe(role);
});

test.each([
  ['find the best flights to Lisbon', 'Trip planner'],
  ['summarize my inbox', 'Inbox sorter'],
  ['draft the weekly newsletter', 'Email writer'],
  ['a chair under $200', 'Shopping scout'],
  ['why are we uncompetitive', 'Competitor analyst'],
  ['tidy my plans', 'Helper'],
])('a spark on %j is known as %j until it has a role', (task, role) => {
  expect(roleForRecord({ role: null, title: '', task })).toBe(role);
});

test.each([
  ['can you find me cheap flights to Rome next week.', 'Find me cheap flights to Rome next'],
  ['please, find flights to Rome, then book one', 'Please, find flights to Rome'],
  ['hey Pavu, sort these:\na, b', 'Sort these'],
  ['  ', 'New spark'],
])('the task %j is titled %j', (task, title) => {
  expect(titleForTask(task)).toBe(title);
});

test.each([
  [
    'Shopping scout',
    'I found 5 grinders under 99.5 dollars. More later.',
    'Your shopping scout found 5 grinders under 99.5 dollars',
    'Open it to see everything.',
  ],
  ['CSV cleaner', 'Foundations are fine.', 'Your CSV cleaner is done', 'Foundations are fine.'],
  ['Rome guide', '', 'Your Rome guide is done', null],
  ['Plan maker', '', 'Your plan maker is done', null],
])('the notification for a %s', (role, summary, title, body) => {
  expect(notificationCopyFor('done', role, 'Plan a day in Rome', firstSentenceOf(summary))).toEqual({ title, body });
});
