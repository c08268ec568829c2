/*
 * Turns the ops that put up a 3D scene, or add a part to one, into items on the board, or leaves
 * them out. A scene goes on the card it names, at a given spot on the screen, or on a new card
 * made for it; each path yields a rectangle in display units. Parts come as ops of their own and
 * find their scene, parent and copied item through the same board, so whatever an op refers to has
 * to be remembered there first.
 */
import type { DrawingItemOf } from '@common/drawing/drawingItem';
import { type ScenePart, sceneMaterials, scenePartShapes } from '@common/drawing/scenePart';
import { rectsOverlap } from '@common/geometry/rect';
import { type DisplayRect, screenshotRectToDisplay } from '@common/geometry/spaces';
import { listOf, oneOf } from '@common/json';
import { isFiniteNumber } from '@common/numbers';
import type { DrawingBoard } from '../drawingBoard';
import { toneIfKnown } from '../drawingScreen';
import { tileBeside } from '../placement/cardRow';
import { placeStage } from '../placement/placeStage';
import { maximumPartLabelLength, maximumPartPoints, maximumSceneTitleLength, usualFreeStage } from '../protocol';
import { materialColors } from '../sceneColors';
import { sceneColor } from './colors';
import { rememberIfAffordable } from './costs';
import { drawnAt, leaveOut, type OpReader, type OpReading } from './opReading';
import { type Fields, fieldsOf, num, optionalStr, vec3 } from './values';

type ScenePlace = Pick<DrawingItemOf<'scene'>, 'rect' | 'paperId' | 'tone'>;

/** Each stage holds a GPU context. A page that runs out of them loses its oldest, which is the orb's. */
const maximumLiveStages = 4;
const maximumPartsPerScene = 900;
/** A labelled group is searched through all that hangs from it, in every frame. */
const maximumNesting = 40;
const freeStageSides = [80, 10_000] as const;
const cardWidthUnits = 1000;
const clayColor = '#d9cbb4';
/**
 * Counted after malformed points are dropped: a tube given [[0, 0, 0], 'x'] keeps one point and is
 * left out without a note. Shapes not listed need none.
 */
const minimumPoints: Partial<Record<ScenePart['shape'], number>> = { tube: 2, lathe: 2, extrude: 3 };

export const readScene: OpReader = (op, reading) => {
  const { id, board, tally } = reading;
  // A stage that gave way lives on in the overlay until its beat is heard, so those of this turn are counted too.
  if (Math.max(board.all('scene').length, tally.scenes) >= maximumLiveStages) {
    return leaveOut(reading, `only ${maximumLiveStages} 3D scenes can be up at once; the rest were left out`);
  }
  tally.scenes++;

  const at = fieldsOf(op.at);
  const title = optionalStr(op.title, maximumSceneTitleLength);
  const card = drawnAt(board, at.paper);
  let place: ScenePlace;
  // A card wins over coordinates, and x alone decides between a spot on the screen and a new card:
  // { y: 50 } still gets its own card.
  if (card?.type === 'paper') place = onCard(card);
  else place = isFiniteNumber(at.x) ? onScreen(at, reading) : onOwnCard(title ?? '', reading);
  return board.remember({ type: 'scene', id, title, ...place });
};

/** Measured from where the card was planned: the overlay adds the user's drag to both. */
function onCard({ id, rect: { x, y, width, height } }: DrawingItemOf<'paper'>): ScenePlace {
  const titleRoom = 0.17 * height;
  // On a card 640 high the title keeps 108.8 and the stage gets 519.2, with 12 left below it.
  return { paperId: id, rect: { x: x + 16, y: y + titleRoom, width: width - 32, height: height - titleRoom - 12 } };
}

function onScreen(at: Fields, { screen }: OpReading): ScenePlace {
  const area = {
    x: num(at.x, 0),
    y: num(at.y, 0),
    width: num(at.w, usualFreeStage.w, ...freeStageSides),
    height: num(at.h, usualFreeStage.h, ...freeStageSides),
  };
  // The tone is asked for with the area in screenshot pixels, while the item itself carries
  // display units.
  return { rect: screenshotRectToDisplay(area, screen), tone: toneIfKnown(screen, area) };
}

function onOwnCard(title: string, { board, screen, idPrefix, notes }: OpReading): ScenePlace {
  const free = screen.freeRegion && screenshotRectToDisplay(screen.freeRegion, screen);
  const obstacles = board.stageRects();
  const wanted = placeStage(free, obstacles, screen.displayBounds);
  // The height in card units follows the proportions of the place: 613 by 432 gives [1000, 705].
  const size: [number, number] = [cardWidthUnits, Math.round((cardWidthUnits * wanted.height) / wanted.width)];
  // placeStage only picks the least overlap, so its best place may still cover something; the card
  // then joins the row.
  const isInTheWay = obstacles.some((obstacle) => rectsOverlap(wanted, obstacle));
  const rect = isInTheWay ? tileBeside(board, wanted, size, screen.displayBounds, notes) : wanted;

  const id = `${idPrefix}card${board.newItemId()}`;
  // Remembered only after tileBeside, which counts the cards on the board and adds one for the
  // newcomer. The op returns just the scene, so the card goes out through the replacements.
  board.replacements.push(board.remember({ type: 'paper', id, rect, size, title }));
  return { paperId: id, rect: stageWithin(rect) };
}

/**
 * A card of 613 by 432 has a title room of 60 and air of 35, which leaves a stage of 543 by 337.
 */
function stageWithin({ x, y, width, height }: DisplayRect): DisplayRect {
  const titleRoom = Math.round(0.14 * height);
  const air = Math.round(0.08 * Math.min(width, height));
  return { x: x + air, y: y + titleRoom, width: width - 2 * air, height: height - titleRoom - air };
}

export const readPart: OpReader = (op, reading) => {
  const { id, board } = reading;
  const scene = drawnAt(board, op.scene);
  if (scene?.type !== 'scene') return leaveOut(reading, 'parts for a scene that is no longer up were left out');
  if (board.all('part').filter(({ sceneId }) => sceneId === scene.id).length >= maximumPartsPerScene) {
    return leaveOut(reading, `the 3D scene holds ${maximumPartsPerScene} parts; the rest were left out`);
  }

  const fields = fieldsOf(op.part);
  const part = partFrom(fields);
  if ((part.points?.length ?? 0) < (minimumPoints[part.shape] ?? 0)) return null;
  const parent = drawnAt(board, fields.parent);
  // A parent from another scene is ignored and the part is kept without one. This has to be set
  // before nestingOf, which starts from it.
  if (parent?.type === 'part' && parent.sceneId === scene.id) part.parent = parent.id;
  if (nestingOf(part, board) > maximumNesting) {
    return leaveOut(reading, `3D parts nest at most ${maximumNesting} deep; one that lay deeper was left out`);
  }
  const copyOf = drawnAt(board, fields.copyOf)?.id;
  return rememberIfAffordable({ type: 'part', id, sceneId: scene.id, part, copyOf }, reading);
};

/**
 * Counts the ancestors by walking up the board: 0 without a parent, 1 under a part that has none.
 * A count of 40 passes, 41 is refused.
 */
function nestingOf({ parent }: ScenePart, board: DrawingBoard): number {
  const holder = drawnAt(board, parent);
  return holder?.type === 'part' ? 1 + nestingOf(holder.part, board) : 0;
}

/**
 * A bad field does not reject the part: it falls back to a default or to undefined, and numbers
 * are clamped. A size of [0, 'x', 900] becomes [0.001, 1, 500].
 */
function partFrom(fields: Fields): ScenePart {
  const material = oneOf(fields.material, sceneMaterials, 'matte');
  const ends = listOf(fields.ends);
  return {
    shape: oneOf(fields.shape, scenePartShapes, 'box'),
    size: numbersIn(fields.size, 4, (value) => num(value, 1, 0.001, 500)),
    position: vec3(fields.position, [0, 0, 0]),
    rotation: vec3(fields.rotation, [0, 0, 0]),
    ends: ends.length === 2 ? [vec3(ends[0], [0, 0, 0]), vec3(ends[1], [0, 1, 0])] : undefined,
    color: sceneColor(fields.color) ?? materialColors.get(material) ?? clayColor,
    material,
    points: Array.isArray(fields.points) ? pointsIn(fields.points) : undefined,
    radius: num(fields.radius, undefined, 0.001, 50),
    closed: fields.closed === true || undefined,
    depth: num(fields.depth, undefined, 0.001, 100),
    arc: num(fields.arc, undefined, 1, 360),
    text: optionalStr(fields.text, maximumPartLabelLength),
    label: optionalStr(fields.label, maximumPartLabelLength),
  };
}

function numbersIn(list: unknown, maximumCount: number, read: (value: unknown) => number): number[] {
  return listOf(list).slice(0, maximumCount).map(read);
}

/**
 * Entries that are no lists go before the cut, so they use up no places. A coordinate that is no
 * number reads as 0: [5, 'x'] becomes [5, 0].
 */
function pointsIn(list: unknown[]): number[][] {
  return list
    .filter(Array.isArray)
    .slice(0, maximumPartPoints)
    .map((point) => numbersIn(point, 3, (value) => num(value, 0, -1000, 1000)));
}
