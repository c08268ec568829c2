/*
 * Puts into words what is on the board, so that the next turn can build on it. drawingBlock wraps
 * the lines from inventoryLines in instructions, while inventory joins the same lines into one
 * string. Marks, cards and scenes each have their own wording, and long lists are cut to keep the
 * text short. The names printed here must be ones that keptForSandbox also offers, or a get()
 * copied from the text would find nothing.
 */
import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { PaperArrowEnd, PaperItem } from '@common/drawing/paperItem';
import type { Size } from '@common/geometry/rect';
import type { DrawingBoard } from './drawingBoard';
import { labelOf } from './labelledThings';
import { biggestPartsOf } from './modelParts';
import { cardName, cardsInTheWay } from './placement/cardRow';

const listedMarks = 16;
const listedPaperItems = 40;
/**
 * Labels and kept names are cut without a word, whereas marks and paper items end in "and 3 more"
 * or the like.
 */
const listedLabels = 10;
const listedNames = 24;

const standingInstructions =
  "a follow-up builds on this in a draw program: get('scene') or get('paper') to add to them, get with a kept name or a label (get('browser') for a node labelled browser) to reach one thing, then recolor, erase, move, animate or label it. never draw again what is already there. for a new topic, call startOver() first.";
const otherDisplayInstructions =
  "it is on another display than the pointer, out of get()'s reach: any draw call takes it all down, so to change it, draw it again whole.";

/** The block that tells the next turn what is still up; empty when nothing is. */
export function drawingBlock(board: DrawingBoard, display: Size, isOnOtherDisplay: boolean): string {
  if (board.isEmpty) return '';
  // For a drawing on another display, one warning takes the place of the kept names and the
  // follow-up advice.
  return [
    '<drawing>',
    "what you've drawn is still up (the user sees it; it isn't in the screenshot):",
    ...inventoryLines(board).map((line) => `- ${line}`),
    ...(isOnOtherDisplay ? [otherDisplayInstructions] : followUpLines(board, display)),
    '</drawing>',
  ].join('\n');
}

function followUpLines(board: DrawingBoard, display: Size): string[] {
  const names = latestKeptNames(board);
  const inTheWay = cardsInTheWay(board, display).map((card) => cardName(board, card));
  return [
    ...(names ? [`kept names: ${names}.`] : []),
    ...(inTheWay.length > 0 ? [`the screen is full: a new card would take down ${inTheWay.join(' and ')}.`] : []),
    standingInstructions,
  ];
}

export function inventory(board: DrawingBoard): string {
  return inventoryLines(board).join('; ');
}

export function latestKeptNames(board: DrawingBoard): string {
  // Counts from the end: of 30 kept names, the first 6 go unprinted.
  return [...board.kept.keys()].slice(-listedNames).join(', ');
}

/**
 * A kind with nothing drawn adds no line, so an empty board gives an empty list.
 */
function inventoryLines(board: DrawingBoard): string[] {
  const marks = board.all('mark').map(({ mark }) => named(mark.kind, 'text' in mark ? mark.text : undefined));
  return [
    ...(marks.length > 0 ? [`on the screen: ${firstOf(marks, listedMarks, ', ')}`] : []),
    ...board.all('paper').map((card) => cardLine(board, card)),
    ...board.all('scene').map((scene) => sceneLine(board, scene)),
  ];
}

function cardLine(board: DrawingBoard, card: DrawingItemOf<'paper'>): string {
  const { dx, dy } = board.userChangeOf(card);
  const dragged = dx || dy ? ' (the user dragged it to a new spot)' : '';
  const entries = board
    .all('paperItem')
    .filter(({ paperId }) => paperId === card.id)
    .map(({ item }) => paperItemEntry(board, item) + ('x' in item ? ` at ${wholePoint(item.x, item.y)}` : ''));
  // Entries are parted by semicolons because their coordinates already contain commas.
  return `a paper card "${card.title}"${dragged} (${card.size.join('×')} units): ${firstOf(entries, listedPaperItems, '; ')}`;
}

/**
 * Arrows and shapes may lack a label and then go without quotes. Kinds without a case of their own
 * are told by kind alone.
 */
function paperItemEntry(board: DrawingBoard, item: PaperItem): string {
  switch (item.kind) {
    case 'arrow':
      return named(`arrow ${arrowEnd(board, item.from)} → ${arrowEnd(board, item.to)}`, item.label);
    case 'node':
      return `node "${item.label}"`;
    case 'text':
      return `text "${item.text}"`;
    case 'math':
      return `math "${item.expr}"`;
    case 'list':
      return `list "${item.items.join(' / ')}"`;
    case 'shape':
      return named(item.shape, item.label);
    default:
      return item.kind;
  }
}

function arrowEnd(board: DrawingBoard, end: PaperArrowEnd): string {
  // An end is either a point or the id of an item. An id that leads to no labelled paper item
  // reads "an item".
  if (typeof end !== 'string') return wholePoint(...end);
  const drawn = board.get(end);
  const label = drawn?.type === 'paperItem' && labelOf(drawn.item);
  return label ? `"${label}"` : 'an item';
}

function sceneLine(board: DrawingBoard, scene: DrawingItemOf<'scene'>): string {
  const { dx, dy, isTurned } = board.userChangeOf(scene);
  // Without a shift, `dx || dy` is 0, which the filter drops along with false.
  const changes = [(dx || dy) && 'moved it', isTurned && 'turned it to look at it from another side'].filter(Boolean);
  // Guides and copies count here, though biggestPartsOf passes over guides.
  const parts = board.all('part').filter(({ sceneId }) => sceneId === scene.id);
  // Duplicates go before the cut, so a label shared by 60 copies takes one of the ten places.
  const labels = [...new Set(parts.flatMap(({ part }) => (part.label ? `"${part.label}"` : [])))].slice(
    0,
    listedLabels,
  );
  return [
    named('a 3d scene', scene.title),
    scene.paperId ? ' on the paper' : '',
    changes.length > 0 ? ` (the user ${changes.join(' and ')}; keep building on it where it is)` : '',
    ` with ${parts.length} parts`,
    labels.length > 0 ? ` (labelled ${labels.join(', ')})` : '',
    `; biggest parts: ${biggestPartsOf(board, scene.id).map(partEntry).join('; ')}`,
  ].join('');
}

function partEntry({ id, part }: DrawingItemOf<'part'>): string {
  // Going back through Number drops trailing zeros: 0.5 becomes "0.50" and then 0.5 again, while
  // 1.234 becomes 1.23.
  const short = (values: number[]) => values.map((value) => Number(value.toFixed(2))).join(',');
  // The id is printed as a ready call. It works next turn because keptForSandbox offers the ids
  // from the same biggestPartsOf list.
  return `get('${id}') ${part.color} ${part.shape} [${short(part.size)}] at [${short(part.position)}]`;
}

function named(thing: string, name: string | undefined): string {
  return name ? `${thing} "${name}"` : thing;
}

function wholePoint(x: number, y: number): string {
  return `${Math.round(x)},${Math.round(y)}`;
}

function firstOf(entries: string[], count: number, separator: string): string {
  // With 43 entries and a count of 40, the last entry reads "and 3 more".
  const rest = entries.length > count ? [`and ${entries.length - count} more`] : [];
  return [...entries.slice(0, count), ...rest].join(separator);
}
