import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { ScenePart } from '@common/drawing/scenePart';
import { type BufferGeometry, type Color, Euler, Group, MathUtils, Mesh, Quaternion, Sprite, Vector3 } from 'three';
import { addsLight, haloSideOf, luminanceOf, type PartMaterial } from './partMaterials';
import type { PartStock } from './partStock';

export type PartItem = DrawingItemOf<'part'>;
export type PartMesh = Mesh<BufferGeometry, PartMaterial>;
export type PartViews = ReadonlyMap<string, PartView>;

export const upAxis = new Vector3(0, 1, 0);

/** Painted glows are drawn over the finished model, so that they get no outline. */
export const paintedGlowLayer = 1;
const haloRenderOrder = 4;

/** What light passes through is drawn after what stops it, and a bright core after the flame around it. */
function renderOrderOf({ material }: ScenePart, { color }: PartMaterial): number {
  if (material === 'glow') return 3 + luminanceOf(color) / 2;
  return material === 'glass' ? 2 : 0;
}

export function quaternionFromDegrees([x = 0, y = 0, z = 0]: readonly number[]): Quaternion {
  return new Quaternion().setFromEuler(new Euler(MathUtils.degToRad(x), MathUtils.degToRad(y), MathUtils.degToRad(z)));
}

/** A rod lies along its ends; every other part is turned by its rotation. */
function restingQuaternion({ ends, rotation }: ScenePart): Quaternion {
  const span = ends && new Vector3(...ends[1]).sub(new Vector3(...ends[0]));
  if (!span || span.lengthSq() <= 1e-12) return quaternionFromDegrees(rotation);
  return new Quaternion().setFromUnitVectors(upAxis, span.normalize());
}

/** One part as the 3-D library holds it. */
export class PartView {
  /** Carries the pose, and holds the mesh and the child parts. */
  readonly node = new Group();
  /** Carries the pop-in scale and the drop, so that neither disturbs the pose. */
  readonly pivot = new Group().add(this.node);
  readonly mesh: PartMesh | null;
  readonly halo: Sprite | null;
  /** The resting pose, which moves change and motions play on top of. */
  readonly basePosition = new Vector3();
  readonly baseQuaternion = new Quaternion();
  readonly builtLength: number;
  children: PartView[] = [];
  revealAt: number | undefined;
  fadingSince: number | undefined;
  label: string | undefined;

  private paint: Color | undefined;
  private readonly builtQuaternion: Quaternion;

  constructor(
    readonly item: PartItem,
    private readonly stock: PartStock,
    private detail: number,
  ) {
    const { part } = item;
    const geometry = stock.geometry(part, detail);
    this.mesh = geometry && new Mesh(geometry, stock.material(part));
    const haloSide = haloSideOf(part);
    this.halo = haloSide === null ? null : new Sprite(stock.haloMaterial(part));
    this.halo?.scale.setScalar(haloSide ?? 1);
    if (this.mesh) this.node.add(Object.assign(this.mesh, { renderOrder: renderOrderOf(part, this.mesh.material) }));
    if (this.halo) this.node.add(Object.assign(this.halo, { renderOrder: haloRenderOrder }));
    if (part.material === 'glow' && stock.surroundings.isOnPaper) {
      for (const glow of this.node.children) glow.layers.set(paintedGlowLayer);
    }

    this.builtQuaternion = restingQuaternion(part);
    this.builtLength = part.size[1] ?? 1;
    this.label = part.label;
    this.forgetMoves();
    this.rest();
  }

  setDetail(detail: number): void {
    if (detail === this.detail || !this.mesh) return;
    this.detail = detail;
    this.mesh.geometry = this.stock.geometry(this.item.part, detail) ?? this.mesh.geometry;
  }

  /** A light keeps its colour, which its halo shares. */
  repaint(color: Color): void {
    if (color === this.paint || !this.mesh || addsLight(this.mesh.material)) return;
    this.paint = color;
    this.mesh.material = this.stock.material(this.item.part, color);
  }

  forgetMoves(): void {
    this.basePosition.set(...this.item.part.position);
    this.baseQuaternion.copy(this.builtQuaternion);
  }

  rest(): void {
    this.node.position.copy(this.basePosition);
    this.node.quaternion.copy(this.baseQuaternion);
    this.node.scale.setScalar(1);
  }

  isShownAt(now: number): boolean {
    return this.revealAt !== undefined && this.revealAt <= now && this.fadingSince === undefined;
  }

  /** Itself and every part that hangs from it. */
  family(found: PartView[] = []): PartView[] {
    found.push(this);
    for (const child of this.children) child.family(found);
    return found;
  }
}
