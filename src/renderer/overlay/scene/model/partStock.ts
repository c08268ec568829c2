/*
 * Keeps one copy of each geometry, material and texture that parts can share, found again by a key
 * built from what sets it apart. `PartView` takes from `PartStock` while it is built, repainted or
 * given another detail, and `SceneModel.update` then passes in all that is still worn, so the rest
 * is disposed of. Taking does not count users: whatever is missing from that list is freed, even
 * if it was taken a moment ago.
 */
import type { ScenePart } from '@common/drawing/scenePart';
import { type BufferGeometry, Color, type SpriteMaterial, type Texture } from 'three';
import { asTint, blobTexture, glowRingTexture } from './lightTextures';
import { geometryFor } from './partGeometry';
import {
  colorOf,
  glowHoleOf,
  haloMaterialFor,
  isLargeGlow,
  materialFor,
  type PartMaterial,
  type Surroundings,
} from './partMaterials';

/** Each takes a megabyte. Further rings share a few white ones, and get their colour from their material. */
const maximumOwnRingTextures = 16;
const sharedHoleSteps = 10;
const haloAlpha = 0.4;
const white = new Color('white');

/** Things that are made once for each key, and freed once nothing uses them. */
class Shelf<Thing extends { dispose(): void } | null> {
  /**
   * Wrapped in an object so that a stored null counts as present; a bare null would be made again
   * at each `take`.
   */
  private readonly things = new Map<string, { thing: Thing }>();

  get size(): number {
    return this.things.size;
  }

  has(key: string): boolean {
    return this.things.has(key);
  }

  take(key: string, make: () => Thing): Thing {
    const entry = this.things.get(key) ?? { thing: make() };
    this.things.set(key, entry);
    return entry.thing;
  }

  keepOnly(used: ReadonlySet<unknown>): void {
    for (const [key, { thing }] of this.things) {
      if (used.has(thing)) continue;
      thing?.dispose();
      this.things.delete(key);
    }
  }
}

/** The geometries, materials and textures of one model. Parts that are alike share them, so none may be changed. */
export class PartStock {
  private readonly geometries = new Shelf<BufferGeometry | null>();
  private readonly materials = new Shelf<PartMaterial>();
  private readonly haloMaterials = new Shelf<SpriteMaterial>();
  private readonly ownRingTextures = new Shelf<Texture>();
  private readonly whiteTextures = new Shelf<Texture>();

  constructor(readonly surroundings: Surroundings) {}

  geometry(part: ScenePart, detail: number): BufferGeometry | null {
    const { shape, size, points, radius, closed, depth, arc } = part;
    // Position, rotation and colour are left out, so parts that differ only in these share a
    // geometry. JSON keeps the nested lists apart, where a plain join would run them together.
    return this.geometries.take(JSON.stringify([detail, shape, size, points, radius, closed, depth, arc]), () => {
      const geometry = geometryFor(part, detail);
      // `SceneModel.measureOrbit` reads this box without computing it, and would count a missing
      // one as 0.
      geometry?.computeBoundingBox();
      return geometry;
    });
  }

  /** `paint` takes the place of the part's own colour, and leaves its finish as it is. */
  material(part: ScenePart, paint?: Color): PartMaterial {
    const hole = glowHoleOf(part);
    const key = [part.material, part.color, part.shape === 'lathe', isLargeGlow(part), hole && part.shape, hole];
    return this.materials.take([...key, paint?.getHex()].join(), () => {
      const material = materialFor(part, this.surroundings);
      // The ring may tint the material, so the paint has to follow or the tint would replace it.
      if (hole !== null) this.giveRingTexture(material, colorOf(part), hole);
      if (paint) material.color.copy(paint);
      return material;
    });
  }

  haloMaterial(part: ScenePart): SpriteMaterial {
    return this.haloMaterials.take(part.color, () => {
      const material = haloMaterialFor(part, this.surroundings);
      material.map = this.whiteTextures.take('halo', () => blobTexture(white, haloAlpha));
      return material;
    });
  }

  /** Frees whatever these do not wear. */
  keepOnly(wearers: readonly { geometry: BufferGeometry; material: PartMaterial | SpriteMaterial }[]): void {
    // Textures are reached through the materials that wear them, so a texture goes in the same
    // call as its last material.
    const used = new Set(wearers.flatMap(({ geometry, material }) => [geometry, material, material.map]));
    const shelves = [this.geometries, this.materials, this.haloMaterials, this.ownRingTextures, this.whiteTextures];
    for (const shelf of shelves) shelf.keepOnly(used);
  }

  private giveRingTexture(material: PartMaterial, color: Color, hole: number): void {
    const key = `${color.getHex()},${hole}`;
    // A ring that already has its own texture keeps using it when the shelf is full.
    if (this.ownRingTextures.has(key) || this.ownRingTextures.size < maximumOwnRingTextures) {
      material.map = this.ownRingTextures.take(key, () => glowRingTexture(color, hole));
      return;
    }
    // Rounds the hole down to a tenth and stops at 0.9: 0.57 becomes 0.5, and 1 becomes 0.9.
    // Similar rings thus fall on the same key.
    const sharedHole = Math.min(Math.floor(hole * sharedHoleSteps), sharedHoleSteps - 1) / sharedHoleSteps;
    material.map = this.whiteTextures.take(`ring ${sharedHole}`, () => glowRingTexture(white, sharedHole));
    material.color.copy(asTint(color));
  }
}
