/*
 * Checks the length and order of the stored list, and that a broken JSON column empties only its
 * own field.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { openDatabase } from '@main/shell/database';
import { userDataPath } from '@main/shell/userData';
import { expect, onTestFinished, test } from 'vitest';
import { LiveSession } from '../liveSession';
import { WhisperStore } from './whisperStore';

test('lists the newest fifty, and reads past a damaged column', () => {
  installFakeDesktop();
  const store = new WhisperStore();
  onTestFinished(() => store.close());
  const session = { ...new LiveSession().finish('sales', [], true), tasks: ['Call back'], questionsAsked: ['Why?'] };
  // Stores 51 sessions with rising starts, so w_50 is the newest and w_0 the one that falls off
  // the list.
  for (let index = 0; index <= 50; index++) store.insert({ ...session, id: `w_${index}`, startedAt: index }, true);
  const database = openDatabase(userDataPath('whisper', 'whisper.db'));
  // Breaks the column from outside, through a second connection to the same file.
  database.exec(`UPDATE whisper_sessions SET tasks_json = '[oops' WHERE id = 'w_50'`);
  database.close();

  const listed = store.list();
  expect([listed.length, listed.at(-1)?.id]).toEqual([50, 'w_1']);
  expect(listed[0]).toMatchObject({ id: 'w_50', tasks: [], questionsAsked: ['Why?'], hasTranscript: false });
  // Beyond the list's limit, a session can still be read by its id.
  expect(store.get('w_0')?.tasks).toEqual(['Call back']);
});
