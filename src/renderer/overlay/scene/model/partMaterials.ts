import type { SceneMaterial, ScenePart, ScenePartShape } from '@common/drawing/scenePart';
import {
  Color,
  CustomBlending,
  DoubleSide,
  type Material,
  MeshBasicMaterial,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  OneFactor,
  SpriteMaterial,
  SRGBColorSpace,
  SrcAlphaFactor,
  type Texture,
  ZeroFactor,
} from 'three';
import { asTint } from './lightTextures';

export type PartMaterial = MeshPhysicalMaterial | MeshBasicMaterial;

export interface Surroundings {
  /** The room that lit materials reflect. */
  environment: Texture | null;
  /** Added light vanishes on a light backdrop, so there a glow is painted. */
  isOnPaper: boolean;
}

type Finish = MeshPhysicalMaterialParameters;

const preciousMetal: Finish = { roughness: 0.3, metalness: 1, envMapIntensity: 1.45 };
const finishes: Record<Exclude<SceneMaterial, 'glow' | 'guide'>, Finish> = {
  matte: { roughness: 0.6, clearcoat: 0.18, clearcoatRoughness: 0.55, sheen: 0.15, sheenRoughness: 0.7 },
  glossy: { roughness: 0.22, clearcoat: 1, clearcoatRoughness: 0.1 },
  paint: { roughness: 0.32, metalness: 0.08, clearcoat: 1, clearcoatRoughness: 0.06, envMapIntensity: 1.1 },
  plastic: { roughness: 0.42, clearcoat: 0.35, clearcoatRoughness: 0.3 },
  wood: { roughness: 0.74, sheen: 0.25, sheenRoughness: 0.9, sheenColor: '#5a3a1a' },
  metal: { roughness: 0.28, metalness: 1, envMapIntensity: 1.25 },
  steel: { roughness: 0.38, metalness: 1, envMapIntensity: 1.35 },
  chrome: { roughness: 0.08, metalness: 1, envMapIntensity: 1.6 },
  gold: preciousMetal,
  copper: preciousMetal,
  glass: {
    roughness: 0.04,
    clearcoat: 1,
    clearcoatRoughness: 0,
    envMapIntensity: 1.6,
    transparent: true,
    opacity: 0.32,
    depthWrite: false,
    side: DoubleSide,
  },
  rubber: { roughness: 0.92, sheen: 0.4, sheenRoughness: 0.8 },
};
/** Reflections would turn a matte black grey. */
const darkMatte: Finish = { roughness: 0.9, envMapIntensity: 0.06 };
const maximumDarkLuminance = 0.03;
const environmentStrength = 0.42;

const guideOpacity = 0.6;
const paintedGlowOpacity = 0.92;
const paintedHaloOpacity = 0.45;
const palestPaint = 0.6;
const whiteAsPaint = new Color('#8b7cf0');
const glowTint = new Color('#fff4d0');
/** A glowing part below this size is a spark: dimmer, and without a halo. */
const largeGlowSize = 0.11;
const maximumHaloSide = 3;
const slenderShapes = new Set<ScenePartShape>(['cone', 'cylinder', 'capsule']);
const compactShapes = new Set<ScenePartShape>(['sphere', 'box', 'roundedBox']);

/** In linear light; `null` for a text that names no colour. */
export function parseColor(text: string): Color | null {
  const color = new Color(Number.NaN, Number.NaN, Number.NaN).setStyle(text);
  return Number.isNaN(color.r) ? null : color;
}

export function luminanceOf({ r, g, b }: Color): number {
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

/** A pale light, deepened until it shows on white. */
function asPaint(color: Color): Color {
  const { h, s, l } = color.getHSL({ h: 0, s: 0, l: 0 }, SRGBColorSpace);
  if (l <= palestPaint) return color;
  return s === 0 ? whiteAsPaint.clone() : new Color().setHSL(h, s, palestPaint, SRGBColorSpace);
}

export function colorOf(part: ScenePart): Color {
  return parseColor(part.color) ?? new Color('white');
}

/** A new material that the caller owns. That of a glowing ring or disk still lacks its texture. */
export function materialFor(part: ScenePart, { environment, isOnPaper }: Surroundings): PartMaterial {
  const color = colorOf(part);
  if (part.material === 'guide') {
    return new MeshBasicMaterial({ color, opacity: guideOpacity, transparent: true, depthWrite: false });
  }
  if (part.material === 'glow') {
    if (!isOnPaper) return additive(glowMaterial(part, asLight(part, color)));
    return Object.assign(glowMaterial(part, asPaint(color)), { opacity: paintedGlowOpacity });
  }
  const isDark = luminanceOf(color) < maximumDarkLuminance;
  const finish = part.material === 'matte' && isDark ? darkMatte : finishes[part.material];
  const material = new MeshPhysicalMaterial({ color, envMap: environment, ...finish });
  material.envMapIntensity *= environmentStrength;
  // A profile may be drawn in either direction and may be open, as a vase or an engine bell is.
  if (part.shape === 'lathe') material.side = DoubleSide;
  return material;
}

function asLight(part: ScenePart, color: Color): Color {
  return color
    .clone()
    .lerp(glowTint, 0.12)
    .multiplyScalar(isLargeGlow(part) ? 1.15 : 0.8);
}

export function isLargeGlow({ material, size }: ScenePart): boolean {
  return material === 'glow' && Math.max(...size.slice(0, 3)) >= largeGlowSize;
}

/** The share of its radius at which a glowing ring or disk begins; `null` for a part that has no ring texture. */
export function glowHoleOf({ material, shape, size: [inner = 0.7, outer = 1] }: ScenePart): number | null {
  if (material !== 'glow') return null;
  if (shape === 'ring') return Math.max(0.05, inner / outer);
  return shape === 'disk' ? 0.08 : null;
}

function glowMaterial(part: ScenePart, plainColor: Color): MeshBasicMaterial {
  const unlit = { transparent: true, depthWrite: false };
  if (glowHoleOf(part) === null) return new MeshBasicMaterial({ ...unlit, color: plainColor });
  // The library would draw the back faces and the front faces one after the other, and set the material up for each.
  const bothFaces = { side: DoubleSide, forceSinglePass: true };
  return new MeshBasicMaterial({ ...unlit, ...bothFaces, opacity: part.shape === 'ring' ? 1 : 0.55 });
}

/** The side of the soft light around a glowing solid; `null` for a part without one. */
export function haloSideOf({ material, shape, size: [first = 0, second = 0, third = 0] }: ScenePart): number | null {
  const isSlender = slenderShapes.has(shape);
  const isSolid = isSlender || compactShapes.has(shape);
  if (material !== 'glow' || !isSolid || Math.max(first, second) < largeGlowSize) return null;
  return Math.min(maximumHaloSide, 3.4 * (isSlender ? 2 * first : Math.max(first, second, third)));
}

/** A halo shows through the rest of the model. The material still lacks its texture, a white one. */
export function haloMaterialFor(part: ScenePart, { isOnPaper }: Surroundings): SpriteMaterial {
  const color = asTint(isOnPaper ? asPaint(colorOf(part)) : colorOf(part));
  const material = new SpriteMaterial({ color, depthTest: false, depthWrite: false });
  return isOnPaper ? Object.assign(material, { opacity: paintedHaloOpacity }) : additive(material);
}

/** Adds light but no coverage: it gets no outline, and brightens whatever lies behind the overlay. */
function additive<Kind extends Material>(material: Kind): Kind {
  material.setValues({
    blending: CustomBlending,
    blendSrc: SrcAlphaFactor,
    blendDst: OneFactor,
    blendSrcAlpha: ZeroFactor,
    blendDstAlpha: OneFactor,
  });
  return material;
}

export function addsLight(material: Material): boolean {
  return material.blending === CustomBlending;
}
