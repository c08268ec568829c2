/*
 * Picks the core and halo colors of a small orb from its spark's identity and its mood.
 */
import { hexToRgb, mixColors } from '@common/color';
import { needsYouColorsFor, paletteColorAt, type SparkColors, sparkIdentityFor } from '@common/sparks/sparkIdentity';

/**
 * This one object serves all ended daughters, so callers must copy it before they change it.
 */
const endedPalette: SparkColors = { coreColor: hexToRgb('#9AA0BC'), haloColor: hexToRgb('#5B6080') };
const celebrationTint: SparkColors = { coreColor: hexToRgb('#8DF7D6'), haloColor: hexToRgb('#3FD6F5') };
const celebrationHueShift = 0.1;
const celebrationShare = 0.4;

export type DaughterMood = 'working' | 'needs_you' | 'done' | 'ended';

export function paletteFor(agentId: string, mood: DaughterMood): Readonly<SparkColors> {
  const identity = sparkIdentityFor(agentId);
  switch (mood) {
    case 'working':
      return identity;
    case 'needs_you':
      return needsYouColorsFor(identity);
    case 'ended':
      return endedPalette;
    // The spark's own hue moves back by 0.1, then takes 40% of the tint, so finished sparks look
    // alike but can still be told apart.
    case 'done': {
      const { coreColor, haloColor } = paletteColorAt(identity.huePosition - celebrationHueShift);
      return {
        coreColor: mixColors(coreColor, celebrationTint.coreColor, celebrationShare),
        haloColor: mixColors(haloColor, celebrationTint.haloColor, celebrationShare),
      };
    }
  }
}
