/*
 * Calls the page-facing Desk functions with good and bad arguments and then looks at the requests
 * that reached the cloud. This shows both what the page is told and what was refused, cut or
 * dropped on the way.
 */
import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { deskUnderTest } from '@dev/testing/underTest/deskUnderTest';
import { expect, it } from 'vitest';
import { deskCalls } from './deskCalls';

const page = { id: 1, isDestroyed: () => false, send() {}, startFileDrag() {} };

async function callsUnderTest() {
  const { cloud, desk } = await deskUnderTest();
  return { cloud, calls: deskCalls(desk) };
}

it('forgets every site only when asked with null', async () => {
  const { cloud, calls } = await callsUnderTest();
  // A missing, blank or malformed domain must be an error, since a fallback to null would forget
  // every site.
  for (const domain of [undefined, '', ' ', '.', '..', 'a/..', 7, {}]) {
    expect(await calls.forgetDeskSite(page, domain)).toEqual({ ok: false, error: 'Which site?' });
  }
  await calls.forgetDeskSite(page, 'power.example');
  await calls.forgetDeskSite(page, null);
  // Only the two valid calls may show up here, so none of the refused values led to a request.
  const paths = cloud.traffic.received('DELETE *').map(({ path }) => path);
  expect(paths).toEqual(['/me/desk/sites/power.example', '/me/desk/sites']);
});

it("keeps an approval's id to one segment of the path, and takes a 404 for no picture", async () => {
  const { cloud, calls } = await callsUnderTest();
  for (const id of ['', '.', '..']) expect(await calls.getDeskImage(page, 'approval', id)).toMatchObject({ ok: false });
  // The slash and the question mark are encoded, so the id stays inside the approvals path. The
  // cloud knows no such approval, and its 404 comes back as a null picture.
  expect(await calls.getDeskImage(page, 'approval', '../files/x?')).toEqual({ ok: true, value: null });
  const paths = cloud.traffic.received('GET /me/desk/*').map(({ path }) => path);
  expect(paths).toEqual(['/me/desk/approvals/..%2Ffiles%2Fx%3F/screenshot']);
});

it('cuts what is too long and drops what is malformed', async () => {
  const { cloud, calls } = await callsUnderTest();
  expect(await calls.addDeskTask(page, ' \n', undefined)).toEqual({ ok: false, error: 'Say what to do.' });
  // 'allow' is not one of the known decisions, so nothing is sent.
  expect(await calls.decideDeskApproval(page, 'da_1', 'allow', undefined)).toEqual({
    ok: false,
    error: 'No decision.',
  });

  // The text loses its outer spaces and is then cut from 5000 to 4000 characters. The numeric
  // followUpOf is dropped, and so is fromVoice, so a page cannot pass a job off as spoken.
  await calls.addDeskTask(page, ` ${'x'.repeat(5000)} `, { placeId: 'pl_1', followUpOf: 4, fromVoice: true });
  // Answers must be lists of text, so this single text is left out, though the decision itself is
  // sent.
  await calls.decideDeskApproval(page, 'da_1', 'answer', { time: 'soon' });
  // The recipe is left out of the request because the page is taken over as it stands.
  await calls.startDeskLive(page, ' shop.example ', 'beanshop', true);
  expect(cloud.traffic.received('POST /me/desk/*').map(({ body }) => body)).toEqual([
    { text: 'x'.repeat(4000), placeId: 'pl_1' },
    { decision: 'answer' },
    { site: 'shop.example', page: true },
  ]);

  // The empty search and the unknown order field are both left out of the query.
  await calls.getDeskHistory(page, { q: '', before: 'dt_sample3', order: 'oldest' });
  expect(cloud.traffic.received('GET /me/desk/history')[0]?.query).toEqual({ before: 'dt_sample3' });
});

// Type matching ignores case, and 2,000,000 bytes is the last size that is shown. The spreadsheet
// type contains "xml" but must not be previewed as text.
it.each([
  ['application/JSON', 2_000_000, true],
  ['application/json', 2_000_001, false],
  ['application/pdf', 10, false],
  ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 10, false],
])('previews %s of %i bytes as text: %s', async (mime, size, isText) => {
  const { cloud, calls } = await callsUnderTest();
  const body = 'x'.repeat(size);
  cloud.traffic.intercept('GET /me/desk/files/*', () => new Response(body, { headers: { 'content-type': mime } }));
  expect(await calls.readDeskFile(page, 'df_1')).toEqual({ ok: true, value: { text: isText ? body : null, mime } });
});

it('proposes a bare name, and downloads only once a place is chosen', async () => {
  const { cloud, calls } = await callsUnderTest();
  const { chooseSavePath } = cloud.fake.dialogs;
  // Null is what the dialog gives when the user cancels.
  chooseSavePath.mockResolvedValue(null);
  // The first name keeps only what follows its last separator. The second leaves '..' and the
  // third nothing, so both become 'file'.
  for (const name of ['a/b\\c.txt', 'a/..', undefined]) {
    expect(await calls.saveDeskFile(page, 'df_sample0', name)).toEqual({ ok: true, value: null });
  }
  expect(chooseSavePath.mock.calls.map(([{ defaultPath }]) => basename(defaultPath))).toEqual([
    'c.txt',
    'file',
    'file',
  ]);
  // Three cancelled saves must not have downloaded anything.
  expect(cloud.traffic.received('GET /me/desk/files/*')).toEqual([]);

  const path = join(temporaryFolder(), 'trains.csv');
  chooseSavePath.mockResolvedValue(path);
  expect(await calls.saveDeskFile(page, 'df_sample0', 'trains.csv')).toEqual({ ok: true, value: path });
  expect(readFileSync(path, 'utf8')).toContain('08:39,11:28,€31');
});
