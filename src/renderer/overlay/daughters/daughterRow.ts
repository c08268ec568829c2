import { arch } from '@common/easing';
import { distance } from '@common/geometry/point';
import type { Size } from '@common/geometry/rect';
import type { DisplayPoint } from '@common/geometry/spaces';
import type { AgentSummary } from '@common/sparks/agentsState';
import { DaughterOrb, isLive, type Surroundings } from './daughterOrb';
import { slotPositions } from './daughterSlots';

const maximumVisibleDaughters = 6;
const mergePulseDurationMs = 480;
const hitRadius = 17;
const pillHitRadius = 21;
const minimumClickableScale = 0.5;

/** What the pointer can be on: a daughter, or the pill that stands for those without a slot. */
export type DaughterTarget = DaughterOrb | 'more';

/** One daughter for every live spark, docked in a row beside the orb's home. */
export class DaughterRow {
  /** Oldest first. */
  daughters: DaughterOrb[] = [];
  pill: { position: DisplayPoint; count: number } | null = null;
  /** The orb's swell after a merge, from 0 to 1. */
  mergePulse = 0;
  private summaries: readonly AgentSummary[];
  private lastMergeMs = Number.NEGATIVE_INFINITY;

  /** The sparks that are live already do not bud: they start whole, at the orb's home. */
  constructor(summaries: readonly AgentSummary[], home: DisplayPoint, nowMs: number) {
    this.summaries = summaries;
    this.addMissing('live', home, nowMs);
  }

  follow(summaries: readonly AgentSummary[], mother: DisplayPoint, nowMs: number): void {
    this.summaries = summaries;
    for (const daughter of this.daughters) {
      daughter.follow(
        summaries.find(({ id }) => id === daughter.spark.id),
        nowMs,
      );
    }
    this.addMissing('appearing', mother, nowMs);
  }

  step(surroundings: Surroundings, home: DisplayPoint, display: Size): void {
    this.removeGone(surroundings);
    const sinceMergeMs = surroundings.nowMs - this.lastMergeMs;
    this.mergePulse = sinceMergeMs < mergePulseDurationMs ? arch(sinceMergeMs / mergePulseDurationMs) ** 2 : 0;

    const docked = this.daughters.filter(({ isDocked }) => isDocked);
    const slots = slotPositions(Math.min(docked.length, maximumVisibleDaughters), home, display);
    const lastSlot = slots.at(-1) ?? home;
    const inPill = docked.length > maximumVisibleDaughters ? docked.slice(maximumVisibleDaughters - 1) : [];
    this.pill = inPill.length > 0 ? { position: lastSlot, count: inPill.length } : null;

    for (const daughter of this.daughters) {
      daughter.step(surroundings, slots[docked.indexOf(daughter)] ?? lastSlot, inPill.includes(daughter));
    }
  }

  hitTest(point: DisplayPoint): DaughterTarget | null {
    if (this.pill && distance(point, this.pill.position) <= pillHitRadius) return 'more';
    const isHit = ({ isDocked, scale, position }: DaughterOrb) =>
      isDocked && scale >= minimumClickableScale && distance(point, position) <= hitRadius;
    return this.daughters.find(isHit) ?? null;
  }

  private removeGone({ nowMs, mother }: Surroundings): void {
    const gone = this.daughters.filter((daughter) => daughter.isGone(nowMs));
    if (gone.length === 0) return;
    if (gone.some(({ phase }) => phase === 'merging')) this.lastMergeMs = nowMs;
    this.daughters = this.daughters.filter((daughter) => !gone.includes(daughter));
    // A spark may have been resumed while its daughter was on the way in.
    this.addMissing('appearing', mother, nowMs);
  }

  private addMissing(phase: 'live' | 'appearing', position: DisplayPoint, nowMs: number): void {
    for (const spark of this.summaries.filter(isLive).reverse()) {
      if (this.daughters.some((daughter) => daughter.spark.id === spark.id)) continue;
      this.daughters.push(new DaughterOrb(spark, phase, { ...position }, nowMs));
    }
  }
}
