/*
 * Tests spoken requests to steer, answer, stop, describe and open sparks, run against a real
 * manager with scripted brain replies. A stalled reply holds a spark at work for as long as a test
 * needs it. The tests check the sentence that comes back and also its effects, such as what
 * entered the timeline, which links were opened and whether the result counts as heard.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { fault, toolCall } from '@dev/cloud/brain/replyParts';
import { sparksUnderTest } from '@dev/testing/underTest/sparksUnderTest';
import type { SparkRequest } from '@main/brain/tools/sparkTools';
import { expect, test } from 'vitest';
import { runSparkRequest } from './runSparkRequest';

async function setUp() {
  const sparks = await sparksUnderTest();
  return { ...sparks, request: (request: SparkRequest) => runSparkRequest(sparks.manager, request) };
}

/**
 * toEqual compares the whole object, so a success with isError set to true would fail here.
 */
const success = (text: RegExp) => ({ text: expect.stringMatching(text) });
const failure = (text: RegExp) => ({ ...success(text), isError: true });

test('words reach a spark as its answer, as a note or as a follow-up, and a dropped message is an error', async () => {
  const { brain, spawn, until, untilAsked, request, detailOf } = await setUp();
  // The replies are used in turn: the question, then the result, then a stall that keeps the
  // follow-up running so that a note can reach it.
  brain.willReply(toolCall('ask_user', { question: 'Oak or pine?' }), 'Oak it is.', fault.stall());
  const id = spawn();
  expect(await request({ kind: 'steer', instruction: 'hurry' })).toEqual(failure(/did not reach .*getting started/));

  await until(id, 'needs_you');
  expect(await request({ kind: 'reply', text: 'oak' })).toEqual(success(/^Answered .*"Oak or pine\?"\) with "oak"/));
  await until(id, 'done');
  expect(await request({ kind: 'reply', text: 'pine' })).toEqual(failure(/it's done.*use steer_spark/));
  expect(await request({ kind: 'steer', instruction: 'add prices' })).toEqual(success(/picking the work up again/));
  await untilAsked(3);
  expect(await request({ kind: 'reply', text: 'in euros' })).toEqual(success(/went in as a note/));

  // The messages that were turned away, "hurry" and "pine", must leave no trace, and the answer
  // "oak" is not kept as a user item.
  const fromUser = detailOf(id).timeline.flatMap((item) => (item.kind === 'user' ? item.text : []));
  expect(fromUser).toEqual(['add prices', 'in euros']);
});

test('stopping names what was stopped', async () => {
  const { brain, spawn, until, request } = await setUp();
  // With each reply stalled, no spark finishes by itself, so the counts below depend on the stop
  // requests alone.
  brain.answer(() => true, fault.stall());
  expect(await request({ kind: 'stop', spark: 'all' })).toEqual({ text: 'No sparks are running.' });
  const [lamps] = ['Lamps', 'Chairs', 'Rugs'].map((title) => spawn({ title }));

  expect(await request({ kind: 'stop', spark: 'lamps' })).toEqual(success(/^Stopped the .* on "Lamps"/));
  await until(lamps ?? '', 'stopped');
  expect(await request({ kind: 'stop', spark: 'lamps' })).toEqual(success(/Nothing to stop/));
  // "All of them" has to work as "all" does, and the count is 2 because the lamps were stopped
  // before.
  expect(await request({ kind: 'stop', spark: 'All of them' })).toEqual(success(/^Stopped all 2 sparks: .*Chairs/));
});

test('a result is described and opened, which counts as hearing it', async () => {
  const { cloud, brain, manager, spawn, until, request } = await setUp();
  const write = (path: string, content: string) => toolCall('write_file', { path, content });
  // Each "é" takes 2 bytes in UTF-8. A preview reads up to 1401 × 4 = 5604 bytes, here 2802
  // characters, and cuts them to 1400, so the expected text ends in "…".
  brain.willReply([write('prices.csv', 'é'.repeat(5000)), write('report.md', '# Desks')], 'Two desks fit.');
  const id = spawn();
  const { workspacePath } = await until(id, 'done');
  const { openPath, showInFileManager } = cloud.fake.links;

  const { text } = await request({ kind: 'details' });
  expect(text).toContain(
    `result: Two desks fit.\nfiles: prices.csv, report.md\nstart of prices.csv:\n${'é'.repeat(1400)}\n…\n`,
  );
  expect(manager.reader.getSparkBriefing(id)?.heardAt).not.toBeNull();

  // "report" occurs in only one of the paths and so beats the CSV file, which would otherwise come
  // first as the likeliest result.
  expect(await request({ kind: 'open', file: 'the report' })).toEqual(success(/^Opened report.md .*1 other file too/));
  expect(openPath).toHaveBeenCalledWith(join(workspacePath, 'report.md'));
  openPath.mockRejectedValueOnce(new Error('no app'));
  // "photos" fits no file, so the likeliest result is tried, and the error of the failing opener
  // has to reach the answer.
  expect(await request({ kind: 'open', file: 'photos' })).toEqual(failure(/^Couldn't open prices.csv: no app/));

  expect(await request({ kind: 'open', revealInFinder: true })).toEqual({ text: 'Showed prices.csv in Finder.' });
  rmSync(join(workspacePath, 'prices.csv'));
  expect(await request({ kind: 'open', revealInFinder: true })).toEqual(failure(/no longer there/));
  // Just one call proves that the second request was turned down before the file manager was asked
  // to show a deleted file.
  expect(showInFileManager).toHaveBeenCalledOnce();
});

test('opening the folder of a spark at work does not silence the result that is to come', async () => {
  const { brain, manager, spawn, until, request } = await setUp();
  brain.willReply(fault.stall());
  const id = spawn();
  await until(id, 'working');
  expect(await request({ kind: 'open' })).toEqual(success(/^Opened the folder/));
  // heardAt has to stay null: if looking into the folder counted as hearing, the later result
  // would be taken for old news.
  expect(manager.reader.getSparkBriefing(id)?.heardAt).toBeNull();
});
