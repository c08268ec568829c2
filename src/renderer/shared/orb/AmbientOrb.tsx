import { useEffect, useMemo } from 'react';
import { onEveryFrame } from '../dom/animationFrames';
import type { OrbMood } from './orbPalette';
import { orbInputsForMood } from './orbVisualInputs';
import { PavuOrb } from './PavuOrb';

/** Syllables inside phrases: an irregular pulse that looks like talking. */
function talkingLevelAt(timeMs: number): number {
  const wave = (periodMs: number) => 0.5 + 0.5 * Math.sin(timeMs / periodMs);
  return wave(140) * wave(530) * 0.6;
}

/** An orb that plays a mood by itself, for screens where no voice drives it. */
export function AmbientOrb({ mood = 'resting', size = 1 }: { mood?: OrbMood; size?: number }) {
  const inputs = useMemo(() => orbInputsForMood(mood), [mood]);

  useEffect(() => {
    if (mood !== 'speaking') return;
    return onEveryFrame((frameTimeMs) => {
      inputs.level = talkingLevelAt(frameTimeMs);
    });
  }, [mood, inputs]);

  return (
    <div className="w-fit" style={{ scale: size }}>
      <PavuOrb inputs={inputs} />
    </div>
  );
}
