import { median, percentile, reportFigures } from '@dev/harness/figures';
import { cloudWaitMs, pacedWaitMs, spokenTurnTimer, writeAtModelPace } from '@dev/harness/spokenTurnTimes';
import { withPavu } from '@dev/harness/startPavu';

const turnCount = 30;
const pacedTurnCount = 10;
/** Without a graphics card, drawing the orb at full rate would be most of what is measured. */
const framesPerSecond = 20;

await withPavu({ desktop: { framesPerSecond } }, async (pavu, cloud) => {
  const timeSpokenTurns = await spokenTurnTimer(pavu, cloud);
  const { firstAudioMs, stopMs } = await timeSpokenTurns(turnCount);
  const ratios = firstAudioMs.map((waitMs) => waitMs / cloudWaitMs);
  // Changes the cloud for every turn that follows, so the turns at the plain pace have to come
  // first.
  writeAtModelPace(cloud);
  const paced = await timeSpokenTurns(pacedTurnCount);

  reportFigures({
    'turn.ratio': { measured: median(ratios), atMost: 1.15 },
    'turn.p95Ratio': { measured: percentile(ratios, 0.95), atMost: 1.3 },
    'turn.stopMs': { measured: percentile(stopMs, 0.95), atMost: 100 },
    'turn.pacedRatio': median(paced.firstAudioMs) / pacedWaitMs,
  });
});
