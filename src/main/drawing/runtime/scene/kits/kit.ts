import type { Options } from '../../arguments';
import type { PartHandle, SceneBuilder } from '../sceneBuilder';

/** The group that a kit's parts hang from. It takes the kit's placing, and none of its looks. */
export function kitRoot(scene: SceneBuilder, { pos, at, rot, axis, parent }: Options): PartHandle | null {
  return scene.group({ pos: pos ?? at, rot, axis, parent });
}

/** A label is for one part, or for a list of like ones. */
export function labelParts(scene: SceneBuilder, options: Options, labels: [parts: unknown, words: string][]): void {
  if (options.labels === false) return;
  for (const [parts, words] of labels) scene.labelAlike([parts].flat(), words);
}

export function spinUpright(scene: SceneBuilder, part: PartHandle | null, speed: number): void {
  scene.animate(part, { spin: { axis: [0, 1, 0], speed } });
}
