import { deskTask } from '@dev/testing/samples/deskRecords';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { expect, it } from 'vitest';
import { taskFinishedAnnouncement, watchHitAnnouncement } from './deskAnnouncements';
import { giveToDesk } from './giveToDesk';

it('files a job under its place when there is one, and tells the brain of a refusal', async () => {
  const { companion, cloud } = await companionUnderTest();
  await Promise.all([companion.placesManager.refresh(), companion.deskManager.refresh()]);

  const { text } = await giveToDesk(companion, { task: 'find a hotel', place: 'lisbon' });
  expect(text).toMatch(/^The Desk has it \(dt_\w+\); it's signed in on beanshop.example, power.example\./);

  cloud.traffic.fail('POST /me/desk/tasks', 429, { message: 'Too many jobs' });
  expect(await giveToDesk(companion, { task: 'find a tent', place: 'Atlantis' })).toEqual({
    text: "The Desk couldn't take it: Too many jobs. Say so in a few words.",
    isError: true,
  });
  expect(cloud.traffic.received('POST /me/desk/tasks').map(({ body }) => body)).toEqual([
    { text: 'find a hotel', placeId: 'pl_lisbontrip' },
    { text: 'find a tent' },
  ]);
});

it.each([
  ['Check price: below 100', 'SEEN: 95\nNOTE: hurry', 'Tent', { title: 'Tent: price', body: 'hurry' }],
  ['check : anything', 'SEEN: 95', undefined, { title: 'your watch', body: '95' }],
  ['Tickets\nCheck: daily', 'HIT: yes', undefined, { title: 'Tickets', body: 'Your Desk spotted it' }],
])('words the hit of %j', (text, summary, placeName, notice) => {
  expect(watchHitAnnouncement(deskTask(text, 'done', { summary }), placeName)).toMatchObject(notice);
});

it('does not pass a job that stopped off as finished', () => {
  expect(taskFinishedAnnouncement(deskTask('renew my books\nboth', 'failed'))).toMatchObject({
    title: 'Your Desk stopped',
    body: 'renew my books',
    instruction: expect.stringContaining('could not finish the job "renew my books". what it said: nothing'),
  });
});
