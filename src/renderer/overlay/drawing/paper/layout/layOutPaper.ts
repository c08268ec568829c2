import type { PaperItem } from '@common/drawing/paperItem';
import { boundsOfPoints, type Rect } from '@common/geometry/rect';
import type { TextMeasure } from '../text/textMeasure';
import { arrowGeometry } from './arrowGeometry';
import { routeArrows } from './arrowRoutes';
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

  const obstacles = new Obstacles(placements);
  const geometry = new Map(placements.map((placement) => [placement.id, placement.geometry]));
  placeShapeLabels(placements, labelRoom(size, titles.titleBottom), obstacles, measure);
  for (const route of routeArrows(items, placements)) geometry.set(route.id, arrowGeometry(route, obstacles, measure));
  for (const { id, item } of items) {
    const annotation = annotationGeometry(item, geometry);
    if (annotation) geometry.set(id, annotation);
  }

  const extents = [...geometry.values()].flatMap((each) =>
    'label' in each && each.label ? [each.box, each.label.box] : each.box,
  );
  return { ...titles, geometry, ...fitContent(extents, size, titles.titleBottom, maximumHeight) };
}

function labelRoom([width, height]: PaperLayoutInput['size'], titleBottom: number): Rect {
  const { side, bottom } = labelRoomMargins;
  return { x: side, y: titleBottom, width: width - 2 * side, height: height - titleBottom - bottom };
}

function annotationGeometry(item: PaperItem, placed: Map<string, PaperGeometry>): PaperGeometry | null {
  if (item.kind === 'divider') {
    const [from, to] = [
      { x: item.x1, y: item.y1 },
      { x: item.x2, y: item.y2 },
    ];
    return { kind: 'divider', box: boundsOfPoints([from, to]), from, to };
  }
  const target = 'target' in item && placed.get(item.target);
  return target ? { kind: 'mark', box: target.box } : null;
}
