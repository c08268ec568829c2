/*
 * Calls the handlers for pages as a page would, with malformed arguments and with answers that
 * fail or break off. It compares what reaches the test cloud, or what the page gets back, with
 * what was asked.
 */
import { captureSampleRate } from '@common/voice/pcm';
import { buildWAVFromPCM16, wavHeaderBytes } from '@common/voice/wav';
import { meetingsUnderTest } from '@dev/testing/underTest/meetingsUnderTest';
import { desktop } from '@platform/desktop';
import { expect, it } from 'vitest';
import { meetingsCalls } from './meetingsRequests';

async function callsUnderTest() {
  const { manager, cloud } = await meetingsUnderTest();
  const page = desktop().windows.create({ width: 1, height: 1 }).webContents;
  return { calls: meetingsCalls(manager), page, traffic: cloud.traffic };
}

it('tidies what a page asks for, and keeps an id inside its path segment', async () => {
  const { calls, page, traffic } = await callsUnderTest();
  // The first date lacks its zeros and is dropped, the unknown status becomes 'open', and 0 is not
  // false, so undated tasks stay included.
  await calls.listTasks(page, { from: '2026-1-5', to: '2026-01-09', status: 'closed', includeUndated: 0 });
  await calls.listMeetings(page, { from: '', to: 5, limit: 500 });
  // The slash is encoded, so this id stays one segment. The bare '..' below is no valid id and
  // sends nothing, which is why four calls make three requests.
  expect(await calls.getMeeting(page, '../tasks')).toEqual({ ok: true, value: null });
  expect(await calls.getMeeting(page, '..')).toEqual({ ok: true, value: null });
  expect(traffic.received('GET *').map(({ path, query }) => [path, query])).toEqual([
    ['/tasks', { to: '2026-01-09', status: 'open', includeUndated: 'true' }],
    ['/meetings', { limit: '200' }],
    ['/meetings/..%2Ftasks', {}],
  ]);
});

// One second is 32,000 bytes, so the range runs from 160,000 (5 seconds) to 2,880,000 (90
// seconds), header included.
it.each([
  [159_999, false],
  [160_000, true],
  [2_880_001, false],
])('takes a voice print of %i bytes: %s', async (bytes, isEnrolled) => {
  const { calls, page } = await callsUnderTest();
  const wav = buildWAVFromPCM16(new Uint8Array(bytes - wavHeaderBytes), captureSampleRate);
  expect(await calls.enrollVoice(page, wav)).toMatchObject({ isEnrolled });
});

it('looks for a typed task whose answer was lost, and tells a doubt from a refusal', async () => {
  const { calls, page, traffic } = await callsUnderTest();
  const add = (title: string) => calls.addTask(page, title, null);
  // The task was created but its answer broke off, and looking for it settles the doubt.
  traffic.cutOff('POST /tasks', { afterBytes: 1, times: 1 });
  expect(await add('Buy stamps')).toEqual({ ok: true, value: 'added' });

  // A 403 is a clear refusal, so the task of the same title from the step before doesn't count as
  // this one.
  traffic.fail('POST /tasks', 403, { message: 'Full', times: 1 });
  expect(await add('Buy stamps')).toEqual({ ok: false, error: 'Full' });

  traffic.fail('POST /tasks', 504, { times: 1 });
  expect(await add('Buy milk')).toEqual({ ok: true, value: 'unconfirmed' });

  // Now the search is cut off too, and the doubt remains.
  traffic.cutOff('* /tasks', { afterBytes: 1 });
  expect(await add('Buy bread')).toEqual({ ok: true, value: 'unconfirmed' });
});
