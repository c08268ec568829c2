/*
 * Runs a fake brain that writes one file, then asks for files through the same handlers that a
 * page's requests reach. Paths outside the workspace are tried first and must have no effect on
 * the desktop; after that the spark's own file is opened, previewed and copied.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { serveOperations } from '@bridge/mainSide';
import { toolCall } from '@dev/cloud/brain/replyParts';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { sparksUnderTest } from '@dev/testing/underTest/sparksUnderTest';
import { expect, test, vi } from 'vitest';
import { sparkActions, sparkCalls } from './sparkRequests';

test("a page reaches a spark's own files and no others", async () => {
  const { brain, spawn, until, manager, cloud } = await sparksUnderTest();
  brain.willReply(toolCall('write_file', { path: 'a.md', content: 'hi' }));
  const agentId = spawn();
  const { workspacePath } = await until(agentId, 'done');
  const host = {
    agentManager: manager,
    putSettingsBoxAway: vi.fn(),
    // Runs the work straight away, as there is no box to keep open here.
    withSettingsBoxKeptOpen: <Value>(work: () => Promise<Value>) => work(),
  };
  const { messaging, links, dialogs } = cloud.fake;
  serveOperations(messaging, sparkCalls(host));
  const page = { id: 1, isDestroyed: () => false, send: vi.fn(), startFileDrag: vi.fn() };
  const call = (channel: string, ...args: unknown[]) => messaging.invoke(page, `agents:${channel}`, ...args);
  const open = (path: string) => sparkActions(host).openAgentFile({ type: 'openAgentFile', agentId, path });

  // The second path begins with the workspace path and then climbs out of it, so comparing
  // prefixes alone would let it through.
  for (const foreign of ['/etc/hosts', `${workspacePath}/../a.md`]) {
    open(foreign);
    expect(await call('preview-file', agentId, foreign)).toMatchObject({
      reason: 'That file isn’t part of this spark.',
    });
    expect(await call('copy-files', agentId, foreign)).toMatchObject({ status: 'failed' });
  }
  // Counts calls so far, so it has to stand before the part that opens the spark's own file.
  expect(
    [links.openPath, dialogs.chooseFolder, host.putSettingsBoxAway].flatMap(({ mock }) => mock.calls.length),
  ).toEqual([0, 0, 0]);

  const path = join(workspacePath, 'a.md');
  open(path);
  expect(links.openPath).toHaveBeenCalledWith(path);
  expect(await call('preview-file', agentId, path)).toMatchObject({ text: 'hi' });
  // 'cancelled' shows that the path was accepted and the dialog gave no folder; a foreign path
  // ends as 'failed'.
  expect(await call('copy-files', agentId, path)).toMatchObject({ status: 'cancelled' });

  const destination = temporaryFolder();
  dialogs.chooseFolder.mockResolvedValue(destination);
  // Without a path the whole workspace is copied, so a.md lies in a folder below the destination
  // and the listing has to be recursive.
  expect(await call('copy-files', agentId)).toMatchObject({ status: 'copied' });
  expect(readdirSync(destination, { recursive: true })).toContainEqual(expect.stringMatching(/find-a-desk[/\\]a\.md$/));
  // Blank text must not start a spark.
  expect(await call('spawn', '   ')).toBeNull();
});
