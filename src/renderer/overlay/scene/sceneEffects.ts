import type { PartMotion } from '@common/drawing/scenePart';

interface Effect {
  /** The id of a part. */
  target: string;
  startMs: number;
}

export interface MoveEffect extends Effect {
  to?: readonly number[];
  rotation?: readonly number[];
  secs: number;
}

/** The revealed changes to one scene's parts. Each list is played in order, each entry from its `startMs` on. */
export interface SceneEffects {
  moves: MoveEffect[];
  motions: (Effect & { motion: PartMotion })[];
  recolors: (Effect & { color: string })[];
  labels: (Effect & { text: string })[];
}

export const emptyEffects: SceneEffects = { moves: [], motions: [], recolors: [], labels: [] };
