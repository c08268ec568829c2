import { withAlpha } from '@common/color';

export const paperColor = '#fdfdfc';
export const paperDotColor = '#e2e2dd';
export const mutedInkColor = '#7d7d78';
export const leaderColor = '#8f8f8a';
export const coinFillColor = '#f4c842';
export const coinStrokeColor = '#b8860f';

const tintAlpha = 0.18;
/** A lightness, from 0 to 1. */
const palestDarkFill = 0.68;

/** Yellow and orange write darker than they draw, or their words could not be read on white. */
const markers = new Map(
  Object.entries({
    ink: { stroke: '#1f1f23', text: '#1f1f23', tint: '#ececea', glow: '#6b6b70' },
    gray: { stroke: '#7d7d78', text: '#7d7d78', tint: '#ececea', glow: '#9a9a96' },
    pink: { stroke: '#d4497f', text: '#d4497f', tint: '#fbdce8', glow: '#f27eb0' },
    teal: { stroke: '#14897b', text: '#14897b', tint: '#d3efeb', glow: '#3cc7b4' },
    brown: { stroke: '#8a5a33', text: '#8a5a33', tint: '#efe2d6', glow: '#b07a4a' },
    blue: { stroke: '#2563c9', text: '#2563c9', tint: '#dce8fb', glow: '#5b95f0' },
    green: { stroke: '#23844a', text: '#23844a', tint: '#d8efe0', glow: '#4fbf7a' },
    red: { stroke: '#cf3a34', text: '#cf3a34', tint: '#fadcda', glow: '#f0625b' },
    yellow: { stroke: '#d39b0c', text: '#a87806', tint: '#fcedb3', glow: '#ffd23f' },
    purple: { stroke: '#7346c0', text: '#7346c0', tint: '#e9e0f8', glow: '#9b74e6' },
    orange: { stroke: '#e0661c', text: '#d25a12', tint: '#fde3cf', glow: '#ff9a3c' },
  }),
);

const synonyms = new Map(
  Object.entries({
    black: 'ink',
    grey: 'gray',
    violet: 'purple',
    gold: 'yellow',
    navy: 'blue',
    sky: 'blue',
    cyan: 'teal',
    lime: 'green',
    crimson: 'red',
  }),
);

function markerOf(color = 'ink'): string | null {
  const name = color.trim().toLowerCase();
  return markers.has(name) ? name : (synonyms.get(name) ?? null);
}

export function isInk(color?: string): boolean {
  return markerOf(color) === 'ink';
}

function shadesOf(color: string) {
  return markers.get(markerOf(color) ?? '');
}

export function strokeColor(color = 'ink'): string {
  return shadesOf(color)?.stroke ?? color;
}

export function textColor(color = 'ink'): string {
  return shadesOf(color)?.text ?? color;
}

export function glowColor(color = 'ink'): string {
  return shadesOf(color)?.glow ?? color;
}

/** For words on a solid fill: as dark as ink on a pale one, and as white as paper on any other. */
export function textColorOn(fill = 'ink'): string {
  return `oklch(from ${strokeColor(fill)} clamp(0.24, (${palestDarkFill} - l) * 1000, 0.99) 0 0)`;
}

/** Pale enough for writing of the same colour to be read on it, however the colour is spelt. */
export function tintColor(color = 'ink'): string {
  const tint = shadesOf(color)?.tint ?? withAlpha(color, tintAlpha);
  return tint === color ? `color-mix(in srgb, ${color} ${tintAlpha * 100}%, transparent)` : tint;
}
