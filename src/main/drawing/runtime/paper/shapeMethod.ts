/*
 * Draws a shape by name. `shape` works out a centre and a radius, and a maker from the `forms`
 * table turns them into half-sizes, a fill or a list of points. Path-like kinds compute their
 * points first and pass them to `through`, which derives the centre and extent from their bounds.
 * The result is merged over the common options and handed to the sheet; a kind that is unknown or
 * lacks points leaves a note on the queue instead.
 */
import { labelSides, type PaperShape, shapeFills } from '@common/drawing/paperItem';
import type { PointPair } from '@common/drawing/screenMark';
import { type Point, pointFromPair } from '@common/geometry/point';
import { boundsOfPoints, rectCenter } from '@common/geometry/rect';
import { oneOf } from '@common/json';
import { fullTurn, lerp } from '@common/numbers';
import { maximumPaperLengths, maximumShapePoints } from '../../paperLimits';
import { countWithin, numberOr, numberWithin, type Options, optionsOf, pointOf, pointsOf, textOf } from '../arguments';
import { rad, times } from '../arithmetic';
import { centerOn } from './itemMethods';
import { colorOf, optionalText } from './paperOptions';
import type { PaperSheet } from './paperSheet';

type Circle = Point & { r: number };
/**
 * `rx` and `ry` are half-sizes. The optional fields, where a maker sets them, replace what `shape`
 * took from the options.
 */
type Form = Pick<PaperShape, 'shape' | 'rx' | 'ry'> & Partial<Pick<PaperShape, 'x' | 'y' | 'points' | 'fill'>>;
/** Null when the points make no shape. */
type FormMaker = (circle: Circle, options: Options) => Form | null;

const maximumKindLength = 12;
const shapeRadius = new Map<unknown, number>(Object.entries({ small: 16, normal: 32, large: 62, huge: 110 }));
const usualRadius = 32;
const dotRadius = 7;
const rectHeightPerRadius = 1.4;
const usualAmplitude = 14;
const stepsPerWave = 16;
const stepsPerTurn = 28;
const degreesPerArcStep = 8;
const leastArcSteps = 6;

/**
 * Keys must be lower case, because `shape` lowers the given name before the lookup.
 */
const forms = new Map(
  Object.entries<FormMaker>({
    dot: ({ r }) => ({ shape: 'dot', rx: r, ry: r, fill: 'solid' }),
    circle: ({ r }) => ({ shape: 'circle', rx: r, ry: r }),
    ring: ({ r }) => ({ shape: 'ring', rx: r, ry: r }),
    glow: ({ r }) => ({ shape: 'glow', rx: r, ry: r }),
    disk: ({ r }, { fill }) => ({ shape: 'disk', rx: r, ry: r, fill: oneOf(fill, ['solid', 'soft', 'hatch'], 'soft') }),
    // Without radii of its own, an ellipse is half as high as it is wide.
    ellipse: ({ r }, { rx, ry }) => ({ shape: 'ellipse', rx: numberOr(rx, r), ry: numberOr(ry, r / 2) }),
    rect: ({ r }, options) => rectangle(r, options, false),
    box: ({ r }, options) => rectangle(r, options, false),
    square: ({ r }, options) => rectangle(r, options, true),
    line: (circle, options) => through('curve', lineEnds(circle, options)),
    curve: (_circle, { points }) => through('curve', points),
    polyline: (_circle, { points }) => through('curve', points),
    // `sides` falls back to 6 and is held between 3 and 12; it has no effect when an array of
    // points is given.
    polygon: (circle, { points, sides }) => polygon(circle, points, countWithin(sides, 6, 3, 12)),
    triangle: (circle, { points }) => polygon(circle, points, 3),
    wave: (circle, options) => through('curve', wavePoints(circle, options)),
    spiral: (circle, options) => through('curve', spiralPoints(circle, options)),
    arc: (circle, options) => through('curve', arcPoints(circle, options)),
  }),
);

export function shape(sheet: PaperSheet, kindArgument: unknown, optionsArgument?: unknown) {
  const kind = textOf(kindArgument, maximumKindLength).toLowerCase();
  const options = optionsOf(optionsArgument);
  const center = centerOn(sheet, options.x, options.y);
  // Here a name is looked up; the next line prefers `r`, then `radius`, then a numeric `size`. So
  // { size: 'large' } gives 62, { size: 40 } gives 40, and no size at all gives 7 for a dot and 32
  // for the rest.
  const namedRadius = shapeRadius.get(options.size) ?? (kind === 'dot' ? dotRadius : usualRadius);
  const r = numberOr(options.r, numberOr(options.radius, numberOr(options.size, namedRadius)));
  const form = forms.get(kind)?.({ ...center, r }, options);
  // A known kind fails when its maker finds too few points, an unknown one because it has no
  // maker; the note tells the two apart.
  if (!form) {
    sheet.queue.note(forms.has(kind) ? `p.shape('${kind}') needs points` : `p.shape doesn't know '${kind}'`);
    return null;
  }
  // `form` is spread last on purpose. A path's own centre must replace the one from the options,
  // and the fill chosen for a dot or disk must replace the general one.
  return sheet.add(
    {
      kind: 'shape',
      ...center,
      rotation: numberOr(options.rotation, numberOr(options.rot, 0)),
      fill: oneOf(options.fill, shapeFills, 'none'),
      color: colorOf(options),
      arrow: Boolean(options.arrow),
      labelSide: oneOf(options.labelSide, labelSides, 'auto'),
      label: optionalText(options.label, maximumPaperLengths.label),
      ...form,
    },
    { width: 2 * form.rx, height: 2 * form.ry },
  );
}

function rectangle(r: number, options: Options, isSquare: boolean): Form {
  // A radius of 32 gives 64 by 44.8, or 64 by 64 for a square. A square's height follows its
  // width, so { w: 50 } gives 50 by 50 unless a height is given too.
  const width = numberOr(options.w, numberOr(options.width, 2 * r));
  const height = numberOr(options.h, numberOr(options.height, isSquare ? width : rectHeightPerRadius * r));
  return { shape: 'rect', rx: width / 2, ry: height / 2 };
}

/**
 * Points are positions on the card, not offsets, so the centre comes from their bounds: [0, 0] and
 * [10, 20] give centre 5, 10 with `rx` 5 and `ry` 10. One point alone makes no path.
 */
function through(shape: 'curve' | 'polygon', wanted: unknown): Form | null {
  const points = pointsOf(wanted, maximumShapePoints);
  if (points.length < 2) return null;
  const bounds = boundsOfPoints(points.map(pointFromPair));
  return { shape, points, ...rectCenter(bounds), rx: bounds.width / 2, ry: bounds.height / 2 };
}

/** Both ends included; a shape too long for the limit is sampled more coarsely rather than cut short. */
function sample(wantedSteps: number, pointAt: (share: number) => PointPair): PointPair[] {
  // One less than the limit, because n steps need n + 1 points.
  const steps = Math.min(Math.round(wantedSteps), maximumShapePoints - 1);
  return times(steps + 1, (index) => pointAt(index / steps));
}

function polygon({ x, y, r }: Circle, points: unknown, sides: number): Form | null {
  if (Array.isArray(points)) return through('polygon', points);
  // The first corner points up, since y grows downward. A triangle with r = 32 around 100, 100
  // starts at 100, 68 and goes on to about 127.7, 116. The last sample falls on the first corner
  // again, so it is sliced off.
  const corners = sample(sides, (share) => [x + r * Math.sin(share * fullTurn), y - r * Math.cos(share * fullTurn)]);
  return through('polygon', corners.slice(0, sides));
}

/**
 * A missing coordinate falls back by itself, so `x2` alone moves just the right end of a level
 * line.
 */
function lineEnds({ x, y, r }: Circle, options: Options): PointPair[] {
  return [
    pointOf(options.from) ?? [numberOr(options.x1, x - r), numberOr(options.y1, y)],
    pointOf(options.to) ?? [numberOr(options.x2, x + r), numberOr(options.y2, y)],
  ];
}

function wavePoints({ x, y, r }: Circle, options: Options): PointPair[] {
  const [fromX, fromY] = pointOf(options.from) ?? [x - 2 * r, y];
  const [toX, toY] = pointOf(options.to) ?? [x + 2 * r, y];
  const waves = numberWithin(options.waves, 3, 0.5, 20);
  // Dividing by the length here lets the plain difference between the ends serve as the sideways
  // direction below. From 0, 0 to 100, 0 with amplitude 14, `swing` is 0.14 and a crest lies 100 *
  // 0.14 = 14 off the line. The 1 avoids dividing by zero when the ends coincide.
  const swing = numberOr(options.amplitude, usualAmplitude) / (Math.hypot(toX - fromX, toY - fromY) || 1);
  return sample(waves * stepsPerWave, (share) => {
    const aside = Math.sin(share * waves * fullTurn) * swing;
    return [lerp(fromX, toX, share) - (toY - fromY) * aside, lerp(fromY, toY, share) + (toX - fromX) * aside];
  });
}

/**
 * The distance from the centre grows evenly with the share, from 0 to `r`, however many turns are
 * asked for.
 */
function spiralPoints({ x, y, r }: Circle, options: Options): PointPair[] {
  const turns = numberWithin(options.turns, 3, 0.5, 10);
  return sample(turns * stepsPerTurn, (share) => {
    const angle = share * turns * fullTurn;
    return [x + r * share * Math.cos(angle), y + r * share * Math.sin(angle)];
  });
}

function arcPoints({ x, y, r }: Circle, options: Options): PointPair[] {
  // Here `from` and `to` are angles in degrees, while for a line or wave they are points. Zero is
  // to the right and 90 is up, because the sine is subtracted from y, so the default is the upper
  // half.
  const from = numberOr(options.from, numberOr(options.start, 0));
  const to = numberOr(options.to, numberOr(options.end, 180));
  // The default 180 degrees ask for 22.5 steps, rounded to 23. The minimum keeps short arcs
  // smooth, and the absolute value lets an arc run backwards.
  return sample(Math.max(leastArcSteps, Math.abs(to - from) / degreesPerArcStep), (share) => {
    const angle = rad(lerp(from, to, share));
    return [x + numberOr(options.rx, r) * Math.cos(angle), y - numberOr(options.ry, r) * Math.sin(angle)];
  });
}
