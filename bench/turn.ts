import { percentile } from '@dev/harness/frameTimes';
import { cloudWaitMs, spokenTurnTimer } from '@dev/harness/spokenTurnTimes';
import { withPavu } from '@dev/harness/startPavu';

const turnCount = 30;
/** Without a graphics card, drawing the orb at full rate would be most of what is measured. */
const framesPerSecond = 20;

await withPavu({ desktop: { framesPerSecond } }, async (pavu, cloud) => {
  const timeSpokenTurns = await spokenTurnTimer(pavu, cloud);
  const { firstAudioMs, stopMs } = await timeSpokenTurns(turnCount);
  const ratios = firstAudioMs.map((waitMs) => waitMs / cloudWaitMs);

  const figures = {
    'turn.ratio': { measured: percentile(ratios, 0.5), atMost: 1.15 },
    'turn.p95Ratio': { measured: percentile(ratios, 0.95), atMost: 1.3 },
    'turn.stopMs': { measured: percentile(stopMs, 0.95), atMost: 100 },
  };
  console.table(figures);
  if (Object.values(figures).some(({ measured, atMost }) => measured > atMost)) process.exitCode = 1;
});
