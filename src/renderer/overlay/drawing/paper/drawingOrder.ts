/*
 * Sorts a card's items for painting, so that words and arrows stay visible above shapes. Each item
 * gets a layer from its kind or, for a shape, from its look and size, and area settles the order
 * within a layer.
 */
import type { PaperItem, PaperShape } from '@common/drawing/paperItem';
import type { CardItem } from './layout/paperGeometry';

const layers = { glows: 0, grounds: 1, figures: 2, curves: 3, words: 4, arrows: 5, crossOuts: 6 };
const layerOfKind: Record<Exclude<PaperItem['kind'], 'shape'>, number> = {
  highlight: layers.figures,
  divider: layers.figures,
  node: layers.words,
  text: layers.words,
  math: layers.words,
  list: layers.words,
  arrow: layers.arrows,
  crossOut: layers.crossOuts,
};
const groundRadius = 120;

/** From the bottom up. Within a layer a big shape lies beneath a small one, and equals keep their order. */
export function inDrawingOrder(items: readonly CardItem[]): CardItem[] {
  // The sort is stable and returns a new array, so the caller's items stay as they were.
  return items.toSorted(
    ({ item: first }, { item: second }) => layerOf(first) - layerOf(second) || areaOf(second) - areaOf(first),
  );
}

function layerOf(item: PaperItem): number {
  return item.kind === 'shape' ? layerOfShape(item) : layerOfKind[item.kind];
}

function layerOfShape({ shape, fill, rx }: PaperShape): number {
  if (shape === 'glow') return layers.glows;
  // An unfilled circle with an rx of 150 goes beneath the figures, while a solid one stays among
  // them.
  if (fill === 'soft' || (rx > groundRadius && fill !== 'solid')) return layers.grounds;
  return shape === 'curve' ? layers.curves : layers.figures;
}

/**
 * Other kinds count as 0, which puts a divider above the shapes in its layer.
 */
function areaOf(item: PaperItem): number {
  return item.kind === 'shape' ? item.rx * item.ry : 0;
}
