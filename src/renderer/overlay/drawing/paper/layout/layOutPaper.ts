import type { PaperItem } from '@common/drawing/paperItem';
import type { Rect } from '@common/geometry/rect';
import type { TextMeasure } from '../text/textMeasure';
import { annotationGeometry, dividerEnds, loopBounds } from './annotations';
import { layOutArrows } from './arrows/arrowGeometry';
import { routeArrows } from './arrows/arrowRoutes';
import { type ContentFit, fitContent } from './fitContent';
import { measureItem } from './measureItem';
import { Obstacles } from './obstacles';
import type { CardItem, PaperGeometry, Placement } from './paperGeometry';
import { pushTurnsDown, separateWords } from './separateItems';
import { placeShapeLabels } from './shapeLabels';
import { type CardTexts, layOutTitles, type TitleBlock } from './titleBlock';

interface PaperLayoutInput extends CardTexts {
  /** All that are planned, revealed or not, so that nothing moves when one shows. */
  items: readonly CardItem[];
  size: readonly [width: number, height: number];
  /** How tall the card may grow; by default it may not. */
  maximumHeight?: number;
  measure: TextMeasure;
}

export interface PaperLayout extends TitleBlock {
  geometry: Map<string, PaperGeometry>;
  content: ContentFit;
  neededHeight: number;
}

const labelRoomMargins = { side: 18, bottom: 12 };

/** Programs place things by guessed sizes. Here they are measured, moved off each other and fitted into the card. */
export function layOutPaper(input: PaperLayoutInput): PaperLayout {
  const { items, size, measure, maximumHeight = size[1] } = input;
  const titles = layOutTitles(input, size[0], measure);

  const placements = items.flatMap(({ id, item, group }): Placement | [] => {
    const geometry = measureItem(item, size[0], measure);
    return geometry ? { id, item, group, geometry } : [];
  });
  pushTurnsDown(placements);
  separateWords(placements);

  // Labels come after all that is drawn with lines, so that they can keep off them.
  const obstacles = new Obstacles(placements);
  for (const { item } of items) if (item.kind === 'divider') obstacles.addLine(dividerEnds(item));
  const geometry: Map<string, PaperGeometry> = layOutArrows(routeArrows(items, placements), obstacles, measure);
  placeShapeLabels(placements, labelRoom(size, titles.titleBottom), obstacles, measure);

  for (const placement of placements) geometry.set(placement.id, placement.geometry);
  for (const { id, item } of items) {
    const annotation = annotationGeometry(item, geometry);
    if (annotation) geometry.set(id, annotation);
  }

  const extents = items.flatMap(({ id, item }) => extentsOf(item, geometry.get(id)));
  return { ...titles, geometry, ...fitContent(extents, size, titles.titleBottom, maximumHeight) };
}

function labelRoom([width, height]: PaperLayoutInput['size'], titleBottom: number): Rect {
  const { side, bottom } = labelRoomMargins;
  return { x: side, y: titleBottom, width: width - 2 * side, height: height - titleBottom - bottom };
}

function extentsOf(item: PaperItem, geometry: PaperGeometry | undefined): Rect[] {
  if (!geometry) return [];
  if (item.kind === 'highlight' && item.style === 'circle') return [loopBounds(geometry.box)];
  return 'label' in geometry && geometry.label ? [geometry.box, geometry.label.box] : [geometry.box];
}
