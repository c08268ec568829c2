import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { ScenePart } from '@common/drawing/scenePart';
import type { DrawingBoard } from './drawingBoard';

const listedParts = 6;

/** A scene's parts without its guides, biggest first. The first counts as the model's body. */
export function partsOf(board: DrawingBoard, sceneId: string): DrawingItemOf<'part'>[] {
  return board
    .all('part')
    .filter((item) => item.sceneId === sceneId && item.part.material !== 'guide')
    .sort((first, second) => roughVolume(second.part) - roughVolume(first.part));
}

/** Those that the brain is told of, by their ids. */
export function biggestPartsOf(board: DrawingBoard, sceneId: string): DrawingItemOf<'part'>[] {
  return partsOf(board, sceneId).slice(0, listedParts);
}

function roughVolume({ shape, size: [a = 0, b = 0, c = 0] }: ScenePart): number {
  switch (shape) {
    case 'box':
    case 'roundedBox':
    case 'wedge':
      return a * b * c;
    case 'sphere':
      return a * b * c * 4;
    case 'cylinder':
    case 'disk':
    case 'cone':
    case 'capsule':
      return a * a * b * 3;
    case 'torus':
      return a * b * b * 20;
    case 'plane':
      return a * b * 0.01;
    default:
      return 0;
  }
}
