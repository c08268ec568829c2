/*
 * Exercises the memory host with a fake cloud whose requests can fail, wait or be cut off. Most
 * cases store something locally, move to the cloud and then check how the upload behaves when
 * something else happens at the same time. Since the host does much of this without being waited
 * for, results are polled, not read at once.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { dayMs } from '@common/durations';
import { eventually } from '@dev/testing/eventually';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { memoryHostUnderTest } from '@dev/testing/underTest/memoryHostUnderTest';
import { getSetting } from '@main/shell/settingsStore';
import { expect, it, vi } from 'vitest';
import { memoryCalls } from './memoryCalls';

/**
 * Holds a repeated tool and a typed text, so that the stored moment shows both the removal of
 * repeats and the redaction.
 */
const turn = {
  appName: 'Mail',
  userText: 'send it',
  pavuText: 'sent.',
  toolsUsed: ['click', 'Type pin: 4711', 'click'],
};
/**
 * A function, so that each poll reads the setting afresh.
 */
const importedUserIds = () => getSetting('cloudMemoryImportedUserIds');

it('records a spoken turn as a moment, unless nothing was said or memory is paused', async () => {
  const { memory, state } = await memoryHostUnderTest();
  // Of the three calls only the second is kept: this one has nothing but a blank to say, and the
  // last comes while memory is paused.
  memory.recordEpisode({ ...turn, pavuText: ' ' });
  memory.recordEpisode(turn);
  memory.setMemoryEnabled(false);
  memory.recordEpisode(turn);

  await expect.poll(() => state.getState()).toMatchObject({ memoryRevision: 1, memoryStats: { episodeCount: 1 } });
  expect(memory.memoryStore).toBeNull();
  // The active store still answers during the pause, as the memory window needs it to.
  expect((await memory.activeMemoryStore.getOverview()).episodes).toMatchObject([
    { toolsUsed: ['click', 'Type [redacted]'] },
  ]);
});

it('moves local memory to the cloud once, trying again after a failure', async () => {
  const { cloud, memory, state, moveToCloud } = await memoryHostUnderTest();
  const warn = vi.spyOn(console, 'warn');
  await memory.activeMemoryStore.remember({ statement: 'Likes tea.' });
  // Only the first import fails, so the next attempt can succeed without any change to the fake.
  cloud.traffic.fail('POST /memory/import', 503, { times: 1 });
  moveToCloud();
  await eventually(() =>
    expect(warn).toHaveBeenCalledWith(expect.stringContaining('upload failed'), expect.anything()),
  );
  expect(importedUserIds()).toEqual([]);

  memory.followAccountAndConfig();
  await expect.poll(importedUserIds).toEqual([cloud.user.id]);
  memory.followAccountAndConfig();
  await expect.poll(() => state.getState().memoryStats.factCount).toBe(1);
  // One failed and one successful import; the third call to follow the account sends nothing more.
  expect(cloud.traffic.received('POST /memory/import')).toHaveLength(2);
});

it('also uploads a write that fell back while an upload ran, and refuses to wipe meanwhile', async () => {
  const { cloud, inCloud, memory, moveToCloud } = await memoryHostUnderTest();
  await memory.activeMemoryStore.remember({ statement: 'Likes tea.' });
  // Keeps the import unanswered until `release` is called, so that what follows happens during the
  // upload.
  const release = cloud.traffic.hold('POST /memory/import');
  // Sends the next fact to the local store, because the cloud refuses it.
  cloud.traffic.fail('POST /memory/facts', 503);
  moveToCloud();
  await memory.activeMemoryStore.remember({ statement: 'Likes cake.' });
  expect(await memory.clearAllMemory()).toEqual({ isCleared: false, message: expect.stringContaining('busy') });

  release();

  // The second fact was not there when the import began, so two in the cloud means that a further
  // upload took it along.
  await expect.poll(() => inCloud.getStats()).toMatchObject({ factCount: 2 });
  await expect.poll(() => getSetting('cloudMemoryResyncSince')).toBeNull();
});

it('does not let a running upload bring a forgotten fact back', async () => {
  const { cloud, inCloud, memory, moveToCloud } = await memoryHostUnderTest();
  const { id } = await memory.activeMemoryStore.remember({ statement: 'Likes tea.' });
  // Leaves time for the forgetting to begin while the import is still under way.
  cloud.traffic.delay('POST /memory/import', 200);
  moveToCloud();

  await memory.forgetMemoryItem('fact', id);

  await expect.poll(importedUserIds).toHaveLength(1);
  // Asks the cloud itself, where a late import would have put the fact back.
  expect(await inCloud.getActiveFacts(5)).toEqual([]);
});

it('answers the window: a bounded timeline, and an export that is cancelled, saved or failed', async () => {
  const { cloud, memory, moveToCloud } = await memoryHostUnderTest();
  const calls = memoryCalls(memory);
  const page = cloud.fake.windows.create({ width: 1, height: 1 }).webContents;
  moveToCloud();

  // The first three are reversed, endless or not a number and never reach the cloud. The fourth
  // spans 500 days and is cut to the last 400, hence the single request from day 100.
  for (const [from, to] of [
    [2, 1],
    [0, Infinity],
    ['0', 1],
    [0, 500 * dayMs],
  ])
    await calls.getMemoryTimeline(page, from, to);
  expect(cloud.traffic.received('GET /memory/timeline')).toMatchObject([
    { query: { from: `${100 * dayMs}`, limit: '200' } },
  ]);

  expect(await calls.exportMemory(page)).toEqual({ status: 'cancelled', filePath: null, message: null });
  const filePath = join(temporaryFolder(), 'export.json');
  cloud.fake.dialogs.chooseSavePath.mockResolvedValue(filePath);
  expect(await calls.exportMemory(page)).toEqual({ status: 'saved', filePath, message: null });
  cloud.traffic.cutOff('GET /memory/export');
  expect(await calls.exportMemory(page)).toMatchObject({
    status: 'failed',
    message: expect.stringContaining("Couldn't reach"),
  });
  // Reads the file after the failed export to the same path, which shows that the earlier one is
  // still whole. Joining the keys checks their order too.
  expect(Object.keys(JSON.parse(readFileSync(filePath, 'utf8'))).join()).toBe(
    'exportedAt,profile,lastDreamAt,facts,procedures,episodes,events',
  );
});
