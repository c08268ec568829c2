/*
 * Checks with a whole companion that news is notified at once but spoken one piece per pause, and
 * that waiting ends at its deadline or at a sign-out.
 */
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { getFrontmostAppName } from '@main/screen/probes/frontApp';
import { afterEach, expect, it, vi } from 'vitest';
import type { Announcement } from './announcer';

vi.mock('@main/screen/probes/frontApp', { spy: true });
afterEach(() => void vi.mocked(getFrontmostAppName).mockReset());

function news(turnId: string, waitMs = 20_000): Announcement {
  const patience = { waitMs, stepMs: 5 };
  return { title: turnId, body: '', route: { view: 'tasks' }, instruction: `(${turnId})`, turnId, patience };
}

it('notifies at once, and gives each piece of news a pause of its own', async () => {
  const { companion, cloud, brain, spoken, finishSpeaking } = await companionUnderTest();
  brain.answer(() => true, 'news.');
  const [first, second] = ['first', 'second'].map((turnId) => companion.announcer.announce(news(turnId)));
  expect(cloud.fake.notifications.show).toHaveBeenCalledTimes(2);

  // Both pieces have been waiting side by side, yet only one is heard until finishSpeaking makes
  // the next pause.
  await first;
  expect(spoken()).toEqual(['news.']);
  finishSpeaking();
  await second;
  expect(brain.asked.map(({ userText }) => userText)).toEqual(['(first)', '(second)']);
});

it('keeps quiet during a call until its patience ends or the user signs out', async () => {
  const { companion, brain } = await companionUnderTest();
  // The leading space checks that the name is trimmed before it is matched.
  vi.mocked(getFrontmostAppName).mockResolvedValue(' FaceTime');
  await companion.announcer.announce(news('brief', 30));
  // With Infinity the deadline never comes, so this promise resolves only if signing out drops the
  // wait.
  const waiting = companion.announcer.announce(news('private', Infinity));
  companion.account.emit('userChanged', null);
  await waiting;
  expect(brain.asked).toEqual([]);
});
