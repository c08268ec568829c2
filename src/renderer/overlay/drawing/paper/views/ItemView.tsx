/*
 * Chooses the view by the kind of the geometry and passes colour, seed and timing on unchanged.
 * Where a view needs fields of the item too, the item's kind is also checked, which narrows its
 * type. If the two disagree the result is false, which React renders as nothing.
 */
import type { PaperItem } from '@common/drawing/paperItem';
import type { PaperGeometry } from '../layout/paperGeometry';
import { textColor } from '../style/palette';
import { CrossOutView, DividerView, HighlightView } from './AnnotationViews';
import { ArrowView } from './ArrowView';
import { ListView } from './ListView';
import { NodeView } from './NodeView';
import { ShapeView } from './ShapeView';
import type { ViewProps } from './viewTiming';
import { WrittenView } from './WrittenView';

export function ItemView({ item, geometry, ...common }: ViewProps<PaperGeometry> & { item: PaperItem }) {
  switch (geometry.kind) {
    case 'node':
      return item.kind === 'node' && <NodeView item={item} geometry={geometry} {...common} />;
    case 'shape':
      return item.kind === 'shape' && <ShapeView item={item} geometry={geometry} {...common} />;
    case 'arrow':
      return item.kind === 'arrow' && <ArrowView item={item} geometry={geometry} {...common} />;
    case 'list':
      return <ListView geometry={geometry} {...common} />;
    // Not every item laid out as text has a bold field, so its presence is tested before it is
    // read.
    case 'text':
      return (
        <WrittenView
          {...common}
          written={geometry.text}
          color={textColor(common.color)}
          bold={'bold' in item && item.bold}
        />
      );
    case 'divider':
      return <DividerView geometry={geometry} {...common} />;
    case 'mark':
      // Only a highlight is singled out; any other item with a mark geometry gets the cross-out.
      if (item.kind === 'highlight') return <HighlightView style={item.style} geometry={geometry} {...common} />;
      return <CrossOutView geometry={geometry} {...common} />;
  }
}
