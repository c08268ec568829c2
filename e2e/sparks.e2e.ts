import { spawnSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentStatus } from '@common/sparks/agentsState';
import { fault, toolCall } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { addAppAccount, connectedApps } from '@dev/cloud/integrations/connectedApps';
import { phone } from '@dev/cloud/phoneRelay';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import type { StandInCloud } from '@dev/cloud/standInCloud';
import { openControlCenter } from '@dev/harness/controlCenter';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { waitFor } from '@dev/harness/waitFor';
import { expect, needs, test } from './fixtures';

const isSpark = ({ purpose }: { purpose?: string }) => purpose === 'agent';

test.beforeEach(({ cloud }) => {
  cloud.stateOf(cloudVoice).charactersPerSecond = 300;
});

/** The newest spark, once it has the status. */
async function sparkThatIs(status: AgentStatus, pavu: RunningPavu): Promise<AgentDetail> {
  const { agents } = await pavu.waitForState(({ agents }) => agents.summaries[0]?.status === status);
  return waitFor('its detail', () => pavu.bridge('getAgentDetail', agents.summaries[0]?.id ?? ''));
}

function voiced(cloud: StandInCloud): string {
  return cloud
    .stateOf(cloudVoice)
    .spoken.map(({ text }) => text.trim())
    .join(' ');
}

function processesWith(marker: string): string[] {
  return spawnSync('pgrep', ['-f', marker], { encoding: 'utf8' }).stdout.match(/\d+/g) ?? [];
}

test('a spark sent by voice works, asks, is answered in its chat, and is announced with its card', async ({
  startPavu,
  cloud,
}) => {
  needs('bubblewrap');
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });
  const brain = cloud.stateOf(standInBrain);
  expect(await pavu.ask('send a spark to compare standing desks')).toMatchObject({ pavuText: 'a spark is on it.' });

  const asking = await sparkThatIs('needs_you', pavu);
  expect(asking.context).toMatchObject({ appName: 'Letters', screenshotThumbnail: expect.stringMatching(/^data:/) });
  expect(asking.timeline).toContainEqual(
    expect.objectContaining({ stepKind: 'command', exitCode: 0, detail: expect.stringMatching(/Tern.*Halden/s) }),
  );
  await expect.poll(() => voiced(cloud)).toContain('what matters more to you');
  expect(brain.asked.at(-1)?.context).toMatch(/<sparks>\nwaiting on the user:/);

  // A result that is seen in the open chat is not announced, so the brain waits until the box is gone.
  const releaseBrain = cloud.traffic.hold('POST /brain/messages');
  const box = await openControlCenter(pavu, 'Sparks');
  await box.getByRole('region', { name: 'Needs you' }).getByRole('button').first().click();
  await box.getByRole('textbox', { name: 'Type your answer…' }).fill('a large top');
  await pavu.display().keyboard.press('Enter');
  await sparkThatIs('working', pavu);
  await pavu.clickOrb();
  await box.waitFor({ state: 'hidden' });
  releaseBrain();
  const done = await sparkThatIs('done', pavu);
  expect(readFileSync(join(done.workspacePath, 'report.md'), 'utf8')).toContain('The Halden Pro has the largest top.');

  await expect.poll(() => voiced(cloud)).toContain("it's on your screen");
  expect(brain.asked.at(-1)?.turnId).toBe(done.summary.id);
  const card = pavu.overlay.locator('[data-paper]');
  await expect(card).toContainText('Tern Compact · $319');
  expect(pavu.log).not.toContain('Spark card notes');

  const turn = await pavu.turnStartedBy(() =>
    pavu.click(pavu.overlay.getByRole('button', { name: 'open the full report' })),
  );
  expect(turn.pavuText).toBe("it's open.");
  expect(brain.asked.at(-1)?.context).toContain('user has heard it');
  expect(JSON.stringify(await pavu.process.control('record'))).toContain(join(done.workspacePath, 'report.md'));
  expect(
    cloud
      .stateOf(phone)
      .events.map(({ status }) => status)
      .slice(-3),
  ).toEqual(['needs_you', 'working', 'done']);
});

test('a spark that is stopped in the middle of a command leaves no process behind', async ({ pavu, cloud }) => {
  needs('bubblewrap');
  const marker = `${600 + Math.random()}`;
  const command = `sleep ${marker} & setsid sleep ${marker} & (trap '' TERM; sleep ${marker})`;
  cloud.stateOf(standInBrain).answer(isSpark, toolCall('run_command', { command }));
  await pavu.ask('send a spark to wait for a long time');
  await expect.poll(() => processesWith(`^sleep ${marker}`)).toHaveLength(3);

  await pavu.ask('stop the spark');
  expect((await sparkThatIs('stopped', pavu)).summary.statusDetail).toBe('Stopped by you.');
  await expect.poll(() => processesWith(marker)).toEqual([]);
});

test('a spark that is cut off by a restart can be resumed, and repeats nothing', async ({ pavu, cloud }) => {
  const brain = cloud.stateOf(standInBrain);
  const append = (content: string) => toolCall('append_file', { path: 'log.txt', content });
  brain.willReply(append('before '), fault.stall(), append('after'), toolCall('finish', { summary: 'Both written.' }));
  await pavu.bridge('spawnAgent', 'write two words', false, null);
  await expect.poll(() => brain.asked.length).toBe(2);

  await pavu.restart();
  const { summary, workspacePath } = await sparkThatIs('stopped', pavu);
  expect(summary.statusDetail).toBe('Pavu restarted');
  await pavu.waitForState(({ agents }) => agents.brainSupport === 'full');
  await pavu.send({ type: 'resumeAgent', agentId: summary.id });
  await sparkThatIs('done', pavu);
  expect(readFileSync(join(workspacePath, 'log.txt'), 'utf8')).toBe('before after');
});

test('"brief me" from the phone starts a briefer that can only read, and the brief is told', async ({
  startPavu,
  cloud,
}) => {
  addAppAccount(cloud.stateOf(connectedApps), 'gmail', 'sam@example.com');
  const pavu = await startPavu();
  await pavu.waitForState(({ morningBrief }) => morningBrief.hasSources);
  cloud.stateOf(phone).tasks.push({ id: randomUUID(), text: 'brief me' });
  await pavu.process.control('emitPowerEvent', 'resume');

  await sparkThatIs('done', pavu);
  const { asked } = cloud.stateOf(standInBrain);
  expect(asked[0]?.context).toContain("sent from the user's phone");
  const briefer = asked.find(isSpark);
  expect(briefer?.userText).toContain("The user's own task list");
  expect(briefer?.toolNames).toContain('GMAIL_FETCH_EMAILS');
  expect(briefer?.toolNames.filter((name) => /SEND|command|web|remember/.test(name))).toEqual([]);
  expect(briefer?.toolNames.filter((name) => /_(?:place|list|thing|loop)$/.test(name))).toEqual(['show_place']);
  expect((await pavu.state()).morningBrief.lastBriefDate).not.toBeNull();
  await expect.poll(() => voiced(cloud)).toContain('your morning briefer is done');
});
