import { withPavu } from '@dev/harness/startPavu';

const warmUpFrames = 60;
const measuredFrames = 600;
const maximumRestP95Ms = 2;

/** React reports every commit to the hook of its developer tools, if one is there when it loads. */
function countReactCommits(): void {
  const hook = { commitCount: 0, supportsFiber: true, inject: () => 1, onCommitFiberRoot: () => hook.commitCount++ };
  Reflect.set(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__', hook);
}

/** Runs in the page: the script time of each frame, summed over all its loops, and the commits meanwhile. */
function measureFrames(frameCount: number): Promise<{ scriptMs: number[]; commitsBefore: number; commits: number }> {
  const commitCount = (): number => Reflect.get(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__').commitCount;
  const commitsBefore = commitCount();
  const scriptMsByFrame = new Map<number, number>();
  const requestFrame = window.requestAnimationFrame;

  return new Promise((resolve) => {
    window.requestAnimationFrame = (callback) =>
      requestFrame((frameTimeMs) => {
        const startedAt = performance.now();
        callback(frameTimeMs);
        scriptMsByFrame.set(frameTimeMs, (scriptMsByFrame.get(frameTimeMs) ?? 0) + performance.now() - startedAt);
        if (scriptMsByFrame.size <= frameCount) return;
        window.requestAnimationFrame = requestFrame;
        const scriptMs = [...scriptMsByFrame.values()].slice(0, frameCount);
        resolve({ scriptMs, commitsBefore, commits: commitCount() - commitsBefore });
      });
  });
}

function percentile(values: number[], share: number): number {
  const value = values.toSorted((first, second) => first - second)[Math.floor(values.length * share)] ?? 0;
  return Number(value.toFixed(2));
}

await withPavu({}, async (pavu) => {
  const overlay = await pavu.frame('overlay');
  await overlay.page().addInitScript(countReactCommits);
  await overlay.goto(overlay.url());
  await overlay.locator('[data-orb] canvas').waitFor();

  const { scriptMs, commitsBefore, commits } = await overlay.evaluate(measureFrames, warmUpFrames + measuredFrames);
  if (commitsBefore === 0) throw new Error('React did not report its first render, so none can be counted.');

  const restMs = scriptMs.slice(warmUpFrames);
  const restP95Ms = percentile(restMs, 0.95);
  console.table({
    'overlay.restMedianMs': percentile(restMs, 0.5),
    'overlay.restP95Ms': restP95Ms,
    'overlay.restReactRenders': commits,
  });
  if (restP95Ms > maximumRestP95Ms || commits > 0) process.exitCode = 1;
});
