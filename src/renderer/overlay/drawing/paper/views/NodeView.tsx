/*
 * Draws a node from an optional outline, an optional icon and a label. Outline and icon are
 * gathered into one list of paths, so that SketchPaths draws their strokes as a single sequence,
 * and the label starts before that sequence is over.
 */
import type { PaperNode } from '@common/drawing/paperItem';
import { type Rect, rectCenter } from '@common/geometry/rect';
import { drawIcon, hasIcon, iconColorsFor } from '../icons/drawIcon';
import type { GeometryOf } from '../layout/paperGeometry';
import { isInk, strokeColor, textColor, tintColor } from '../style/palette';
import { type SketchPath, sketch } from '../style/sketch';
import { SketchPaths } from './SketchPaths';
import { phase, type ViewProps } from './viewTiming';
import { WrittenView } from './WrittenView';

const cornerRadius = 10;
const seedOffsets = { label: 7, icon: 101 };
/**
 * In a reveal of 1000 ms the paths take the first 660 and the label runs from 500 to the end. A
 * node without any paths gives its label the whole time.
 */
const shares = { pathsEnd: 0.66, labelStart: 0.5 };

export function NodeView({ item, geometry, color, seed, timing }: ViewProps<GeometryOf<'node'>> & { item: PaperNode }) {
  const { shapeBox, iconBox, label } = geometry;
  // The icon's paths are appended to this array, so it has to belong to this render alone. Their
  // place at the end makes the icon's strokes follow the outline's.
  const paths = shapeBox ? outline(item.shape, shapeBox, color, seed) : [];
  if (iconBox && item.icon && hasIcon(item.icon)) {
    const colors = iconColorsFor(color, item.icon === 'coin');
    paths.push(...drawIcon(item.icon, rectCenter(iconBox), iconBox.width, colors, seed + seedOffsets.icon));
  }
  return (
    <>
      <SketchPaths paths={paths} timing={phase(timing, 0, shares.pathsEnd)} />
      <WrittenView
        written={label}
        color={textColor(color)}
        seed={seed + seedOffsets.label}
        timing={phase(timing, paths.length > 0 ? shares.labelStart : 0)}
      />
    </>
  );
}

/**
 * An ink node stays unfilled, while any other colour gets its tint. A pill's radius is half its
 * height, 20 for a height of 40, which makes its ends semicircles; shapes other than circle and
 * pill get the fixed radius.
 */
function outline(shape: PaperNode['shape'], box: Rect, color: string | undefined, seed: number): SketchPath[] {
  const style = {
    seed,
    stroke: strokeColor(color),
    roughness: 1.05,
    fill: isInk(color) ? undefined : tintColor(color),
  };
  if (shape === 'circle') return sketch.ellipse(rectCenter(box), box.width, box.height, style);
  return sketch.roundedRect(box, shape === 'pill' ? box.height / 2 : cornerRadius, style);
}
