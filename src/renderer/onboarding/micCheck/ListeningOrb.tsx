/*
 * Turns the state of the mic check into a picture: an orb, a glow behind it and a ring around it.
 * The phase is first mapped to a mood, and the mood decides whether the live input level is used
 * or a fixed resting look. LevelRing then draws the share it is given and knows nothing of phases
 * beyond whether speech was heard.
 */
import type { MicCheckPhase, MicCheckState } from '@common/voice/micCheckState';
import type { OrbMood } from '@renderer/shared/orb/orbPalette';
import { orbInputsForMood } from '@renderer/shared/orb/orbVisualInputs';
import { PavuOrb } from '@renderer/shared/orb/PavuOrb';
import clsx from 'clsx';
import { useId } from 'react';

/**
 * Shared by the faint track and the coloured arc, so the two circles coincide exactly.
 */
const ring = { cx: 100, cy: 100, r: 84, strokeWidth: 6, fill: 'none' };
/** Shows that the ring is alive before there is any sound. */
const restingArc = 0.015;
/**
 * The ring gains its outer glow only above this share, so quiet input leaves it plain.
 */
const glowingLevel = 0.4;
/**
 * Damps the level passed to the orb: an input of 0.5 reaches it as 0.4.
 */
const orbLevelShare = 0.8;

/**
 * A phase mapped to 'listening' also gets the live level and the resting arc, because the
 * component tests the mood. That is why 'starting' already shows a sliver of ring.
 */
const moods: Record<MicCheckPhase, OrbMood> = {
  idle: 'resting',
  starting: 'listening',
  listening: 'listening',
  transcribing: 'thinking',
  heard: 'resting',
  problem: 'acting',
};

/** The orb inside a ring that shows the input level, over the name of the microphone. */
export function ListeningOrb({ micCheck: { phase, level, microphoneLabel } }: { micCheck: MicCheckState }) {
  const mood = moods[phase];
  const isListening = mood === 'listening';
  const isHeard = phase === 'heard';
  // Outside listening the measured level is ignored. A heard phrase shows a full ring, and other
  // phases hide it.
  const settled = isHeard ? { level: 1, glow: 0.35 } : { level: 0, glow: 0.15 };
  // Glow opacity runs from 0.25 in silence to 1 at level 1. At level 0.5 it is 0.625, and the
  // glow's scale is 0.7 + 0.25 = 0.95.
  const shown = isListening ? { level, glow: 0.25 + 0.75 * level } : settled;

  return (
    <div className="flex w-60 flex-col items-center pt-24">
      <div aria-hidden className="relative grid size-[200px] place-items-center *:col-start-1 *:row-start-1">
        <span
          className="size-[150px] rounded-full bg-radial from-pavu-cyan/55 to-70% to-transparent transition duration-150"
          style={{ opacity: shown.glow, scale: 0.7 + 0.5 * shown.level }}
        />
        <LevelRing share={Math.max(shown.level, isListening ? restingArc : 0)} isHeard={isHeard} />
        <div className="relative scale-125">
          <PavuOrb inputs={{ ...orbInputsForMood(mood), level: isListening ? level * orbLevelShare : 0 }} />
        </div>
      </div>
      <p
        title={microphoneLabel ?? undefined}
        className="mt-2 h-[18px] max-w-full truncate text-[12px] text-pavu-text-tertiary"
      >
        {microphoneLabel && isListening ? `Listening with ${microphoneLabel}` : microphoneLabel}
      </p>
    </div>
  );
}

/**
 * With pathLength 1, the offset of 1 - share leaves just the first part of the dash visible: a
 * share of 0.25 gives offset 0.75 and a quarter circle. The gap of 2 keeps the next dash's round
 * cap from showing at the end of the path. A share of 0 is faded out as well, since a round cap
 * could leave a dot. The quarter turn moves the start from the right to the top.
 */
function LevelRing({ share, isHeard }: { share: number; isHeard: boolean }) {
  // Gradient ids are shared by the whole document, so each ring needs its own for url() to find
  // the right one.
  const gradientId = useId();
  return (
    <svg aria-hidden viewBox="0 0 200 200" className="size-full -rotate-90 overflow-visible">
      <linearGradient id={gradientId} x1="1" x2="0">
        <stop stopColor={isHeard ? 'var(--color-pavu-success)' : 'var(--color-pavu-violet)'} />
        <stop offset="1" stopColor="var(--color-pavu-cyan)" />
      </linearGradient>
      <circle {...ring} className="stroke-white/7" />
      <circle
        {...ring}
        stroke={`url(#${gradientId})`}
        strokeLinecap="round"
        pathLength={1}
        strokeDasharray="1 2"
        strokeDashoffset={1 - share}
        className={clsx(
          'transition-[stroke-dashoffset,opacity] duration-120 ease-linear',
          share === 0 && 'opacity-0',
          share > glowingLevel && 'drop-shadow-[0_0_7px_rgb(63_214_245/0.6)]',
        )}
      />
    </svg>
  );
}
