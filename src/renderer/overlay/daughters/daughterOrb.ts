/*
 * Animates one small orb through its phases. `follow` takes in the spark's state and may change
 * the phase, `step` advances position, scale and colors by one frame, and `drawing` turns the
 * result into input for the renderer. A normal life runs from appearing through live and
 * celebrating to merging, while a spark that fails or is deleted leads to fading. The phase and
 * its start time drive the timed parts, so phase changes go through `enter`.
 */
import { easeInOutCubic, easeOutCubic } from '@common/easing';
import { lerpPoint } from '@common/geometry/point';
import type { DisplayPoint } from '@common/geometry/spaces';
import { clamp01, lerp } from '@common/numbers';
import { type AgentSummary, liveAgentStatuses } from '@common/sparks/agentsState';
import { type SparkColors, sparkIdentityFor } from '@common/sparks/sparkIdentity';
import { easePalette } from '@renderer/shared/orb/orbPalette';
import type { DaughterOrbDrawing } from './daughterOrbRenderer';
import { type DaughterMood, paletteFor } from './daughterPalette';

const daughterRadius = 11;
const hoverGrowth = 1.18;
/**
 * Below this scale a daughter counts as invisible, since the easing toward 0 never quite arrives.
 */
const smallestScale = 0.01;

const appearDurationMs = 420;
const celebrateDurationMs = 650;
const mergeDurationMs = 820;
const fadeDurationMs = 320;
/** Shares of the merge at which the neck starts to grow, and the daughter to shrink. */
const fusionStart = 0.45;
const shrinkStart = 0.6;
/**
 * At the end of a merge 15% of the radius is left: 1.65 of 11 pixels.
 */
const mergeShrinkage = 0.85;

/** The share of the remaining way that each frame covers. */
const easing = { budding: 0.16, glide: 0.12, scale: 0.15, color: 0.1 };

type Phase = 'appearing' | 'live' | 'celebrating' | 'merging' | 'fading';

export interface Surroundings {
  nowMs: number;
  /** Where the orb is now. */
  mother: DisplayPoint;
  isReducedMotion: boolean;
}

export function isLive({ status }: AgentSummary): boolean {
  return liveAgentStatuses.includes(status);
}

/** The small orb of one spark, from its budding until it has merged back or faded away. */
export class DaughterOrb {
  scale: number;
  private phaseStartMs: number;
  /**
   * Set on the first frame of a merge and kept until its end.
   */
  private mergeFrom: DisplayPoint | null = null;
  private fadeFromScale = 1;
  private fusion = 0;
  private shrinkage = 0;
  private readonly palette: SparkColors;

  constructor(
    public spark: AgentSummary,
    public phase: Phase,
    public position: DisplayPoint,
    nowMs: number,
  ) {
    const { coreColor, haloColor } = paletteFor(spark.id, this.mood);
    // The colors are copied because `easePalette` changes them in place, and `paletteFor` can
    // return an object that other daughters use too.
    this.palette = { coreColor: [...coreColor], haloColor: [...haloColor] };
    this.scale = phase === 'appearing' ? 0 : 1;
    this.phaseStartMs = nowMs;
  }

  /** It has a place in the row. */
  get isDocked(): boolean {
    return this.phase !== 'merging' && this.phase !== 'fading';
  }

  get isDrawn(): boolean {
    // A daughter folded into the pill has a scale near 0 when its merge begins; the fusion makes
    // it visible for that.
    return this.scale > smallestScale || this.fusion > 0;
  }

  private get mood(): DaughterMood {
    if (this.phase === 'fading') return 'ended';
    if (this.phase === 'celebrating' || this.phase === 'merging') return 'done';
    return this.spark.status === 'needs_you' ? 'needs_you' : 'working';
  }

  isGone(nowMs: number): boolean {
    // Only the two closing phases can end a daughter: merging after 820 ms, fading after 320 ms.
    return !this.isDocked && nowMs - this.phaseStartMs >= (this.phase === 'merging' ? mergeDurationMs : fadeDurationMs);
  }

  /** `spark` is missing when it has been deleted. A merge that has begun always goes on to its end. */
  follow(spark: AgentSummary | undefined, nowMs: number): void {
    // This compares the old status with the new one, so it has to come before the summary is
    // replaced. A second update with 'done' finds the old one ended already and does not restart
    // the celebration.
    const hasJustEnded = spark && isLive(this.spark) && !isLive(spark);
    this.spark = spark ?? this.spark;
    if (this.phase === 'merging') return;

    if (!spark || hasJustEnded) {
      // A deleted spark has no status and so fades, even out of a celebration. The check keeps a
      // running fade from starting over.
      if (this.isDocked) this.enter(spark?.status === 'done' ? 'celebrating' : 'fading', nowMs);
    } else if (isLive(spark) && (this.phase === 'fading' || this.phase === 'celebrating')) {
      // The scale is not reset, so a half-faded daughter grows back from its current size.
      this.enter('live', nowMs);
    }
  }

  step({ nowMs, mother, isReducedMotion }: Surroundings, slot: DisplayPoint, isInPill: boolean): void {
    const shareOf = (durationMs: number) => clamp01((nowMs - this.phaseStartMs) / durationMs);
    const glide = this.phase === 'appearing' ? easing.budding : easing.glide;
    // From 100 pixels away, a glide covers 12 on the first frame and 10.56 on the next. Under
    // reduced motion the daughter jumps to its slot. A merge sets its own position, and a fading
    // daughter stays where it was.
    if (this.isDocked) this.position = lerpPoint(this.position, slot, isReducedMotion ? 1 : glide);
    easePalette(this.palette, paletteFor(this.spark.id, this.mood), easing.color);

    switch (this.phase) {
      case 'appearing':
        this.scale = easeOutCubic(shareOf(appearDurationMs));
        // The exact comparison works because `clamp01` holds the share at 1 once 420 ms have
        // passed.
        if (this.scale === 1) this.enter('live', nowMs);
        break;
      case 'live':
        this.scale = lerp(this.scale, isInPill ? 0 : 1, easing.scale);
        break;
      case 'celebrating':
        // Reduced motion swaps the flight to the orb for a fade in place.
        if (shareOf(celebrateDurationMs) === 1) this.enter(isReducedMotion ? 'fading' : 'merging', nowMs);
        break;
      case 'merging':
        this.merge(shareOf(mergeDurationMs), mother);
        break;
      case 'fading':
        // The scale falls at a fixed rate, so a daughter that starts to fade at 0.5 is gone from
        // sight after 160 ms, before the phase ends.
        this.scale = Math.max(0, this.fadeFromScale - shareOf(fadeDurationMs));
    }
  }

  /** `order` keeps neighbours from pulsing in step. */
  drawing(
    { nowMs, isReducedMotion }: Surroundings,
    order: number,
    opacity: number,
    isHovered: boolean,
  ): DaughterOrbDrawing {
    const { swirlPhase, swirlSpeed } = sparkIdentityFor(this.spark.id);
    return {
      ...this.position,
      ...this.palette,
      radius:
        daughterRadius * Math.max(smallestScale, this.scale) * (1 - this.shrinkage) * (isHovered ? hoverGrowth : 1),
      opacity: opacity * Math.min(1, this.scale + this.fusion),
      pulse: this.pulseAt(isReducedMotion ? 0 : nowMs, order),
      fusion: this.fusion,
      timeOffset: swirlPhase,
      timeScale: swirlSpeed * (this.mood === 'needs_you' ? 0.6 : 1.15),
    };
  }

  /**
   * Needing the user swings between 0.1 and 1 about every 1.6 seconds, in step for all such
   * daughters. Work swings between 0.1 and 0.6 at half that speed. Under reduced motion the time
   * is 0, which holds the pulse still.
   */
  private pulseAt(timeMs: number, order: number): number {
    if (this.mood === 'needs_you') return 0.55 + 0.45 * Math.sin(timeMs / 260);
    return this.mood === 'done' ? 0.9 : 0.35 + 0.25 * Math.sin(timeMs / 520 + order);
  }

  private merge(progress: number, mother: DisplayPoint): void {
    // Each effect runs from its own start to the end of the merge. For the neck, which starts at
    // 0.45, a progress of 0.725 is halfway.
    const easedSince = (start: number) => easeInOutCubic(clamp01((progress - start) / (1 - start)));
    // Without the fixed starting point, each frame would ease from an already moved position and
    // the flight would run ahead of its curve. The mother's position is read anew, so the flight
    // ends at the orb even if it moves.
    this.mergeFrom ??= this.position;
    this.position = lerpPoint(this.mergeFrom, mother, easedSince(0));
    this.fusion = easedSince(fusionStart);
    this.shrinkage = mergeShrinkage * easedSince(shrinkStart);
  }

  private enter(phase: Phase, nowMs: number): void {
    this.phase = phase;
    this.phaseStartMs = nowMs;
    // Fading starts from the present size, so a daughter that was still growing does not jump to
    // full size first.
    if (phase === 'fading') this.fadeFromScale = this.scale;
  }
}
