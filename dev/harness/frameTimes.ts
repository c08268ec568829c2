import type { Frame } from 'playwright-core';

interface FrameCost {
  /** Summed over all the loops that ran in the frame. */
  scriptMs: number;
  loopCount: number;
}

/** What each of a page's next animation frames costs. Some loop must be running in it. */
export function measureFrames(page: Frame, frameCount: number): Promise<FrameCost[]> {
  return page.evaluate((wanted) => {
    const costs = new Map<number, FrameCost>();
    const requestFrame = window.requestAnimationFrame;

    return new Promise<FrameCost[]>((resolve) => {
      window.requestAnimationFrame = (callback) =>
        requestFrame((frameTimeMs) => {
          const startedAt = performance.now();
          callback(frameTimeMs);
          // Asked for while measuring, but run after it.
          if (costs.size > wanted) return;
          const { scriptMs, loopCount } = costs.get(frameTimeMs) ?? { scriptMs: 0, loopCount: 0 };
          costs.set(frameTimeMs, { scriptMs: scriptMs + performance.now() - startedAt, loopCount: loopCount + 1 });
          if (costs.size <= wanted) return;
          window.requestAnimationFrame = requestFrame;
          resolve([...costs.values()].slice(0, wanted));
        });
    });
  }, frameCount);
}

/** The longest that a page's own thread went without a break while `work` ran. */
export async function longestStallMs(page: Frame, work: () => Promise<unknown>): Promise<number> {
  const watch = await page.evaluateHandle(() => {
    let lastMs = performance.now();
    let longestMs = 0;
    const beat = () => {
      longestMs = Math.max(longestMs, performance.now() - lastMs);
      lastMs = performance.now();
    };
    const timer = setInterval(beat);
    return () => {
      clearInterval(timer);
      beat();
      return longestMs;
    };
  });
  await work();
  return watch.evaluate((stop) => stop());
}
