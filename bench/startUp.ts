import { withPavu } from '@dev/harness/startPavu';

const runs = 5;

async function medianMs(work: () => Promise<unknown>): Promise<number> {
  const durations: number[] = [];
  for (let run = 0; run < runs; run++) {
    const startedAt = performance.now();
    await work();
    durations.push(performance.now() - startedAt);
  }
  return Math.round(durations.toSorted((first, second) => first - second)[Math.floor(runs / 2)] ?? 0);
}

await withPavu({}, async (pavu) => {
  console.table({
    'quit and start again': { medianMs: await medianMs(() => pavu.restart()) },
    'state over the bridge': { medianMs: await medianMs(() => pavu.state()) },
    'picture of a display': { medianMs: await medianMs(() => pavu.process.control('picture', 0)) },
  });
});
