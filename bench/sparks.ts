import type { CompanionState } from '@common/companion/companionState';
import type { BrainAsk } from '@dev/cloud/brain/brainAsk';
import { type BrainReply, pause, toolCall } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { median, reportFigures } from '@dev/harness/figures';
import { spokenTurnTimer } from '@dev/harness/spokenTurnTimes';
import { withPavu } from '@dev/harness/startPavu';

const sparkCount = 20;
const maximumSteps = 80;
const turnCount = 20;
/** Without a graphics card, drawing the orbs at full rate would be most of what is measured. */
const framesPerSecond = 20;

/** A step takes about three seconds, most of it streaming text. */
const stepPace = { firstTokenMs: 400, pieceCount: 30, pieceDelayMs: 80 };

/** Never finishes: it reports, writes, runs a real command and reads, in turn. */
function busySpark({ round }: BrainAsk): BrainReply {
  const calls = [
    toolCall('report_progress', { step: `Working through batch ${round}` }),
    toolCall('write_file', { path: `notes-${round}.md`, content: '- a line of what was found\n'.repeat(100) }),
    toolCall('run_command', { command: 'cat notes-*.md | wc -l' }),
    toolCall('list_files'),
  ];
  const text = Array.from({ length: stepPace.pieceCount }, () => ['and so on, ', pause(stepPace.pieceDelayMs)]).flat();
  return [pause(stepPace.firstTokenMs), ...text, calls[round % calls.length] ?? ''];
}

function workingCount({ agents }: CompanionState): number {
  return agents.summaries.filter(({ status }) => status === 'working').length;
}

await withPavu({ desktop: { framesPerSecond } }, async (pavu, cloud) => {
  const brain = cloud.stateOf(standInBrain);
  brain.answer(({ purpose }) => purpose === 'agent', ...Array.from({ length: maximumSteps }, () => busySpark));
  const timeSpokenTurns = await spokenTurnTimer(pavu, cloud);

  // The turns without sparks come before and after, so that a machine that warms up or slows down favours neither.
  const before = await timeSpokenTurns(turnCount / 2);
  for (let number = 1; number <= sparkCount; number++) {
    await pavu.bridge('spawnAgent', `Collect the notes of batch ${number}`, false, null);
  }
  await pavu.waitForState((state) => workingCount(state) === sparkCount);
  const during = await timeSpokenTurns(turnCount);
  if (workingCount(await pavu.state()) < sparkCount) throw new Error('Some sparks ended before the last turn.');
  await pavu.send({ type: 'stopAllAgents' });
  await pavu.waitForState((state) => workingCount(state) === 0);
  const after = await timeSpokenTurns(turnCount / 2);

  const aloneMs = median([...before.firstAudioMs, ...after.firstAudioMs]);
  const withSparksMs = median(during.firstAudioMs);
  reportFigures({
    'sparks.turnAloneMs': aloneMs,
    'sparks.turnWithSparksMs': withSparksMs,
    'sparks.turnRatio': { measured: withSparksMs / aloneMs, atMost: 1.1 },
  });
});
