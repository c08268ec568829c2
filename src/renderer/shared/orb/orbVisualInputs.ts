import { type OrbMood, type OrbPalette, orbPaletteForMood } from './orbPalette';
import type { OrbShapeState } from './orbShape';

/** The orb's look. Its owner changes it in place and the renderer reads it on every frame. */
export interface OrbVisualInputs extends OrbPalette {
  /** Loudness of the microphone or of the voice, 0..1. */
  level: number;
  /** Strength of the listening ring, 0..1. */
  listening: number;
  /** Strength of the orbiting sparks and the faster swirl, 0..1. */
  thinking: number;
  /** Size inside the canvas as the orb appears and disappears. */
  scale: number;
  /** Extra size, on top of `scale`. */
  swell: number;
  hover: number;
  /** Null draws the resting sphere. */
  shape: OrbShapeState | null;
  /** Written back by the renderer, so that another picture can take over exactly where the orb is. */
  renderedTimeSeconds?: number;
  renderedSwirlPhase?: number;
  renderedCoreRadius?: number;
}

export function orbInputsForMood(mood: OrbMood): OrbVisualInputs {
  return {
    ...orbPaletteForMood(mood),
    level: 0,
    listening: mood === 'listening' ? 1 : 0,
    thinking: mood === 'thinking' ? 1 : 0,
    scale: 1,
    swell: 0,
    hover: 0,
    shape: null,
  };
}
