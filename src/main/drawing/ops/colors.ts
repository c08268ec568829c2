import { Color } from 'three/src/math/Color.js';
import { maximumColorLength } from '../protocol';
import { materialColors, sceneColors } from '../sceneColors';
import { str } from './values';

/** Colours end up in style sheets, so nothing but a colour may pass. */
const colorPattern = /^(#[0-9a-f]{3,8}|[a-z]+|(rgb|hsl)a?\([\d., %]+\))$/;
/** The paper has markers of these names, which are no colours of the web's. */
const markerNames = new Set(['ink', 'sky']);

/** For a part of a model. */
export function sceneColor(value: unknown): string | undefined {
  const name = colorName(value);
  return name && (ownColor(name) ?? webColor(name));
}

/** For a thing on a card. A name stays a name where it can, so that the paper picks its own marker for it. */
export function paperColor(value: unknown): string | undefined {
  const name = colorName(value);
  return name && (markerNames.has(name) ? name : (webColor(name) ?? ownColor(name)));
}

function colorName(value: unknown): string | undefined {
  const color = str(value, maximumColorLength).trim().toLowerCase();
  return colorPattern.test(color) ? color : undefined;
}

function ownColor(name: string): string | undefined {
  return sceneColors.get(name) ?? materialColors.get(name);
}

/** A made-up word would leave a line invisible and a part white. */
function webColor(name: string): string | undefined {
  return /^[a-z]+$/.test(name) && !Object.hasOwn(Color.NAMES, name) ? undefined : name;
}
