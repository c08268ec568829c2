import type { RunningPavu } from '@dev/harness/runningPavu';

const megabyte = 2 ** 20;

export interface Heaps {
  mainMegabytes: number;
  overlayMegabytes: number;
}

/**
 * What outlives a full collection: objects and buffers, and in the overlay its elements too.
 * The screen is cleared first, so that each look finds the same state.
 */
export async function heapsAtRest(pavu: RunningPavu): Promise<Heaps> {
  const display = pavu.display();
  await display.keyboard.press('Escape');
  await pavu.waitForState(({ voiceState, captionText }) => voiceState === 'idle' && captionText === '');
  await pavu.overlay.locator('[data-paper], [data-scene]').first().waitFor({ state: 'detached' });

  const session = await display.context().newCDPSession(display);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize, embedderHeapUsedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return {
    mainMegabytes: (await pavu.process.control('heapBytes')) / megabyte,
    overlayMegabytes: (usedSize + embedderHeapUsedSize + backingStorageSize) / megabyte,
  };
}
