/*
 * Reads a program's loosely typed options as text, colours and font sizes, and guesses how large a
 * node will be before it is drawn. The constants in em are multiplied by a font size to estimate
 * the room that text takes.
 */
import type { Size } from '@common/geometry/rect';
import { clamp, isFiniteNumber } from '@common/numbers';
import { fontSizeRange, maximumListEntries, maximumPaperLengths } from '../../paperLimits';
import { maximumColorLength } from '../../protocol';
import { type Options, textOf } from '../arguments';

export const usualTextSize = 26;
export const usualMathSize = 32;
export const characterWidthEm = 0.5;
export const lineHeightEm = 1.3;
export const listLineHeightEm = 1.45;

/**
 * Maps accept a key of unknown type, and find no inherited names such as 'constructor'.
 */
const paperFont = new Map<unknown, number>(Object.entries({ small: 21, normal: 26, large: 34, title: 40 }));
const nodeFactors = new Map<unknown, number>(Object.entries({ small: 0.82, large: 1.25 }));
const nodeGuess = { characterWidth: 11.5, padding: 40, maximumWidth: 260, height: 50, heightWithIcon: 96 };

export function optionalText(value: unknown, maximumLength: number): string | undefined {
  // Empty text becomes undefined, so it counts as an option left out.
  return textOf(value, maximumLength) || undefined;
}

/** Passed on as it is: the director decides what counts as a colour. */
export function colorOf(options: Options): string | undefined {
  return optionalText(options.color, maximumColorLength);
}

export function fontSizeOf({ size }: Options, fallback: number): number {
  // Numbers are clamped; an unknown name takes the caller's fallback.
  return isFiniteNumber(size) ? clamp(size, ...fontSizeRange) : (paperFont.get(size) ?? fallback);
}

export function labelOf(options: Options): string {
  return textOf(options.label ?? options.text, maximumPaperLengths.nodeLabel);
}

export function listEntriesOf(entries: unknown): string[] {
  // A lone value is a list of one. Blanks go before the cut, so they use up no places.
  return (Array.isArray(entries) ? entries : [entries])
    .map((entry) => textOf(entry, maximumPaperLengths.listEntry))
    .filter(Boolean)
    .slice(0, maximumListEntries);
}

export function nodeSize(label: string, options: Options): Size {
  const factor = nodeFactors.get(options.size) ?? 1;
  // The cap comes before the factor, so a large node can reach 260 * 1.25 = 325. Ten characters at
  // normal size give 155 by 50, or 155 by 155 as a circle.
  const width = Math.min(nodeGuess.maximumWidth, label.length * nodeGuess.characterWidth + nodeGuess.padding) * factor;
  const height = (options.icon ? nodeGuess.heightWithIcon : nodeGuess.height) * factor;
  const side = Math.max(width, height);
  return options.shape === 'circle' ? { width: side, height: side } : { width, height };
}
