/*
 * Tests where the slots of the row lie and how daughters come, fold, merge and fade as their
 * sparks change. `startRow` replaces the page with a clock of its own: `follow` hands over
 * summaries at the current time, and `run` steps the row in frames of 10 ms. The durations in the
 * tests therefore depend on the phase lengths in daughterOrb.ts.
 */
import type { AgentSummary } from '@common/sparks/agentsState';
import { sparkSummary } from '@dev/testing/samples/sparkSummary';
import { describe, expect, it } from 'vitest';
import { DaughterRow } from './daughterRow';
import { slotPositions } from './daughterSlots';

const frameMs = 10;
const display = { width: 1440, height: 900 };
const home = { x: 1394, y: 594 };
/**
 * With a precision of 1, a coordinate may be off by less than 0.05.
 */
const near = (x: number, y: number) => ({ x: expect.closeTo(x, 1), y: expect.closeTo(y, 1) });

function startRow(summaries: AgentSummary[], isReducedMotion = false) {
  let nowMs = 0;
  const row = new DaughterRow(summaries, home, nowMs);
  return {
    row,
    phases: () => row.daughters.map(({ phase }) => phase),
    follow: (...next: AgentSummary[]) => row.follow(next, home, nowMs),
    run(durationMs: number) {
      // The clock is shared by all calls, so a second `run` goes on where the first one stopped.
      for (const endMs = nowMs + durationMs; nowMs < endMs; ) {
        nowMs += frameMs;
        row.step({ nowMs, mother: home, isReducedMotion }, home, display);
      }
    },
  };
}

describe('the slots', () => {
  it.each([
    ['up the right edge', home, near(1390.17, 460)],
    ['down it when the top is near', { x: 1394, y: 180 }, near(1390.17, 314)],
    ['leftward along the bottom', { x: 700, y: 860 }, near(566, 856.17)],
    ['rightward along the top near its corner', { x: 100, y: 40 }, near(234, 43.83)],
  ])('run %s', (_name, from, third) => {
    // In each case the third slot lies 134 pixels along the row and 3.83 to the side: 594 - 134 =
    // 460 for the first.
    expect(slotPositions(3, from, display).at(-1)).toEqual(third);
  });
});

describe('the daughters', () => {
  it('start whole for sparks that were live already, and bud for a new one', () => {
    const { row, follow, run } = startRow([sparkSummary('a_1'), sparkSummary('a_0', 'done')]);
    // The finished 'a_0' never gets a daughter. The summaries list the newest first, but the new
    // daughter comes second in the row.
    follow(sparkSummary('a_2', 'queued'), sparkSummary('a_1'));
    expect(row.daughters).toMatchObject([{ scale: 1 }, { scale: 0, position: home }]);
    run(1000);
    expect(row.hitTest({ x: 1392, y: 494 })).toMatchObject({ spark: { id: 'a_2' }, phase: 'live' });
  });

  it('fold the latest into the pill when there are more than six', () => {
    const sparks = [9, 8, 7, 6, 5, 4, 3, 2, 1].map((number) => sparkSummary(`a_${number}`));
    const { row, follow, run } = startRow(sparks);
    const drawnIds = () => row.daughters.filter(({ isDrawn }) => isDrawn).map(({ spark }) => spark.id);
    run(1000);
    expect(drawnIds()).toEqual(['a_1', 'a_2', 'a_3', 'a_4', 'a_5']);
    // Five of the nine daughters stay drawn, which leaves four for the pill.
    expect([row.pill?.count, row.hitTest({ x: 1386, y: 358 })]).toEqual([4, 'more']);

    // This drops 'a_1' to 'a_3'. They fade within 320 ms, and the six that remain fit without a
    // pill.
    follow(...sparks.slice(0, 6));
    run(1000);
    expect([row.pill, drawnIds().length]).toEqual([null, 6]);
  });

  it('celebrate, merge and make the orb swell once when their spark is done', () => {
    const { row, follow, run, phases } = startRow([sparkSummary('a_1')]);
    follow(sparkSummary('a_1', 'done'));
    // This is 10 ms short of the celebration's 650. The repeated 'done' that follows must not
    // restart it.
    run(640);
    follow(sparkSummary('a_1', 'done'));
    expect(phases()).toEqual(['celebrating']);
    // The clock is now at 1460, which is 810 ms into a merge of 820, so the daughter is still
    // there and almost at home.
    run(820);
    expect(row.daughters).toMatchObject([{ phase: 'merging', position: near(home.x, home.y) }]);
    // At 1710 the daughter has been removed and the swell is at its peak; by 1950 it is over.
    run(250);
    expect([phases(), row.mergePulse]).toEqual([[], 1]);
    run(240);
    expect(row.mergePulse).toBe(0);
  });

  // A fade takes 320 ms, so 330 leaves one frame to spare. Under reduced motion the celebration
  // comes first: 650 + 320 = 970, within the 1100.
  it.each([
    ['fails', [sparkSummary('a_1', 'failed')], false, 330],
    ['is deleted', [], false, 330],
    ['is done under reduced motion', [sparkSummary('a_1', 'done')], true, 1100],
  ])('fade away without a swell when their spark %s', (_name, summaries, isReducedMotion, withinMs) => {
    const { row, follow, run, phases } = startRow([sparkSummary('a_1')], isReducedMotion);
    follow(...summaries);
    run(withinMs);
    expect([phases(), row.mergePulse]).toEqual([[], 0]);
  });

  // At 300 ms the daughter is still celebrating and turns live again. At 1000 ms it is merging,
  // which cannot be undone, so by the end another daughter has to stand for the spark.
  it.each([300, 1000])('come back for a spark that is resumed %i ms after it was done', (afterMs) => {
    const { follow, run, phases } = startRow([sparkSummary('a_1')]);
    follow(sparkSummary('a_1', 'done'));
    run(afterMs);
    follow(sparkSummary('a_1'));
    run(2000);
    expect(phases()).toEqual(['live']);
  });
});
