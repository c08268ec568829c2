import { sum } from '@common/numbers';
import { draw } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { median, percentile, reportFigures } from '@dev/harness/figures';
import { longestStallMs, measureFrames } from '@dev/harness/frameTimes';
import { withPavu } from '@dev/harness/startPavu';
import { costlyPrograms } from '@dev/testing/samples/costlyPrograms';
import { kitPrograms } from '@dev/testing/samples/referencePrograms';
import type { Frame } from 'playwright-core';

/**
 * 100 + 90 + 40 + 30, the parts of `fullCard`. The wait for the last item relies on this sum, so
 * the two must change together.
 */
const itemCount = 260;
const glideSecs = 10;
const framesPerLook = 10;
const idleLookFrames = 120;
const finishedFrames = 2;
const patienceMs = 180_000;
/** The kits with the most parts, triangles and kinds of material. */
const heavyKits = kitPrograms.filter(({ name }) => /lattice|galaxy|dna|rocket/.test(name));

/** 100 nodes, 90 labelled arrows, 40 labelled shapes and 30 texts: as much as the cards will hold. */
const fullCard = `
const p = paper({ title: 'a full card', size: [2400, 1440] });
say('here is everything at once.');
const nodes = p.grid(10, 10, { area: { x: 50, y: 110, w: 2300, h: 1050 } }).map((cell, i) =>
  p.node(cell.x, cell.y, 'step ' + i, { icon: i % 3 ? undefined : 'gear', color: i % 2 ? 'blue' : undefined }));
nodes.forEach((node, i) => i % 10 && p.arrow(nodes[i - 1], node, { label: 'then', dashed: i % 4 === 0 }));
range(40).forEach((i) => p.shape('circle', { x: 90 + (i % 20) * 114, y: i < 20 ? 1230 : 1300, r: 12, label: 'n' + i }));
range(30).forEach((i) => p.text(90 + i * 76, 1380, 'x^' + i));
`;

/** Three nodes glide at once, and the six arrows that end at them follow. */
const glide = `
say('and now three of them move.');
range(3).forEach((row) => move(get('step ' + (10 * row + 4)), { by: [30, 40], secs: ${glideSecs} }));
`;

/**
 * Takes the lowest count of ten frames, so that a loop that ran in only some of them does not
 * raise the baseline.
 */
async function loopsNow(overlay: Frame): Promise<number> {
  return Math.min(...(await measureFrames(overlay, framesPerLook)).map((frame) => frame.loopCount));
}

await withPavu({}, async (pavu, cloud) => {
  const overlay = await pavu.frame('overlay');
  await overlay.locator('[data-orb] canvas').waitFor();
  const orbLoops = await loopsNow(overlay);
  const brain = cloud.stateOf(standInBrain);
  const items = overlay.locator('[data-paper-item]');
  // Without a paper the optional chain gives undefined, so the wait goes on. A paper with no
  // animations passes at once.
  const untilStill = () =>
    overlay.waitForFunction(
      () =>
        document
          .querySelector('[data-paper]')
          ?.getAnimations({ subtree: true })
          .every((each) => each.playState === 'finished'),
      null,
      { polling: 250 },
    );

  brain.answer(/full card/, [draw(fullCard)]);
  await pavu.ask('draw a full card');
  await items.nth(itemCount - 1).waitFor({ state: 'attached' });
  await untilStill();

  // The anchors keep out 'step 40' to 'step 49'. The glide moves steps 4, 14 and 24, so this node
  // is one of the three.
  const glider = items.filter({ hasText: /^step 4$/ });
  const startingPlace = await glider.getAttribute('transform');
  brain.answer(/move a few/, [draw(glide)]);
  await pavu.hear('move a few');
  // A changed transform shows that the glide has begun. Only then is its end reckoned, or the time
  // the reply takes would eat into the window.
  await glider.and(overlay.locator(`:not([transform="${startingPlace}"])`)).waitFor();
  const glideEndsAt = Date.now() + glideSecs * 1000;

  const glideMs: number[] = [];
  while (Date.now() < glideEndsAt) {
    const frames = await measureFrames(overlay, framesPerLook);
    // Frames with no loop beyond the orb's did no gliding and would pull the median down.
    glideMs.push(...frames.filter((frame) => frame.loopCount > orbLoops).map((frame) => frame.scriptMs));
  }
  if (glideMs.length === 0) throw new Error('No frame of the glide was seen.');

  await untilStill();
  // With one orb loop, a single frame that runs two adds 1 here, which already breaks the limit of
  // 0.
  const idleFrames = sum((await measureFrames(overlay, idleLookFrames)).map((frame) => frame.loopCount - orbLoops));

  /** The follow-up question is the last thing to appear, so once it is up everything has been drawn. */
  async function drawToTheEnd(program: string): Promise<void> {
    // The count sets this pill apart from one that an earlier drawing left behind.
    const question = `is that all of ${brain.asked.length}?`;
    brain.willReply([draw(`startOver();\n${program}\nsay('that is all.');\nfollowups(['${question}']);`)]);
    await pavu.hear('draw something else');
    const pill = overlay.getByRole('button', { name: question });
    await pill.waitFor({ state: 'attached', timeout: patienceMs });
    // The pill is attached before its own entrance has ended, so its animations are awaited too.
    await pill.evaluate((element) => Promise.all(element.getAnimations().map(({ finished }) => finished)));
    await measureFrames(overlay, finishedFrames);
  }

  async function worstStallMs(programs: string[]): Promise<number> {
    const stallsMs: number[] = [];
    for (const program of programs) {
      // Drawing an empty program first clears the previous one outside the measured time, so its
      // removal is not charged to the next.
      await drawToTheEnd('');
      stallsMs.push(await longestStallMs(overlay, () => drawToTheEnd(program)));
    }
    return Math.max(...stallsMs);
  }

  // The kits are the yardstick: if they stall for 50 ms, the costly programs may stall for 150.
  const kitStallMs = await worstStallMs(heavyKits.map(({ program }) => program));
  const costlyStallMs = await worstStallMs(Object.values(costlyPrograms));
  reportFigures({
    'drawing.glideFrames': glideMs.length,
    'drawing.medianMs': median(glideMs),
    'drawing.p95Ms': { measured: percentile(glideMs, 0.95), atMost: 8 },
    'drawing.idleFrames': { measured: idleFrames, atMost: 0 },
    'drawing.kitStallMs': kitStallMs,
    'drawing.worstStallMs': costlyStallMs,
    'drawing.worstStallRatio': { measured: costlyStallMs / kitStallMs, atMost: 3 },
  });
});
