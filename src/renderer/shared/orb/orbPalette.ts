/*
 * Maps moods and voice states to pairs of core and halo colours. A caller that animates takes its
 * own palette from `orbPaletteForMood` and eases it, frame by frame, towards a shared one from
 * `orbPaletteForVoiceState`.
 */
import { hexToRgb, type Rgb } from '@common/color';
import type { VoiceState } from '@common/companion/voiceState';
import { lerp } from '@common/numbers';

export interface OrbPalette {
  coreColor: Rgb;
  haloColor: Rgb;
}

const orbStateColors = {
  resting: { core: '#7B8CFF', halo: '#5B7CFF' },
  listening: { core: '#5FE3FF', halo: '#3FD6F5' },
  thinking: { core: '#B79BFF', halo: '#8B6CFF' },
  speaking: { core: '#8FA2FF', halo: '#5B7CFF' },
  acting: { core: '#FFC46B', halo: '#FF9F3F' },
  watching: { core: '#8FE8C4', halo: '#4FD19A' },
} as const;

export type OrbMood = keyof typeof orbStateColors;

export const drawingInkColor = '#7FD8FF';
export const actingAccentColor = '#FFB547';

/**
 * Built once while the module loads, which works because `orbPaletteForMood` is hoisted and
 * `orbStateColors` is already set above. The `Record` type makes a voice state without a palette a
 * type error.
 */
const palettesByVoiceState: Record<VoiceState, OrbPalette> = {
  idle: orbPaletteForMood('resting'),
  listening: orbPaletteForMood('listening'),
  processing: orbPaletteForMood('thinking'),
  responding: orbPaletteForMood('speaking'),
  acting: orbPaletteForMood('acting'),
  watching: orbPaletteForMood('watching'),
};

/** A fresh palette, which the caller may ease in place. */
export function orbPaletteForMood(mood: OrbMood): OrbPalette {
  const { core, halo } = orbStateColors[mood];
  return { coreColor: hexToRgb(core), haloColor: hexToRgb(halo) };
}

/**
 * Hands out the shared table entry itself, so use it as a target and never ease it in place: a
 * changed channel would show up for every later caller.
 */
export function orbPaletteForVoiceState(voiceState: VoiceState): Readonly<OrbPalette> {
  return palettesByVoiceState[voiceState];
}

/** Moves `palette` by `share` of the way to `target`, in place. */
export function easePalette(palette: OrbPalette, target: Readonly<OrbPalette>, share: number): void {
  easeColor(palette.coreColor, target.coreColor, share);
  easeColor(palette.haloColor, target.haloColor, share);
}

function easeColor(color: Rgb, target: Rgb, share: number): void {
  // Written into the same array, so holders of the palette see the change. Repeated calls close in
  // ever more slowly: with a share of 0.25, a channel at 0.2 bound for 0.6 goes to 0.3, then
  // 0.375.
  color[0] = lerp(color[0], target[0], share);
  color[1] = lerp(color[1], target[1], share);
  color[2] = lerp(color[2], target[2], share);
}
