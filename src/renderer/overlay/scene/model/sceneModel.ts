import { Group, Vector3 } from 'three';
import { type FadeTimes, fadeOutMs, type Reveals } from '../../drawing/timeline';
import { emptyEffects, type SceneEffects } from '../sceneEffects';
import { detailFor } from './modelDetail';
import { ExtentMeter, type ModelExtent } from './modelExtent';
import { applyEffects, rehearseMoves } from './partEffects';
import type { Surroundings } from './partMaterials';
import { playMotions } from './partMotions';
import { PartStock } from './partStock';
import { type PartItem, PartView } from './partView';

export interface ModelStep {
  /** Something changes that must be drawn at the full frame rate. */
  isMoving: boolean;
  /** Something turns or sways for ever. */
  isAmbient: boolean;
  /** The part that began to pop in last. */
  active: PartView | null;
}

const popMs = 300;
const dropShare = 0.22;
/** Not zero, which would leave a matrix that cannot be inverted. */
const hiddenScale = 0.0001;
const maximumAncestors = 12;
/** Enough for the largest model to come apart and together again. */
const maximumRehearsedParts = 2000;

/** Overshoots by a twentieth before it settles. */
function popScale(progress: number): number {
  return 1 + 2.2 * (progress - 1) ** 3 + 1.2 * (progress - 1) ** 2;
}

function inBuildOrder(parts: readonly PartItem[]): Set<PartItem> {
  const partsById = new Map(parts.map((item) => [item.id, item]));
  const ordered = new Set<PartItem>();
  function place(item: PartItem, depth: number): void {
    const parent = partsById.get(item.part.parent ?? '');
    if (parent && !ordered.has(parent) && depth < maximumAncestors) place(parent, depth + 1);
    ordered.add(item);
  }
  for (const item of parts) place(item, 0);
  return ordered;
}

/** The parts of one scene and their poses over time. It needs no graphics processor. */
export class SceneModel {
  readonly root = new Group();
  /** Guides are drawn apart from the rest: under the model, and without an outline. */
  readonly guideRoot = new Group();
  views = new Map<string, PartView>();
  /** When the last revealed part has popped in; 0 while none is revealed. */
  buildEndMs = 0;
  private readonly stock: PartStock;
  private effects = emptyEffects;
  private posedAtMs = 0;

  constructor(
    surroundings: Surroundings,
    private readonly isReducedMotion: boolean,
  ) {
    this.stock = new PartStock(surroundings);
  }

  update(parts: readonly PartItem[], reveals: Reveals, fadingSince: FadeTimes, effects: SceneEffects): void {
    const previous = this.views;
    this.views = new Map();
    this.effects = effects;
    this.buildEndMs = 0;
    const detail = detailFor(parts.map(({ part }) => part));
    for (const item of inBuildOrder(parts)) {
      const known = previous.get(item.id);
      const view = known?.item === item ? known : new PartView(item, this.stock, detail);
      view.setDetail(detail);
      this.attach(view);
      view.revealAt = reveals.get(item.id)?.startMs;
      view.fadingSince = fadingSince.get(item.id);
      if (view.revealAt !== undefined) this.buildEndMs = Math.max(this.buildEndMs, view.revealAt + popMs);
    }
    for (const [id, view] of previous) if (this.views.get(id) !== view) view.pivot.removeFromParent();
    this.stock.keepOnly([...this.views.values()].flatMap(({ mesh, halo }) => [mesh ?? [], halo ?? []].flat()));
  }

  /**
   * The room of every part at full size, the planned ones too, so that the view stays put as the model grows.
   * It leaves the parts out of pose until the next step.
   */
  measure(): ModelExtent | null {
    this.setHeight(0);
    for (const { pivot } of this.views.values()) {
      pivot.scale.setScalar(1);
      pivot.position.y = 0;
    }
    this.updateMatrices();

    const meter = new ExtentMeter();
    for (const view of this.views.values()) {
      if (view.fadingSince !== undefined) continue;
      if (view.mesh) meter.addMesh(view.mesh);
      this.measureOrbit(view, meter);
    }
    this.measureMoves(meter);
    return meter.read();
  }

  /** Every label that a part has or is about to get. */
  get labels(): string[] {
    const own = [...this.views.values()].flatMap(({ item }) => item.part.label ?? []);
    return [...own, ...this.effects.labels.map(({ text }) => text)];
  }

  /** Poses every part for the moment; `radius` is the model's size, by which parts drop into place. */
  step(now: number, radius: number): ModelStep {
    this.posedAtMs = now;
    const isMoving = applyEffects(this.effects, this.views, now, this.isReducedMotion);
    const step: ModelStep = { isMoving, isAmbient: false, active: null };
    for (const view of this.views.values()) {
      this.popAndFade(view, now, radius, step);
      view.rest();
    }
    step.isAmbient = !this.isReducedMotion && playMotions(this.effects.motions, this.views, now);
    return step;
  }

  setHeight(height: number): void {
    this.root.position.y = height;
    this.guideRoot.position.y = height;
  }

  updateMatrices(): void {
    this.root.updateMatrixWorld();
    this.guideRoot.updateMatrixWorld();
  }

  dispose(): void {
    this.update([], new Map(), new Map(), emptyEffects);
  }

  private attach(view: PartView): void {
    const { id, part } = view.item;
    const isGuide = part.material === 'guide' && view.mesh !== null;
    const parent = isGuide ? undefined : this.views.get(part.parent ?? '');
    const holder = parent?.node ?? (isGuide ? this.guideRoot : this.root);
    if (view.pivot.parent !== holder) holder.add(view.pivot);
    view.children = [];
    parent?.children.push(view);
    this.views.set(id, view);
  }

  private measureOrbit({ item, basePosition, pivot, mesh }: PartView, meter: ExtentMeter): void {
    const orbit = this.effects.motions.find(({ target, motion }) => target === item.id && motion.orbit)?.motion.orbit;
    if (!orbit) return;
    const center = new Vector3(...orbit.center);
    const radius = center.distanceTo(basePosition) + (mesh?.geometry.boundingBox?.max.x ?? 0);
    meter.addOrbit(pivot.localToWorld(center), radius);
  }

  /** Where the moves that are not over will take their parts, or a model that comes apart would leave the canvas. */
  private measureMoves(meter: ExtentMeter): void {
    let partsLeft = maximumRehearsedParts;
    for (const { view, endMs } of rehearseMoves(this.effects.moves, this.views)) {
      if (endMs < this.posedAtMs || view.fadingSince !== undefined || partsLeft <= 0) continue;
      view.node.updateWorldMatrix(true, true);
      for (const { mesh } of view.family()) {
        partsLeft--;
        if (mesh) meter.addMesh(mesh);
      }
    }
  }

  private popAndFade(view: PartView, now: number, radius: number, step: ModelStep): void {
    const { pivot, revealAt, fadingSince } = view;
    let scale = 0;
    if (revealAt !== undefined) {
      const progress = this.isReducedMotion ? 1 : Math.min(1, (now - revealAt) / popMs);
      const presence = fadingSince === undefined ? 1 : Math.max(0, 1 - (now - fadingSince) / fadeOutMs);
      if (progress > 0) scale = popScale(progress) * presence;
      pivot.position.y = progress > 0 ? (1 - progress) ** 2 * radius * dropShare : 0;
      // Under reduced motion a part shows at once, but its label still waits for the start.
      if (progress < 1 || now < revealAt || fadingSince !== undefined) step.isMoving = true;

      const isPopping = progress > 0 && progress < 1 && view.mesh !== null;
      if (isPopping && revealAt >= (step.active?.revealAt ?? 0)) step.active = view;
    }
    pivot.visible = scale > hiddenScale;
    pivot.scale.setScalar(Math.max(hiddenScale, scale));
  }
}
