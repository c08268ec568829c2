import type { PaperItem } from '@common/drawing/paperItem';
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

export function ItemView({ item, geometry, ...common }: ViewProps<PaperGeometry> & { item: PaperItem }) {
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
