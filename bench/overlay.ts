/*
 * Measures what the overlay costs at rest, with only its orb on show: script time per frame and
 * the number of React commits, which has to be zero. The commit counter must be in the page before
 * React loads, so the overlay is loaded a second time.
 */
import { median, percentile, reportFigures } from '@dev/harness/figures';
import { measureFrames } from '@dev/harness/frameTimes';
import { withPavu } from '@dev/harness/startPavu';

const warmUpFrames = 60;
const measuredFrames = 600;

/** React reports every commit to the hook of its developer tools, if one is there when it loads. */
function countReactCommits(): void {
  // Runs inside the page, so it can use nothing from this module's scope.
  const hook = { commitCount: 0, supportsFiber: true, inject: () => 1, onCommitFiberRoot: () => hook.commitCount++ };
  Reflect.set(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__', hook);
}

await withPavu({}, async (pavu) => {
  const overlay = await pavu.frame('overlay');
  // An init script takes effect only in documents loaded after it was added, hence the visit to
  // the same address.
  await overlay.page().addInitScript(countReactCommits);
  await overlay.goto(overlay.url());
  await overlay.locator('[data-orb] canvas').waitFor();

  const commitCount = () =>
    overlay.evaluate((): number => Reflect.get(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__').commitCount);
  const commitsBefore = await commitCount();
  // Commits are counted over all 660 frames, script times only over the last 600.
  const frames = await measureFrames(overlay, warmUpFrames + measuredFrames);
  const commits = (await commitCount()) - commitsBefore;
  if (commitsBefore === 0) throw new Error('React did not report its first render, so none can be counted.');

  const restMs = frames.slice(warmUpFrames).map((frame) => frame.scriptMs);
  reportFigures({
    'overlay.restMedianMs': median(restMs),
    'overlay.restP95Ms': { measured: percentile(restMs, 0.95), atMost: 2 },
    'overlay.restReactRenders': { measured: commits, atMost: 0 },
  });
});
