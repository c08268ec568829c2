import { cssColor, hexToRgb, mixColors, type Rgb } from '../color';
import { hashString } from '../hashString';
import { clamp, lerp } from '../numbers';

export interface SparkColors {
  coreColor: Rgb;
  haloColor: Rgb;
}

/** A spark's look follows from its id alone, so its avatar and its orb match everywhere and after a restart. */
export interface SparkIdentity extends SparkColors {
  /** Its place on the palette, from 0 to 1. */
  huePosition: number;
  /** Seconds added to the clock of its swirl. */
  swirlPhase: number;
  swirlSpeed: number;
  swirlDirection: 1 | -1;
  grain: number;
  coreCss: string;
  haloCss: string;
}

/** The colour family of a spark's status. */
export type SparkTone = 'working' | 'needs' | 'done' | 'muted';

const cyan = colorsOf('#8FEFFF', '#3FD6F5');
const sky = colorsOf('#8FD0FF', '#3A9CF5');
const indigo = colorsOf('#A9B8FF', '#5B7CFF');
const violet = colorsOf('#B79BFF', '#8B6CFF');
const lilac = colorsOf('#D9B8FF', '#A66CFF');
const orchid = colorsOf('#F3C2F6', '#CF70E6');
const paletteAnchors = [cyan, sky, indigo, violet, lilac, orchid];

const needsYouColors: SparkColors = {
  coreColor: mixColors(hexToRgb('#FFC46B'), hexToRgb('#FFE2B0'), 0.15),
  haloColor: hexToRgb('#FF9F3F'),
};

const white: Rgb = [1, 1, 1];
const identityCache = new Map<string, SparkIdentity>();

export function sparkIdentityFor(agentId: string): SparkIdentity {
  const identity = identityCache.get(agentId) ?? deriveIdentity(agentId);
  identityCache.set(agentId, identity);
  return identity;
}

export function paletteColorAt(position: number): SparkColors {
  const place = clamp(position, 0, 0.9999) * (paletteAnchors.length - 1);
  const [from = cyan, to = orchid] = paletteAnchors.slice(Math.floor(place));
  return {
    coreColor: mixColors(from.coreColor, to.coreColor, place % 1),
    haloColor: mixColors(from.haloColor, to.haloColor, place % 1),
  };
}

/** An amber that keeps a trace of the spark's own hue. */
export function needsYouColorsFor({ coreColor, haloColor }: SparkColors): SparkColors {
  return {
    coreColor: mixColors(needsYouColors.coreColor, coreColor, 0.12),
    haloColor: mixColors(needsYouColors.haloColor, haloColor, 0.1),
  };
}

/** The background of an avatar that is painted without the GPU. */
export function sparkGradientCss(identity: SparkIdentity, tone: 'live' | 'needs' | 'muted' = 'live'): string {
  const { coreColor, haloColor } = tone === 'needs' ? needsYouColorsFor(identity) : identity;
  const alpha = tone === 'muted' ? 0.45 : 1;
  const stops = [
    `${cssColor(white, 0.85 * alpha)} 0%`,
    `${cssColor(coreColor, alpha)} 28%`,
    `${cssColor(haloColor, alpha)} 62%`,
    `${cssColor(haloColor, 0)} 74%`,
  ];
  return `radial-gradient(circle at 36% 32%, ${stops.join(', ')})`;
}

/** The colour that a spark's name is written in. */
export function roleTextColor(agentId: string, tone: SparkTone): string {
  if (tone === 'muted') return 'var(--color-pavu-text-secondary)';
  if (tone === 'needs') return '#FFE3B8';
  return cssColor(mixColors(sparkIdentityFor(agentId).coreColor, white, 0.55));
}

function deriveIdentity(agentId: string): SparkIdentity {
  const huePosition = (hashString(agentId) & 0xffff) / 0xffff;
  const colors = paletteColorAt(huePosition);
  const motionHash = hashString(`${agentId}·motion`);
  const shareAt = (bit: number) => ((motionHash >>> bit) & 0xff) / 0xff;
  return {
    ...colors,
    huePosition,
    swirlPhase: shareAt(0) * 60,
    swirlSpeed: lerp(0.8, 1.25, shareAt(8)),
    swirlDirection: motionHash >>> 31 ? 1 : -1,
    grain: shareAt(16),
    coreCss: cssColor(colors.coreColor, 1),
    haloCss: cssColor(colors.haloColor, 1),
  };
}

function colorsOf(core: string, halo: string): SparkColors {
  return { coreColor: hexToRgb(core), haloColor: hexToRgb(halo) };
}
