import type { PaperItem } from '@common/drawing/paperItem';
import { memo } from 'react';
import type { PaperGeometry } from '../layout/paperGeometry';
import { textColor } from '../style/palette';
import { ArrowView } from './ArrowView';
import { crossOutPaths, dividerPaths, highlightPaths } from './annotationPaths';
import { ListView } from './ListView';
import { NodeView } from './NodeView';
import { ShapeView } from './ShapeView';
import { SketchPaths } from './SketchPaths';
import type { ViewProps } from './viewTiming';
import { WrittenView } from './WrittenView';

/** In card units: far less than a pixel. */
const unseenDifference = 0.05;

/** Sketching is costly and a gliding card is laid out anew in every frame, so a view is kept while it looks the same. */
export const ItemView = memo(ViewOfKind, looksTheSame);

function ViewOfKind({ item, geometry, ...common }: ViewProps<PaperGeometry> & { item: PaperItem }) {
  const { color, seed, timing } = common;
  switch (geometry.kind) {
    case 'node':
      return item.kind === 'node' && <NodeView item={item} geometry={geometry} {...common} />;
    case 'shape':
      return item.kind === 'shape' && <ShapeView item={item} geometry={geometry} {...common} />;
    case 'arrow':
      return item.kind === 'arrow' && <ArrowView item={item} geometry={geometry} {...common} />;
    case 'list':
      return <ListView geometry={geometry} {...common} />;
    case 'text':
      return (
        <WrittenView {...common} written={geometry.text} color={textColor(color)} bold={'bold' in item && item.bold} />
      );
    case 'divider':
      return <SketchPaths paths={dividerPaths(geometry, seed)} timing={timing} />;
    case 'mark': {
      const { box } = geometry;
      const paths = item.kind === 'highlight' ? highlightPaths(item.style, box, color, seed) : crossOutPaths(box, seed);
      return <SketchPaths paths={paths} timing={timing} />;
    }
  }
}

function looksTheSame(first: unknown, second: unknown): boolean {
  if (first === second) return true;
  if (typeof first === 'number' && typeof second === 'number') return Math.abs(first - second) < unseenDifference;
  if (typeof first !== 'object' || typeof second !== 'object' || !first || !second) return false;
  if (Array.isArray(first) && Array.isArray(second)) {
    return first.length === second.length && first.every((entry, index) => looksTheSame(entry, second[index]));
  }
  for (const key in first) if (!looksTheSame(Reflect.get(first, key), Reflect.get(second, key))) return false;
  return true;
}
