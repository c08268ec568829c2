import { writeFileSync } from 'node:fs';
import type { CloudWay } from '@dev/cloud/frame/cloudStore';
import { type StandInCloud, startStandInCloud } from '@dev/cloud/standInCloud';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { type PavuOptions, runPavu } from '@dev/harness/startPavu';
import { lacks, type MachineNeed } from '@dev/testing/machineNeeds';
import { test as base, expect } from '@playwright/test';

interface Fixtures {
  /** For every test of a file or group: `test.use({ pavuOptions: { isFresh: true } })`. */
  pavuOptions: PavuOptions;
  cloudWay: CloudWay;
  cloud: StandInCloud;
  /** Starts the app when the test says so, for one that first prepares the cloud. */
  startPavu(options?: PavuOptions): Promise<RunningPavu>;
  /** The app, started before the test. */
  pavu: RunningPavu;
}

/** Enough to see everything move, and few enough for several journeys to share a machine. */
const framesPerSecond = 20;

export const test = base.extend<Fixtures>({
  pavuOptions: [{}, { option: true }],

  cloudWay: ['demo', { option: true }],

  async cloud({ cloudWay }, use) {
    const cloud = await startStandInCloud({ way: cloudWay });
    await use(cloud);
    await cloud.close();
  },

  async startPavu({ cloud, pavuOptions }, use, testInfo) {
    const testEnded = Promise.withResolvers<void>();
    const runs: Promise<void>[] = [];

    async function review(pavu: RunningPavu): Promise<void> {
      expect.soft(pavu.crashes, 'errors that nothing caught').toEqual([]);
      if (testInfo.status === testInfo.expectedStatus) return;
      writeFileSync(testInfo.outputPath('pavu.log'), pavu.log);
      // There is no picture to take when the journey has quit the app.
      await pavu.picture(testInfo.outputPath('desktop.png')).catch(() => {});
    }

    await use((options) => {
      const started = Promise.withResolvers<RunningPavu>();
      const chosen = { ...pavuOptions, ...options };
      const run = runPavu(
        cloud,
        { ...chosen, desktop: { framesPerSecond, isOffline: true, ...chosen.desktop } },
        async (pavu) => {
          started.resolve(pavu);
          await testEnded.promise;
          await review(pavu);
        },
      );
      runs.push(run.catch(started.reject));
      return started.promise;
    });
    testEnded.resolve();
    await Promise.all(runs);
  },

  async pavu({ startPavu }, use) {
    await use(await startPavu());
  },
});

/** Skips the running journey, with the reason, on a Mac or a PC that lacks this. */
export function needs(need: MachineNeed): void {
  test.skip(...lacks(need));
}

export { expect };
